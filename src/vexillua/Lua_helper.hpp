#pragma once

#include "core/Class.hpp"

// The native functions that Lua scripts may call by name.
class Lua_helper {
public:
    static inline Map<Function> callbacks;
    static void add_callback(const Value& /*lua*/, const std::string& name, const Function& call) {
        callbacks.set(name, call);
    }
};
