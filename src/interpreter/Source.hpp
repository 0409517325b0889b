#pragma once

#include "core/Error.hpp"
#include "core/Stack.hpp"

#include <string>

namespace interpreter {

// What went wrong in a script: the message begins with file and line, the functions it went through follow line by
// line.
class ScriptError : public Error {
public:
    ScriptError(Value thrown, const std::string& place)
        : Error(std::move(thrown)) {
        message = place + ": " + message;
    }
};

// "file:12", or "line 12" for code that came without a file.
inline std::string placeOf(const std::string& file, int line) {
    return (file.empty() ? "line " : file + ":") + std::to_string(line);
}

// The text of a script and the name by which errors speak of it.
struct Source {
    std::string name;
    std::string text;

    std::string place(int line) const { return placeOf(name, line); }
    [[noreturn]] void fail(int line, const std::string& what) const { throw ScriptError(what, place(line)); }
};

} // namespace interpreter
