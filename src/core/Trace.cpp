#include "core/Trace.hpp"

#include <cstdio>
#include <fmt/format.h>
#include <mutex>

void trace(const std::string& text, const std::source_location& place) {
    trace(text, fmt::format("{}:{}", place.file_name(), place.line()));
}

void trace(const std::string& text, const std::string& place) {
    static std::mutex oneLine; // other threads have something to say, too
    const std::lock_guard lock(oneLine);
    const std::string line = place + ": " + text;
    std::puts(line.c_str());
    if (onTrace) onTrace(line);
}
