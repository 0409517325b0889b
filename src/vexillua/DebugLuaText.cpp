#include "vexillua/DebugLuaText.hpp"

#include "backend/Paths.hpp"
#include "engine/FlxG.hpp"
#include "engine/values/FlxColor.hpp"

namespace vexillua {

void DebugLuaText::construct() {
    FlxText::construct(10, 10, FlxG::width - 20, "", 16);
    setFormat(backend::Paths::font("vcr.ttf"), 16, FlxColor::WHITE, "left", FlxTextBorderStyle::OUTLINE,
              FlxColor::BLACK);
    set_borderSize(1);
    scrollFactor->set();
}

void DebugLuaText::update(double elapsed) {
    FlxText::update(elapsed);
    disableTime = std::max(disableTime - elapsed, 0.0);
    if (disableTime < 1) set_alpha(disableTime);
    if (alpha == 0 || y >= FlxG::height) kill();
}

} // namespace vexillua

CLASS(vexillua::DebugLuaText, "vexillua.DebugLuaText", FlxText) { MEMBERS(disableTime); }
