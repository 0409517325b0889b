/*
 * Offers four kinds of message that share one writer and differ in their prefix; all but the plain
 * one can be limited to a single appearance.
 */
#pragma once

#include "core/Class.hpp"

#include <set>

// The engine's log: a line each on standard error.
class LogFrontEnd : public Object {
public:
    void add(const Value& text) { write("", text, false); }
    void notice(const Value& text, bool once = false) { write("notice: ", text, once); }
    void warn(const Value& text, bool once = false) { write("warning: ", text, once); }
    void error(const Value& text, bool once = false) { write("error: ", text, once); }

private:
    void write(const char* kind, const Value& text, bool once);
    // Whole lines with their prefix, so a notice and a warning of the same text count separately.
    std::set<std::string> written;
};
