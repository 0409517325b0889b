#pragma once

#include "core/Class.hpp"

namespace vexillua {
class LuaState;
}

// The functions that Lua scripts reach by name: those of the game and those that scripts have added.
class Lua_helper {
public:
    static inline Map<Function> callbacks;
    static inline bool sendErrorsToLua = true; // false: they only go to the log

    // For all scripts, but a script knows the name only after it was added there.
    static void add_callback(const Ref<vexillua::LuaState>& lua, const std::string& name, const Function& call);
};
