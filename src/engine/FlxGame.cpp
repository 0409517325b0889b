/*
 * Runs one screen at a time. A requested screen waits until the next step, which swaps it in
 * before updating, so a switch asked for during an update doesn't destroy the screen that is still
 * at work.
 */
#include "engine/FlxGame.hpp"

void FlxGame::construct(int width, int height, const Class* first, Or<int, 60>, Or<int, 60>, bool, bool) {
    FlxG::game = this;
    FlxG::width = width;
    FlxG::height = height;
    initialState = first;
    if (!FlxG::log) FlxG::log = make<LogFrontEnd>();
    FlxG::cameras = make<CameraFrontEnd>();
    FlxG::cameras->reset();
}

void FlxGame::start() {
    requested = firstState();
    changeState();
}

void FlxGame::step(double elapsed) {
    FlxG::elapsed = elapsed;
    if (requested) changeState();
    if (const Ref<FlxState> screen = *FlxG::state) screen->updateAll(elapsed);
    for (const auto& camera : FlxG::cameras->list)
        if (camera->exists && camera->active) camera->update(elapsed);
}

void FlxGame::draw() {
    if (const Ref<FlxState> screen = *FlxG::state) screen->drawAll();
}

void FlxGame::changeState() {
    // The request is taken out before other code runs, so one made inside create() is kept for the
    // next step.
    const Ref<FlxState> next = std::exchange(requested, nullptr);
    if (const Ref<FlxState> old = *FlxG::state) old->destroy();
    // The cameras are renewed before create(), which may already set them up for the new screen.
    FlxG::cameras->reset();
    FlxG::state = next;
    next->create();
}

void FlxGame::destroy() {
    requested = nullptr;
    if (const Ref<FlxState> screen = *FlxG::state) screen->destroy();
    FlxG::state = nullptr;
    FlxG::cameras = nullptr;
    FlxG::game = nullptr;
}

CLASS(FlxGame, "flixel.FlxGame", Object) { MEMBERS(step); }
