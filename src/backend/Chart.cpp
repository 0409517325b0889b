/*
 * Turns a note's fourth entry, a string or a number, into its type name.
 */
#include "backend/Chart.hpp"

namespace backend {

std::string ChartNote::type() const {
    const Value type = at(3);
    if (type.isString()) return type.asString();
    const int number = type.to<int>();
    return number >= 0 ? types[size_t(number)] : "";
}

} // namespace backend
