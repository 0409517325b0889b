#include "vexillua/Lua_helper.hpp"

#include "vexillua/LuaState.hpp"

void Lua_helper::add_callback(const Ref<vexillua::LuaState>&, const std::string& name, const Function& call) {
    callbacks.set(name, call);
}

CLASS(Lua_helper, "Lua_helper") { STATICS(callbacks, sendErrorsToLua, add_callback); }
