#pragma once

#include "core/Class.hpp"

struct lua_State;

namespace vexillua {

// Pushes exactly one value: nil for objects, functions and all else that Lua has no form for. A list met again is the
// same table again.
void toLua(lua_State* lua, const Value& value);

// Tables with keys from 1 on become lists, others records. An error for more than `mostEntries` in lists.
Value fromLua(lua_State* lua, int index);

constexpr size_t mostEntries = 1'000'000, deepestTable = 200;

} // namespace vexillua
