#pragma once

#include "engine/time/Timed.hpp"

class FlxTimerManager : public TimedManager {};

// Calls back after a time, once or again and again.
class FlxTimer : public Timed {
public:
    // 0 loops are endless.
    Ref<FlxTimer> start(double time, const Function& onComplete = {}, Or<int, 1> loops = {});
    // From the first loop, with the same time unless told otherwise.
    void reset(Maybe<double> time = {});
    void update(double elapsed) override;
    void destroy() override;

    int get_loopsLeft() const { return loops - elapsedLoops; }
    double get_elapsedTime() const { return passed; }
    double get_timeLeft() const { return std::max(0.0, time - passed); }
    double get_progress() const { return time > 0 ? passed / time : 0; }

    double time = 0;
    Function onComplete; // stays after the end, for a reset
    Watched<int, FlxTimer> loops, elapsedLoops;

    static inline Always<FlxTimerManager> globalManager; // the game makes it and steps it

private:
    double passed = 0; // of the present loop
};
