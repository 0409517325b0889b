#pragma once

#include "core/Value.hpp"

#include <exception>
#include <vector>

// Anything that code or a script throws. Remembers where: in a handler the stack is gone.
class Error : public std::exception {
public:
    explicit Error(Value thrown);

    const char* what() const noexcept override { return message.c_str(); }

    Value thrown; // a text, or whatever a script threw
    std::string message;
    std::vector<void*> stack;
};
