#pragma once

#include <functional>
#include <source_location>
#include <string>

// One line on standard output, with the place in the code it comes from.
void trace(const std::string& text, const std::source_location& place = std::source_location::current());

// The same for scripts, which know their place as text.
void trace(const std::string& text, const std::string& place);

// Hears every line, too: tests, or whoever shows the log.
inline std::function<void(const std::string& line)> onTrace;
