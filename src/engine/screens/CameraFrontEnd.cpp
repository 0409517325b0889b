/*
 * Keeps the cameras in drawing order and frames the drawing: begin opens each camera's list and
 * render sends them out, first to last. When the whole game has filters, the cameras are drawn
 * onto a texture first, which is filtered and then laid over the window. Without a graphics card
 * both steps do nothing.
 */
#include "engine/screens/CameraFrontEnd.hpp"

#include "engine/screens/FlxGame.hpp"
#include "platform/Gpu.hpp"

Ref<FlxCamera> CameraFrontEnd::add(const Ref<FlxCamera>& camera, bool defaultDrawTarget) {
    if (!camera) throwNull();
    list.push(camera);
    if (defaultDrawTarget) defaults.push(camera);
    return camera;
}

void CameraFrontEnd::reset(const Ref<FlxCamera>& camera) {
    // Made before the old ones are cleared away, because a new camera takes its background colour
    // from the last one in the list.
    const Ref<FlxCamera> only = camera ? camera : make<FlxCamera>();
    for (const auto& old : list)
        if (old && old != only) old->destroy();
    list.clear();
    // A new list: whoever kept the old one draws on no camera that others see.
    defaults = List<Ref<FlxCamera>>();
    add(only);
}

void CameraFrontEnd::setDefaultDrawTarget(const Ref<FlxCamera>& camera, bool value) {
    // Only a camera of the list can become a default target, and it gets in just once.
    if (!value) defaults.remove(camera);
    else if (list.contains(camera) && !defaults.contains(camera)) defaults.push(camera);
}

void CameraFrontEnd::begin() {
    if (!platform::Gpu::current()) return;
    for (const auto& camera : list) camera->begin(FlxG::fit);
}

void CameraFrontEnd::render() {
    auto* gpu = platform::Gpu::current();
    if (!gpu) return;
    // Filters of the whole game see what all cameras show together.
    const auto& filters = FlxG::game->filters;
    // The textures last from frame to frame and are renewed when the window's size changes. The
    // window has to be the target before its size is asked for.
    if (!filters || filters.empty()) screen = otherScreen = nullptr;
    else if (gpu->setTarget(nullptr);
             !screen || screen->width != gpu->targetWidth() || screen->height != gpu->targetHeight()) {
        screen = std::make_shared<platform::Texture>(gpu->targetWidth(), gpu->targetHeight());
        otherScreen = nullptr;
    }
    gpu->setTarget(screen);
    gpu->clear({0, 0, 0, 1});
    for (const auto& camera : list) camera->render(*gpu, screen);
    if (screen) FlxCamera::applyFilters(filters, *gpu, screen, otherScreen);
    gpu->setTarget(nullptr);
    if (!screen) return;
    platform::DrawList quads;
    quads.draw({.texture = screen.get()}, {0, 0, float(screen->width), float(screen->height)}, {});
    gpu->submit(quads);
}

CLASS(CameraFrontEnd, "flixel.system.frontEnds.CameraFrontEnd", Object) {
    MEMBERS(list, add, reset, setDefaultDrawTarget);
}
