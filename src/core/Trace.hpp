#pragma once

#include <source_location>
#include <string>
#include <vector>

// A line in the log, with the place in the code it comes from.
void trace(const std::string& text, const std::source_location& place = std::source_location::current());

// The same for scripts, which know their place as text.
void trace(const std::string& text, const std::string& place);

// What every line goes through, from whichever thread: to standard output, and kept for whoever asks.
void writeLog(const std::string& line);

// The lines since this was called last. Of a great many only the latest.
std::vector<std::string> takeLog();
