#pragma once

#include "engine/FlxG.hpp"
#include "engine/window/Sprite.hpp"

// Runs the screens. Whoever steps it decides what time is: the window's loop, a test, the robot.
class FlxGame : public Sprite {
public:
    void construct(int width, int height, const Class* initialState, Or<int, 60> updateFramerate = {},
                   Or<int, 60> drawFramerate = {}, bool skipSplash = false, bool startFullscreen = false);
    void end();
    void destroy() override; // refused, for scripts reach it

    // Makes the first screen, by itself when the game gets onto the stage.
    void start();
    void step(double elapsed);
    void draw(const platform::Affine& place = {}) override;
    void setFocus(bool focused);
    // What the player did, between two frames. Pointer events come in window pixels.
    void take(platform::InputEvent event);
    void resize(int windowWidth, int windowHeight);

    void requestState(const Ref<FlxState>& next) { requested = next; }
    bool isSwitching() const { return bool(requested); } // also while the last screen ends
    Ref<FlxState> firstState() const { return initialState->create().to<Ref<FlxState>>(); }

    // Nothing has run for a while, because a screen was made or the window had no focus: that is no frame time.
    bool rested = false;

private:
    void run(double elapsed); // all but the input's end of the frame
    void changeState();

    const Class* initialState = nullptr;
    Ref<FlxState> requested;
};
