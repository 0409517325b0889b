/*
 * Keeps the list of cameras and, beside it, those that draw by default.
 */
#include "engine/CameraFrontEnd.hpp"

Ref<FlxCamera> CameraFrontEnd::add(const Ref<FlxCamera>& camera, bool defaultDrawTarget) {
    // A new camera takes over the background colour of the one that was last.
    if (!list.empty()) camera->bgColor = list.back()->bgColor;
    list.push(camera);
    if (defaultDrawTarget) defaults.push(camera);
    return camera;
}

void CameraFrontEnd::reset(const Ref<FlxCamera>& camera) {
    const Ref<FlxCamera> only = camera ? camera : make<FlxCamera>();
    // The camera that stays may be in the old list, so it is spared here and added again below.
    for (const auto& old : list)
        if (old != only) old->destroy();
    list.clear();
    // A new list: whoever kept the old one draws on no camera that others see.
    defaults = List<Ref<FlxCamera>>();
    add(only);
}

void CameraFrontEnd::setDefaultDrawTarget(const Ref<FlxCamera>& camera, bool value) {
    // Only a camera of the list can become a default, and only once.
    if (!value) defaults.remove(camera);
    else if (list.contains(camera) && !defaults.contains(camera)) defaults.push(camera);
}

CLASS(CameraFrontEnd, "flixel.system.frontEnds.CameraFrontEnd", Object) {
    MEMBERS(list, add, reset, setDefaultDrawTarget);
}
