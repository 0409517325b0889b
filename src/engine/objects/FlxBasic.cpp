/*
 * Implements the life flags and the choice of cameras that drawn objects share.
 */
#include "engine/objects/FlxBasic.hpp"

#include "engine/FlxG.hpp"

void FlxBasic::kill() { alive = exists = false; }

void FlxBasic::revive() { alive = exists = true; }

void FlxBasic::destroy() {
    exists = false;
    // Null rather than empty: drawCameras and get_camera take null as having no cameras of its
    // own.
    cameras = List<Ref<FlxCamera>>(Null());
}

Ref<FlxCamera> FlxBasic::get_camera() const { return cameras ? cameras[0] : FlxG::get_camera(); }

Ref<FlxCamera> FlxBasic::set_camera(const Ref<FlxCamera>& value) {
    cameras = value ? List<Ref<FlxCamera>>{value} : List<Ref<FlxCamera>>(Null());
    return value;
}

List<Ref<FlxCamera>> FlxBasic::drawCameras() const {
    if (cameras) return cameras;
    // Set by a group while it goes through its members, so the answer depends on when this is
    // called.
    return enclosing ? *enclosing : FlxG::cameras->defaults;
}

CLASS(FlxBasic, "flixel.FlxBasic", Object) {
    MEMBERS(ID, exists, alive, active, visible, camera, cameras, update, draw, kill, revive);
}
