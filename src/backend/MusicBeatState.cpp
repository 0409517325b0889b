/*
 * Runs what the screens have in common: the song's counters, the stages that follow them, and the
 * wipes between screens. Each `update` counts first; a step reaches the stages through `stepHit`,
 * which raises `beatHit` on every fourth one. A change of screen goes from `switchState` to
 * `startTransition`, which opens a closing wipe and leaves the real switch to its
 * `finishCallback`; the next screen's `create` then opens the uncovering wipe. The static skip
 * flags leave out one wipe each and are cleared after use.
 */
#include "backend/MusicBeatState.hpp"

#include "backend/BaseStage.hpp"
#include "backend/Controls.hpp"
#include "backend/CustomFadeTransition.hpp"
#include "backend/Mods.hpp"
#include "backend/VexilCamera.hpp"
#include "engine/screens/FlxGame.hpp"
#include "engine/values/FlxSave.hpp"

namespace backend {

namespace {
constexpr double wipeSeconds = 0.6;
}

// Defined here, where `BaseStage` is a complete type; the header merely declares it, though
// `stages` refers to it.
MusicBeatState::MusicBeatState() = default;
MusicBeatState::~MusicBeatState() = default;

void MusicBeatState::create() {
    // Read before the base class creates its part, so a change made during that doesn't affect
    // this screen's wipe.
    const bool skip = skipNextTransOut;
    // Makes the next `Mods::parseList` look at the folders again.
    Mods::updatedOnState = false;
    if (!_vexilCameraInitialized) initVexilCamera();
    FlxUIState::create();
    // Creation may itself have begun a switch to another screen; an opening wipe would then get in
    // the way of leaving.
    if (!skip && !isLeaving()) {
        const auto wipe = make<CustomFadeTransition>(wipeSeconds, true);
        const Ref<FlxSubState> dialog = nextDialog(); // a script may have opened one, which the wipe uncovers
        dialog ? dialog->openSubState(wipe) : openSubState(wipe);
    }
    skipNextTransOut = false;
    timePassedOnState = 0;
}

void MusicBeatState::update(double elapsed) {
    timePassedOnState += elapsed;
    // Comes before the stages and the base class, so that they update with this frame's steps and
    // beats.
    count();
    // Changes the save's data in memory without asking for a write.
    if (FlxG::save && FlxG::save->data) FlxG::save->data->set("fullscreen", FlxG::get_fullscreen());
    eachStage([&](BaseStage& stage) { stage.update(elapsed); });
    FlxUIState::update(elapsed);
}

void MusicBeatState::destroy() {
    for (const auto& stage : stages)
        if (stage) stage->destroy();
    stages.clear();
    FlxUIState::destroy();
    CustomFadeTransition::finishCallback = nullptr; // nobody comes back from the next screen
}

bool MusicBeatState::isLeaving() const {
    const auto wipe = nextDialog().as<CustomFadeTransition>();
    // The wipe that uncovers a new screen has `isTransIn` set and doesn't count as leaving.
    return FlxG::game->isSwitching() || (wipe && !wipe->isTransIn);
}

void MusicBeatState::openSubState(const Ref<FlxSubState>& dialog) {
    // The refused dialog is destroyed here, since it never reaches the base class. Wipes are let
    // through, and so is null.
    if (dialog && isLeaving() && !dialog.as<CustomFadeTransition>()) dialog->destroy();
    else FlxUIState::openSubState(dialog);
}

template <class Call> void MusicBeatState::eachStage(const Call& call) {
    // The list may hold null entries, so that test comes first.
    for (const auto& stage : stages)
        if (stage && stage->exists && stage->active) call(*stage);
}

void MusicBeatState::stagesFunc(const Function& call) {
    eachStage([&](BaseStage& stage) { call(Ref(&stage)); });
}

void MusicBeatState::stepHit() {
    eachStage([&](BaseStage& stage) {
        // Each stage has counters of its own, which must be current before its `stepHit` reads
        // them. Beats and sections below follow the same order.
        stage.curStep = curStep;
        stage.curDecStep = curDecStep;
        stage.stepHit();
    });
    // Steps 0, 4 and 8 are beats. The stages have all finished the step by then, so within one
    // step they hear `stepHit` before `beatHit`.
    if (curStep % 4 == 0) beatHit();
}

void MusicBeatState::beatHit() {
    eachStage([&](BaseStage& stage) {
        stage.curBeat = curBeat;
        stage.curDecBeat = curDecBeat;
        stage.beatHit();
    });
}

void MusicBeatState::sectionHit() {
    eachStage([&](BaseStage& stage) {
        stage.curSection = curSection;
        stage.sectionHit();
    });
}

Ref<VexilCamera> MusicBeatState::initVexilCamera() {
    const auto camera = make<VexilCamera>();
    // Replaces the cameras there were, so it belongs before anything is assigned to one of them.
    FlxG::cameras->reset(camera);
    FlxG::cameras->setDefaultDrawTarget(camera, true);
    // A screen that calls this before the base `create` keeps its camera: `create` then makes no
    // second one.
    _vexilCameraInitialized = true;
    return camera;
}

Ref<Controls> MusicBeatState::get_controls() const { return Controls::instance; }

void MusicBeatState::switchState(const Ref<FlxState>& nextState) {
    // `resetState` reads and clears `skipNextTransIn` itself, so returning here leaves no flag
    // behind.
    if (!nextState || nextState == *FlxG::state) return resetState();
    if (skipNextTransIn) FlxG::switchState(nextState);
    else startTransition(nextState);
    skipNextTransIn = false;
}

void MusicBeatState::resetState() {
    if (skipNextTransIn) FlxG::resetState();
    else startTransition();
    skipNextTransIn = false;
}

void MusicBeatState::startTransition(const Ref<FlxState>& nextState) {
    const Ref<FlxState> current = FlxG::state;
    // The `false` makes it a closing wipe, so `isLeaving` holds from here on and other dialogs are
    // refused.
    current->openSubState(make<CustomFadeTransition>(wipeSeconds, false));
    if (!nextState || nextState == current) CustomFadeTransition::finishCallback = [] { FlxG::resetState(); };
    else CustomFadeTransition::finishCallback = [nextState] { FlxG::switchState(nextState); };
}

Ref<MusicBeatState> MusicBeatState::getState() {
    const Ref<FlxState> current = FlxG::state;
    const auto state = current.as<MusicBeatState>();
    // No current screen gives null; a screen of another class is an error.
    if (current && !state) throw Error("Invalid Cast");
    return state;
}

void MusicBeatSubstate::update(double elapsed) {
    // The clock is the one the screens use; the dialog's own `persistentUpdate` decides whether it
    // adds to it.
    if (!persistentUpdate) MusicBeatState::timePassedOnState += elapsed;
    count();
    FlxSubState::update(elapsed);
}

void MusicBeatSubstate::stepHit() {
    // A dialog has no stages to tell, so beats follow directly from its own step count.
    if (curStep % 4 == 0) beatHit();
}

Ref<Controls> MusicBeatSubstate::get_controls() const { return Controls::instance; }

} // namespace backend

CLASS(backend::MusicBeatState, "backend.MusicBeatState", FlxUIState) {
    MEMBERS(curSection, stepsToDo, curStep, curBeat, curDecStep, curDecBeat, controls, _vexilCameraInitialized, stages,
            initVexilCamera, updateSection, rollbackSection, updateBeat, updateCurStep, stepHit, beatHit, sectionHit,
            stagesFunc, getBeatsOnSection);
    STATICS(timePassedOnState, switchState, resetState, startTransition, getState);
}
CLASS(backend::MusicBeatSubstate, "backend.MusicBeatSubstate", FlxSubState) {
    MEMBERS(curSection, stepsToDo, lastBeat, lastStep, curStep, curBeat, curDecStep, curDecBeat, controls,
            updateSection, rollbackSection, updateBeat, updateCurStep, stepHit, beatHit, sectionHit, getBeatsOnSection);
}
