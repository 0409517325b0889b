/*
 * Sets up what the game shares through FlxG, advances it, draws it, changes its screens and takes
 * it all down at the end. step wraps one update in signals and afterwards forgets the input
 * changes it used; draw shows the present state through the cameras. A wanted screen waits in
 * `requested` until the next run begins, and changeState then clears away what belonged to the old
 * one. Input comes in through take, which turns window positions into those of the game.
 */
#include "engine/screens/FlxGame.hpp"

#include "engine/time/FlxTimer.hpp"
#include "engine/time/FlxTween.hpp"
#include "engine/ui/FileBrowser.hpp"
#include "engine/window/FileReference.hpp"
#include "platform/Machine.hpp"

void FlxGame::construct(int width, int height, const Class* first, Or<int, 60> updateFramerate,
                        Or<int, 60> drawFramerate, bool, bool startFullscreen) {
    if (FlxG::game) throw Error("There is a game already");
    FlxG::game = this;
    FlxG::width = width;
    FlxG::height = height;
    resize(width, height);
    initialState = first;
    if (!FlxG::log) FlxG::log = make<LogFrontEnd>();
    FlxG::keys = make<FlxKeyboard>();
    FlxG::mouse = make<FlxMouse>();
    FlxG::gamepads = make<FlxGamepadManager>();
    FlxG::save = make<FlxSave>();
    FlxG::random = make<FlxRandom>();
    FlxG::random->set_seed(int(platform::Machine::current().randomSeed()));
    FlxTimer::globalManager = make<FlxTimerManager>();
    FlxTween::globalManager = make<FlxTweenManager>();
    FlxG::sound = make<SoundFrontEnd>();
    addChild(FlxG::sound->level);
    FlxG::bitmap = make<BitmapFrontEnd>();
    FlxG::cameras = make<CameraFrontEnd>();
    // Makes the first camera, which reads FlxG::cameras and the size of the game, so both have to
    // be set by now.
    FlxG::cameras->reset();
    FlxG::signals = make<FlxSignals>();
    FlxG::worldBounds = make<FlxRect>(0, 0, width, height);
    FlxG::set_updateFramerate(updateFramerate);
    FlxG::set_drawFramerate(drawFramerate);
    if (startFullscreen) FlxG::set_fullscreen(true);
    // Held weakly, so that the game's own listener doesn't keep the game alive.
    addEventListener("addedToStage", [self = Weak(this)] { self->start(); });
}

void FlxGame::start() {
    if (const auto stage = get_stage()) resize(stage->get_stageWidth(), stage->get_stageHeight());
    requested = firstState();
    // Done at once, so the first screen exists before the first update.
    changeState();
}

void FlxGame::step(double elapsed) {
    platform::mixer().commit(); // so that times are read anew
    FlxG::elapsed = elapsed;
    FileReference::hearAnswers();
    FlxG::signals->preUpdate->dispatch();
    run(elapsed);
    FlxG::signals->postUpdate->dispatch();
    // Only after postUpdate, so that its listeners still see what was pressed in this update.
    FlxG::keys->forgetChanges();
    FlxG::mouse->endFrame();
    FlxG::gamepads->forgetChanges();
    BitmapData::upload();
    FlxSave::writeWanted();
}

void FlxGame::run(double elapsed) {
    const FileBrowser::Turn above(elapsed);
    // Before anything is updated, so that a screen isn't destroyed in the middle of its own update
    // and the new one gets a full first turn.
    if (requested) changeState();
    FlxG::sound->update(elapsed);
    FlxTimer::globalManager->update(elapsed);
    FlxTween::globalManager->update(elapsed);
    if (const Ref<FlxState> screen = FlxG::state) screen->updateAll(elapsed);
    // After the screen, so that the cameras follow their targets to where this update has brought
    // them.
    for (const auto& camera : FlxG::cameras->list)
        if (camera->exists && camera->active) camera->update(elapsed);
    platform::mixer().commit();
}

