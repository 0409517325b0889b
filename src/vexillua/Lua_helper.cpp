#include "vexillua/Lua_helper.hpp"

#include "vexillua/BriskoLua.hpp"
#include "vexillua/LuaState.hpp"

// The latest of its name counts, also over one that the script had for itself.
void Lua_helper::add_callback(const Ref<vexillua::LuaState>& lua, const std::string& name, const Function& call) {
    callbacks.set(name, call);
    if (!lua) return;
    if (const auto script = lua->script.get()) script->callbacks.remove(name);
    lua->addCallback(name);
}

CLASS(Lua_helper, "Lua_helper") { STATICS(callbacks, sendErrorsToLua, add_callback); }
