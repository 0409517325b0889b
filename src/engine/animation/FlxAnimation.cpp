/*
 * Advances one named list of frames by time and tells its controller which picture to show.
 * Changes of frame go through set_curFrame(), which shows the picture and then calls the frame
 * callback. The controller is held weakly; without it the animation still counts, but shows
 * nothing.
 */
#include "engine/animation/FlxAnimation.hpp"

#include "engine/animation/FlxAnimationController.hpp"

void FlxAnimation::construct(const Ref<FlxAnimationController>& owner, const std::string& newName,
                             const List<int>& places, double rate, bool loops, bool flipsX, bool flipsY) {
    controller = owner;
    name = newName;
    frames = places;
    frameRate = rate;
    looped = loops;
    flipX = flipsX;
    flipY = flipsY;
}

Ref<FlxAnimation> FlxAnimation::copyFor(const Ref<FlxAnimationController>& owner) const {
    List<int> places;
    // The places are copied one by one into a list that the two animations don't share.
    for (const int place : *frames) places.push(place);
    return make<FlxAnimation>(owner, *name, places, frameRate, looped, flipX, flipY);
}

void FlxAnimation::play(bool force, bool backwards, int frame) {
    paused = false;
    if (!force && !finished && backwards == reversed) return;
    reversed = backwards;
    finished = false;
    time = 0;
    const int last = get_numFrames() - 1;
    const int start = std::clamp(frame, 0, last);
    set_curFrame(reversed ? last - start : start);
}

void FlxAnimation::takeOver(const FlxAnimation& other) {
    paused = other.paused;
    reversed = other.reversed;
    finished = other.finished;
    time = other.time;
    // The position is fitted to the new length: coming from frame 6, a looped run of 4 goes to 6 %
    // 4 = 2, another one to its last frame, 3.
    set_curFrame(other.curFrame);
}

int FlxAnimation::set_curFrame(int value) {
    const int last = get_numFrames() - 1;
    if (last < 0) return curFrame;
    curFrame = looped && value > last ? value % get_numFrames() : std::clamp(value, 0, last);
    const auto owner = controller.get();
    if (!owner) return curFrame;
    // Shown before the callback runs, which thus finds the new picture in place.
    owner->show((*frames)[size_t(*curFrame)]);
    if (owner->callback) owner->callback(*name, *curFrame, owner->get_frameIndex());
    return curFrame;
}

double FlxAnimation::duration() const {
    const auto owner = controller.get();
    const double own = owner ? owner->durationOf((*frames)[size_t(*curFrame)]) : 0;
    // A frame's own duration wins over the rate. update() has ruled out a rate of 0 before this
    // division.
    return own > 0 ? own : 1 / frameRate;
}

// A long frame may pass many pictures, but not endlessly many: files and scripts bring any frame rate.
void FlxAnimation::update(double elapsed) {
    if (!(frameRate > 0) || finished || paused) return;
    time += elapsed;
    // The callbacks may pause or finish the animation, so both are checked again at each step.
    for (int steps = 1000; !finished && !paused && time >= duration(); --steps) {
        // After 1000 steps the time left over is dropped, or the next update would have to catch
        // up with it.
        if (steps == 0) return void(time = 0);
        time -= duration();
        advance();
    }
}

void FlxAnimation::advance() {
    const int last = get_numFrames() - 1;
    // The end comes only when the last frame has had its time too: 3 frames at 10 a second finish
    // after about 0.3 s.
    if (curFrame != (reversed ? 0 : last)) set_curFrame(curFrame + (reversed ? -1 : 1));
    else if (looped) set_curFrame(reversed ? last : 0);
    else end();
}

void FlxAnimation::finish() {
    if (finished) return;
    set_curFrame(reversed ? 0 : get_numFrames() - 1);
    end();
}

void FlxAnimation::end() {
    // Set before the callback, so that a callback which plays the animation again isn't overruled.
    finished = true;
    const auto owner = controller.get();
    if (owner && owner->finishCallback) owner->finishCallback(*name);
}

void FlxAnimation::reverse() {
    reversed = !reversed;
    // Lets a finished animation run back from where it stopped.
    finished = false;
}

CLASS(FlxAnimation, "flixel.animation.FlxAnimation", Object) {
    MEMBERS(name, finished, numFrames, frames, curFrame, paused, frameRate, looped, flipX, flipY, finish, reverse,
            update);
    METHOD(pause, [](FlxAnimation& self) { self.paused = true; });
    METHOD(resume, [](FlxAnimation& self) { self.paused = false; });
    METHOD(restart, [](FlxAnimation& self) { self.play(true, false, 0); });
}
