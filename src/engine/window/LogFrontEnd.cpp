#include "engine/window/LogFrontEnd.hpp"

#include <iostream>

void LogFrontEnd::write(const char* kind, const Value& text, bool once) {
    const std::string line = kind + text.toString();
    if (once && !written.insert(line).second) return;
    constexpr size_t most = 10'000;
    if (lines.size() >= most) lines.erase(lines.begin(), lines.begin() + most / 2);
    lines.push_back(line);
    std::cerr << line << std::endl;
}

CLASS(LogFrontEnd, "flixel.system.frontEnds.LogFrontEnd", Object) { MEMBERS(add, notice, warn, error); }
