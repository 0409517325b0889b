#pragma once

#include "core/Class.hpp"

class FlxAnimationController;

// A named run of frames. It counts in its own order, also when it runs backwards.
class FlxAnimation : public Object {
public:
    void construct(const Ref<FlxAnimationController>& controller = {}, const std::string& newName = "",
                   const List<int>& places = {}, double rate = 0, bool loops = true, bool flipsX = false,
                   bool flipsY = false);
    Ref<FlxAnimation> copyFor(const Ref<FlxAnimationController>& controller) const;
    void play(bool force, bool backwards, int frame);
    void takeOver(const FlxAnimation& other); // goes on where the other one is
    void update(double elapsed);
    void finish();
    void reverse();
    void destroy() override { controller = nullptr; }

    int set_curFrame(int value);
    int get_numFrames() const { return int(frames->size()); }

    Watched<std::string, FlxAnimation> name;
    Watched<bool, FlxAnimation> finished;
    Watched<List<int>, FlxAnimation> frames; // places in the sprite's frames
    Watched<int, FlxAnimation> curFrame;
    bool paused = false, looped = true, flipX = false, flipY = false;
    double frameRate = 30;

private:
    double duration() const; // of the frame on show
    void advance();
    void end();

    Weak<FlxAnimationController> controller;
    bool reversed = false;
    double time = 0; // since the frame on show appeared
};
