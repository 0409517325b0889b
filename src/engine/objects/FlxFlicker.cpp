/*
 * Makes objects blink by toggling visible from a repeating timer. A list shared by the whole
 * program pairs each blinking object with its timer, and find clears out finished pairs before
 * looking, so there is no separate clean-up step. flicker stops an earlier run before starting its
 * own, which keeps one entry per object.
 */
#include "engine/objects/FlxFlicker.hpp"

#include "engine/time/FlxTimer.hpp"

namespace {
struct Flickering {
    // Weak, so the list itself keeps neither object nor timer alive.
    Weak<FlxObject> object;
    Weak<FlxTimer> timer; // gone or finished when it is over, also when a screen ended all timers
};
std::vector<Flickering> flickering;

// That of an object, once those that are over have left.
auto find(const Ref<FlxObject>& object) {
    std::erase_if(flickering, [](const Flickering& one) { return !one.object || !one.timer || one.timer->finished; });
    // Entries whose object is gone have just been erased, so a null object matches none.
    return std::ranges::find(flickering, object, [](const Flickering& one) { return one.object.get(); });
}
} // namespace

bool FlxFlicker::isFlickering(const Ref<FlxObject>& object) { return find(object) != flickering.end(); }

void FlxFlicker::stopFlickering(const Ref<FlxObject>& object) {
    const auto running = find(object);
    if (running == flickering.end()) return;
    // The timer can be used without a test, because find has dropped the entries that lost theirs.
    running->timer->cancel();
    object->visible = true;
    flickering.erase(running);
}

void FlxFlicker::flicker(const Ref<FlxObject>& object, Or<double, 1.0> duration, Or<double, 0.1> interval,
                         Or<bool, true> endVisible, Or<bool, true> forceRestart, const Function& onComplete) {
    if (!object) throwNull();
    if (!forceRestart && isFlickering(object)) return;
    stopFlickering(object);
    // One loop is one toggle: a duration of 1 at an interval of 0.1 gives 10. A duration shorter
    // than the interval still gets one loop, since 0 stands for endless.
    const int loops = duration > 0 ? std::max(1, toInt(duration / interval)) : 0;
    const auto timer = make<FlxTimer>();
    flickering.push_back({object, timer});
    timer->start(
        interval,
        [object, end = endVisible.value, onComplete](const Ref<FlxTimer>& timer) {
            object->visible = !object->visible;
            if (!timer->finished) return;
            // Overrides the last toggle, so the end state doesn't depend on whether the number of
            // loops is odd. onComplete comes after it and sees the final state.
            object->visible = end;
            if (onComplete) onComplete();
        },
        loops);
}

CLASS(FlxFlicker, "flixel.effects.FlxFlicker") { STATICS(flicker, stopFlickering, isFlickering); }
