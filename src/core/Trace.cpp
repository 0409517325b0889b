/*
 * Writes log lines to standard output and keeps them in `kept` until takeLog() fetches them. Both
 * forms of trace() put the place in front and end in writeLog(). One mutex guards output and list,
 * so both have the lines in the same order.
 */
#include "core/Trace.hpp"

#include <cstdio>
#include <deque>
#include <fmt/format.h>
#include <mutex>

namespace {
std::mutex oneAtATime;
std::deque<std::string> kept;
} // namespace

void trace(const std::string& text, const std::source_location& place) {
    trace(text, fmt::format("{}:{}", place.file_name(), place.line()));
}

void trace(const std::string& text, const std::string& place) { writeLog(place + ": " + text); }

void writeLog(const std::string& line) {
    constexpr size_t most = 10'000;
    const std::lock_guard lock(oneAtATime);
    std::puts(line.c_str());
    std::fflush(stdout); // a crash must not take the last lines with it
    // At 10,000 lines the oldest makes room for the new one.
    if (kept.size() == most) kept.pop_front();
    kept.push_back(line);
}

std::vector<std::string> takeLog() {
    const std::lock_guard lock(oneAtATime);
    std::vector<std::string> lines(std::make_move_iterator(kept.begin()), std::make_move_iterator(kept.end()));
    kept.clear();
    return lines;
}
