/*
 * Counts time up to the end of a loop and calls back. start sets the loops and leaves the rest to
 * reset, which adds the timer to globalManager; update then counts the loops that ended.
 */
#include "engine/time/FlxTimer.hpp"

#include <cmath>

Ref<FlxTimer> FlxTimer::start(double seconds, const Function& call, Or<int, 1> count) {
    onComplete = call;
    // The lowest int has no positive counterpart, so it is raised by one first.
    loops = std::abs(std::max<int>(count, -std::numeric_limits<int>::max()));
    reset(seconds);
    return this;
}

void FlxTimer::reset(Maybe<double> seconds) {
    if (seconds) time = std::abs(*seconds);
    elapsedLoops = 0;
    passed = 0;
    globalManager->add(this);
}

// However many loops fit into a frame, it calls back once.
void FlxTimer::update(double elapsed) {
    passed += elapsed;
    if (!(passed >= time)) return;
    const double most = loops > 0 ? get_loopsLeft() : std::numeric_limits<int>::max() - elapsedLoops;
    // With a time of 0.5 and 1.7 passed, 3 loops end and 0.2 stays. A time of 0 ends all loops
    // that are left, or one if they're endless.
    const double ended = std::min(most, time > 0 ? std::floor(passed / time) : loops > 0 ? most : 1);
    elapsedLoops = elapsedLoops + int(ended);
    passed = time > 0 ? passed - ended * time : 0;
    // Comes before the call, so that onComplete may start the timer anew.
    if (loops > 0 && get_loopsLeft() <= 0) end(true);
    const Ref<FlxTimer> self = this;
    if (onComplete) onComplete(self);
}

void FlxTimer::destroy() {
    Timed::destroy();
    onComplete = nullptr;
}

CLASS(FlxTimerManager, "flixel.util.FlxTimerManager", Object) { MEMBERS(forEach, clear); }
CLASS(FlxTimer, "flixel.util.FlxTimer", Timed) {
    MEMBERS(time, active, loops, elapsedLoops, loopsLeft, elapsedTime, timeLeft, progress, finished, onComplete, start,
            reset, cancel);
    STATICS(globalManager);
}
