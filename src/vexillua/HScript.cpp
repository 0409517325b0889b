#include "vexillua/HScript.hpp"

#include "states/PlayState.hpp"

namespace vexillua {

void HScript::construct(const Value&, const std::string& file) {
    SScript::construct(file, false, false);
    origin = scriptFile;
    preset();
    const auto& song = states::PlayState::instance;
    set("game", song);
    setSpecialObject(song, false, song->instancesExclude);
    execute();
}

Callbacks HScript::implement() { return {}; }

} // namespace vexillua

CLASS(vexillua::HScript, "vexillua.HScript", tea::SScript) { MEMBERS(origin); }
