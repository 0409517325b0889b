#include "engine/objects/FlxBasic.hpp"

#include "engine/FlxG.hpp"

void FlxBasic::kill() { alive = exists = false; }

void FlxBasic::revive() { alive = exists = true; }

void FlxBasic::destroy() {
    exists = false;
    cameras = List<Ref<FlxCamera>>(Null());
}

List<Ref<FlxCamera>> FlxBasic::drawCameras() const {
    if (cameras) return cameras;
    return enclosing ? *enclosing : FlxG::cameras->defaults;
}

CLASS(FlxBasic, "flixel.FlxBasic", Object) {
    MEMBERS(ID, exists, alive, active, visible, cameras, update, draw, kill, revive);
}
