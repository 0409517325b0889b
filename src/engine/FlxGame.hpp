#pragma once

#include "engine/FlxG.hpp"

// Runs the screens. Whoever steps it decides what time is: the window's loop, a test, the robot.
class FlxGame : public Object {
public:
    void construct(int width, int height, const Class* initialState, Or<int, 60> updateFramerate = {},
                   Or<int, 60> drawFramerate = {}, bool skipSplash = false, bool startFullscreen = false);
    void destroy() override;

    // Makes the first screen.
    void start();
    void step(double elapsed);
    void draw();
    // What the player did, between two frames. Pointer events come in window pixels.
    void take(platform::InputEvent event);
    void resize(int windowWidth, int windowHeight);

    void requestState(const Ref<FlxState>& next) { requested = next; }
    Ref<FlxState> firstState() const { return initialState->create().to<Ref<FlxState>>(); }

private:
    void changeState();

    const Class* initialState = nullptr;
    Ref<FlxState> requested;
};