void FlxGame::take(platform::InputEvent event) {
    using enum platform::InputEvent::Kind;
    if (event.kind == PointerMove || event.kind == PointerDown || event.kind == PointerUp) {
        // With the picture starting at 160 and a scale of 1.5, the window's 910 becomes (910 -
        // 160) / 1.5 = 500. The other kinds of event pass unchanged.
        event.x = (event.x - FlxG::fit.x) / FlxG::fit.scale;
        event.y = (event.y - FlxG::fit.y) / FlxG::fit.scale;
    }
    FlxG::keys->take(event);
    FlxG::mouse->take(event);
    FlxG::gamepads->take(event);
    Focus::take(event);
    platform::mixer().commit(); // what it started sounds now, not a frame later
}

void FlxGame::resize(int windowWidth, int windowHeight) {
    FlxG::fit = Fit(FlxG::width, FlxG::height, windowWidth, windowHeight);
}

void FlxGame::setFocus(bool focused) {
    rested = true;
    (focused ? FlxG::signals->focusGained : FlxG::signals->focusLost)->dispatch();
    // From the screen inwards through its open sub-states. The reference keeps each one alive
    // while its handler runs.
    for (Ref<FlxState> screen = FlxG::state; screen; screen = *screen->subState)
        focused ? screen->onFocus() : screen->onFocusLost();
}

void FlxGame::draw(const platform::Affine&) {
    FlxBasic::enclosing = nullptr; // an error may have ended the last frame within a group
    FlxG::cameras->begin();
    if (const Ref<FlxState> screen = FlxG::state) screen->drawAll();
    FlxG::cameras->render();
    // After the cameras have been rendered, so it lies above them and outside the filters of the
    // game.
    if (const auto browser = FileBrowser::current) browser->drawAbove();
}

void FlxGame::changeState() {
    // Kept apart, because the old screen may write to `requested` while it ends, and the field is
    // emptied afterwards.
    const Ref<FlxState> next = requested;
    try {
        if (const Ref<FlxState> old = FlxG::state) old->destroy();
    } catch (const std::exception& error) { // a script may have emptied any of its fields
        FlxG::log->error(std::string("The last screen didn't end well: ") + error.what());
    }
    requested = nullptr; // what the last screen still wished for in its end comes too late
    // After the old screen's end, so that timers and tweens it started even there don't run on
    // into the next one.
    FlxTimer::globalManager->clear();
    FlxTween::globalManager->clear();
    FlxG::sound->endScreen();
    FlxG::cameras->reset();
    filters = List<Ref<BitmapFilter>>(Null());
    const FlxSignals& signals = *FlxG::signals;
    // Listeners last for one screen only; whoever needs them in the next has to add them again, in
    // its create at the earliest.
    for (const auto& signal : {signals.preUpdate, signals.postUpdate, signals.focusGained, signals.focusLost})
        signal->removeAll();
    // Set before create, so that code called from there already finds the new screen in FlxG.
    FlxG::state = next;
    next->create();
    rested = true;
}

// Calls from outside only get a warning; the real end is in end, which goes past this method to
// that of Sprite.
void FlxGame::destroy() { FlxG::log->warn("The game can't be destroyed while it runs", true); }

void FlxGame::end() {
    const Ref<FlxGame> self = this; // FlxG may be the last to hold it
    FileReference::closeAll();
    requested = nullptr;
    // While the shared objects still exist, since the screen may use them as it ends.
    if (const Ref<FlxState> screen = FlxG::state) screen->destroy();
    FlxTimer::globalManager->clear();
    FlxTween::globalManager->clear();
    FlxTimer::globalManager = nullptr;
    FlxTween::globalManager = nullptr;
    FlxG::state = nullptr;
    FlxG::random = nullptr;
    FlxG::keys = nullptr;
    FlxG::mouse = nullptr;
    FlxG::gamepads = nullptr;
    FlxG::save = nullptr;
    FlxG::sound->destroy();
    FlxG::sound = nullptr;
    FlxG::signals = nullptr;
    FlxG::worldBounds = nullptr;
    FlxG::cameras = nullptr;
    // The cached pictures go after the screen and the cameras that may have shown them.
    FlxG::bitmap->destroy();
    FlxG::bitmap = nullptr;
    FlxG::game = nullptr;
    Sprite::destroy();
}

CLASS(FlxGame, "flixel.FlxGame", Sprite) {
    MEMBERS(step, start);
    METHOD(setFilters, [](FlxGame& self, const List<Ref<BitmapFilter>>& filters) { self.filters = filters; });
}
