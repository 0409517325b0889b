#include "vexillua/HScript.hpp"

namespace vexillua {

void HScript::construct(const Value&, const std::string& file) {
    SScript::construct(file, false, false);
    origin = scriptFile;
    preset();
    execute();
}

} // namespace vexillua

CLASS(vexillua::HScript, "vexillua.HScript", tea::SScript) { MEMBERS(origin); }
