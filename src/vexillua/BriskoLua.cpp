#include "vexillua/BriskoLua.hpp"

#include "core/TextTools.hpp"
#include "states/PlayState.hpp"
#include "vexillua/HScript.hpp"
#include "vexillua/LuaState.hpp"
#include "vexillua/LuaUtils.hpp"

namespace vexillua {

BriskoLua::BriskoLua() = default;
BriskoLua::~BriskoLua() = default;

void BriskoLua::construct(const std::string& file) {
    scriptName = trim(file);
    states::PlayState::instance->luaArray.push(this);
}

Value BriskoLua::call(const std::string&, const List<Value>&) { return LuaUtils::Function_Continue; }
void BriskoLua::set(const std::string&, const Value&) {}
void BriskoLua::stop() { closed = true; }
bool BriskoLua::initLuaShader(const std::string&, Or<int, 120>) { return false; }
void BriskoLua::addLocalCallback(const std::string&, const Function&) {}
void BriskoLua::luaTrace(const std::string&, bool, bool, Or<int, -1>) {}

} // namespace vexillua

CLASS(vexillua::BriskoLua, "vexillua.BriskoLua", Object) {
    MEMBERS(lua, scriptName, modFolder, closed, hscript, callbacks, lastCalledFunction, runtimeShaders, call, set, stop,
            addLocalCallback);
    STATICS(customFunctions, lastCalledScript, luaTrace);
}
