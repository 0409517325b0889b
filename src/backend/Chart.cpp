#include "backend/Chart.hpp"

namespace backend {

std::string ChartNote::type() const {
    constexpr const char* numbered[] = {"", "Alt Animation", "Hey!", "Hurt Note", "GF Sing", "No Animation"};
    const Value type = at(3);
    if (!type.isNumber()) return type.to<std::string>();
    const int number = type.to<int>();
    return number >= 0 && number < int(std::size(numbered)) ? numbered[number] : "";
}

} // namespace backend
