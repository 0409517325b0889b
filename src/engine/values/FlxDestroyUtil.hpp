#pragma once

#include "core/Value.hpp"

class FlxDestroyUtil {
public:
    static Value destroy(const Value& object); // null, so that a field can be emptied with it
};
