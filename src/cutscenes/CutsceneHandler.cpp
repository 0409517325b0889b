/*
 * Plays a cutscene's events at their times while the play state runs, then removes its sprites and
 * itself. construct queues start for time 0 and joins the play state; timer keeps the events
 * sorted, so update need only look at the first. At endTime end runs the callbacks, and destroy
 * drops what is left.
 */
#include "cutscenes/CutsceneHandler.hpp"

#include "backend/Paths.hpp"
#include "core/Sort.hpp"
#include "states/PlayState.hpp"

namespace cutscenes {

using states::PlayState;

void CutsceneHandler::construct() {
    // Weak, as the event lies in this object's own list and a Ref would keep the object alive.
    timer(0, [self = Weak(this)] { self->start(); });
    PlayState::instance->add(this);
}

void CutsceneHandler::start() {
    if (music) {
        FlxG::sound->playMusic(backend::Paths::music(*music), 0.0, false);
        FlxG::sound->music->fadeIn(1);
    }
    if (onStart) onStart();
}

void CutsceneHandler::timer(double time, const Function& call) {
    timedEvents.push(List<Value>{time, call});
    sortSafely(timedEvents.data->items, [this](const Value& a, const Value& b) { return sortByTime(a, b) < 0; });
}

int CutsceneHandler::sortByTime(const Value& a, const Value& b) const {
    return FlxSort::byValues(FlxSort::ASCENDING, a.at(0).to<double>(), b.at(0).to<double>());
}

void CutsceneHandler::update(double elapsed) {
    // exchange comes first, so the first frame is marked as passed even when another state is
    // current. Its time isn't counted.
    const bool counts = std::exchange(firstFrame, true) && *FlxG::state == PlayState::instance;
    if (!counts) return;
    cutsceneTime += elapsed;
    const bool ends = cutsceneTime >= endTime;
    // Events due in the last frame still run after the finish callbacks, so destroy, which empties
    // the list, has to wait.
    if (ends) end();
    while (!timedEvents.empty() && timedEvents[0].at(0).to<double>() <= cutsceneTime) {
        const Function call = timedEvents[0].at(1).to<Function>();
        timedEvents.erase(0); // the call may put another one in front
        if (call) call();
    }
    if (ends) destroy();
}

void CutsceneHandler::end() {
    if (finishCallback) finishCallback();
    if (finishCallback2) finishCallback2();
    const auto state = PlayState::instance;
    for (const auto& sprite : objects) {
        if (!sprite) continue;
        state->remove(sprite);
        sprite->destroy();
    }
    kill();
    state->remove(this);
}

// Calls that never came may hold this object.
void CutsceneHandler::destroy() {
    timedEvents.clear();
    objects.clear();
    finishCallback = finishCallback2 = onStart = nullptr;
    FlxBasic::destroy();
}

} // namespace cutscenes

CLASS(cutscenes::CutsceneHandler, "cutscenes.CutsceneHandler", FlxBasic) {
    MEMBERS(timedEvents, finishCallback, finishCallback2, onStart, endTime, objects, music, cutsceneTime, firstFrame,
            push, timer, sortByTime);
}
