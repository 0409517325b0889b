#include "core/Trace.hpp"

#include <cstdio>
#include <fmt/format.h>

void trace(const std::string& text, const std::source_location& place) {
    const std::string line = fmt::format("{}:{}: {}", place.file_name(), place.line(), text);
    std::puts(line.c_str()); // one call, so that lines of two threads stay apart
    if (onTrace) onTrace(line);
}
