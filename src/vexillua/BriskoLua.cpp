#include "vexillua/BriskoLua.hpp"

#include "core/TextTools.hpp"
#include "states/PlayState.hpp"
#include "vexillua/LuaUtils.hpp"

namespace vexillua {

void BriskoLua::construct(const std::string& file) {
    scriptName = trim(file);
    states::PlayState::instance->luaArray.push(this);
}

Value BriskoLua::call(const std::string&, const List<Value>&) { return LuaUtils::Function_Continue; }

void BriskoLua::set(const std::string&, const Value&) {}

} // namespace vexillua

CLASS(vexillua::BriskoLua, "vexillua.BriskoLua", Object) {
    MEMBERS(scriptName, closed, call, set, stop);
    STATICS(customFunctions);
}
