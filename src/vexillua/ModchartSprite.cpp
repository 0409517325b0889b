/*
 * Sets up sprites made by scripts: the engine's base constructs itself first, then the player's
 * antialiasing preference overrides whatever the base chose. ClientPrefs::data must be loaded by
 * then. Offsets and playAnim come from the ModchartOf template.
 */
#include "vexillua/ModchartSprite.hpp"

#include "backend/ClientPrefs.hpp"

namespace vexillua {

void ModchartSprite::construct(double x, double y) {
    FlxSprite::construct(x, y);
    antialiasing = backend::ClientPrefs::data->antialiasing;
}

void ModchartAnimateSprite::construct(double x, double y, const Maybe<std::string>& path, const Value& newSettings) {
    FlxAnimate::construct(x, y, path, newSettings);
    antialiasing = backend::ClientPrefs::data->antialiasing;
}

} // namespace vexillua

CLASS(vexillua::ModchartSprite, "vexillua.ModchartSprite", FlxSprite) { MEMBERS(animOffsets, playAnim, addOffset); }
CLASS(vexillua::ModchartAnimateSprite, "vexillua.ModchartAnimateSprite", FlxAnimate) {
    MEMBERS(animOffsets, playAnim, addOffset);
}
