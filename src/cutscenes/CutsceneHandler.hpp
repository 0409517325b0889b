#pragma once

#include "engine/objects/FlxBasic.hpp"

class FlxSprite;

namespace cutscenes {

// The time-line of a cutscene over the play state: calls when they are due, and cleans up at its end.
class CutsceneHandler : public FlxBasic {
public:
    void construct();
    void update(double elapsed) override;
    void destroy() override;

    void push(const Ref<FlxSprite>& sprite) { objects.push(sprite); } // it goes with the cutscene
    void timer(double time, const Function& call);
    int sortByTime(const Value& a, const Value& b) const;

    List<Value> timedEvents; // [seconds, call], the next one first
    Function finishCallback, finishCallback2, onStart;
    double endTime = 0; // seconds
    List<Ref<FlxSprite>> objects;
    Maybe<std::string> music;
    double cutsceneTime = 0;
    bool firstFrame = false; // no time counts before it

private:
    void start();
    void end();
};

} // namespace cutscenes
