#include "core/Trace.hpp"

#include <cstdio>
#include <fmt/format.h>

void trace(const std::string& text, const std::source_location& place) {
    trace(text, fmt::format("{}:{}", place.file_name(), place.line()));
}

void trace(const std::string& text, const std::string& place) {
    const std::string line = place + ": " + text;
    std::puts(line.c_str()); // one call, so that lines of two threads stay apart
    if (onTrace) onTrace(line);
}
