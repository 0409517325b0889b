#pragma once

#include "core/Class.hpp"

class Clipboard {
public:
    static Maybe<std::string> get_text(); // null when there is none
    static std::string set_text(const std::string& value);
};
