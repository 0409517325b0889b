#include "vexillua/LuaState.hpp"

#include "vexillua/BriskoLua.hpp"

CLASS(vexillua::LuaState, "LuaState", Object) {}
