/*
 * Joins prefix and text into one line and writes it, unless the caller wants it once and it is
 * remembered.
 */
#include "engine/window/LogFrontEnd.hpp"

#include "core/Trace.hpp"

void LogFrontEnd::write(const char* kind, const Value& text, bool once) {
    const std::string line = kind + text.toString();
    // Only lines written with `once` are remembered; an ordinary one doesn't silence a later one.
    if (!once || written.insert(line).second) writeLog(line);
}

CLASS(LogFrontEnd, "flixel.system.frontEnds.LogFrontEnd", Object) { MEMBERS(add, notice, warn, error); }
