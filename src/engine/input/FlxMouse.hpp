/*
 * Holds the mouse's state and derives the rest on demand: world places are worked out anew at each
 * call from screenX, screenY and the present camera, and the button getters ask one shared Buttons
 * object. take writes the state, and endFrame closes a frame.
 */
#pragma once

#include "engine/input/ButtonList.hpp"
#include "engine/objects/FlxBasic.hpp"
#include "engine/values/FlxPoint.hpp"
#include "platform/Input.hpp"

class FlxMouse : public Object {
public:
    // In the world of FlxG.camera at its present scroll and zoom.
    double get_x() const { return inWorld({})->x; }
    double get_y() const { return inWorld({})->y; }
    // Measured in the world, so it includes what the camera's scroll and zoom did since endFrame.
    double get_deltaX() const { return get_x() - lastX; }
    double get_deltaY() const { return get_y() - lastY; }
    double get_deltaScreenX() const { return screenX - lastScreenX; }
    double get_deltaScreenY() const { return screenY - lastScreenY; }
    // Goes by screen pixels, so a camera that scrolls under a resting pointer doesn't count as
    // movement.
    bool get_moved() const { return get_deltaScreenX() != 0 || get_deltaScreenY() != 0; }

    // The numbers passed to has are the event codes that take stores: 0 left, 1 middle, 2 right.
    bool get_pressed() const { return buttons->has(0, FlxInputState::PRESSED); }
    bool get_justPressed() const { return buttons->has(0, FlxInputState::JUST_PRESSED); }
    bool get_justReleased() const { return buttons->has(0, FlxInputState::JUST_RELEASED); }
    bool get_pressedMiddle() const { return buttons->has(1, FlxInputState::PRESSED); }
    bool get_justPressedMiddle() const { return buttons->has(1, FlxInputState::JUST_PRESSED); }
    bool get_justReleasedMiddle() const { return buttons->has(1, FlxInputState::JUST_RELEASED); }
    bool get_pressedRight() const { return buttons->has(2, FlxInputState::PRESSED); }
    bool get_justPressedRight() const { return buttons->has(2, FlxInputState::JUST_PRESSED); }
    bool get_justReleasedRight() const { return buttons->has(2, FlxInputState::JUST_RELEASED); }

    // In the camera's view, with its position and zoom, without its scroll.
    Ref<FlxPoint> getScreenPosition(const Ref<FlxCamera>& camera = {}) const;
    bool overlaps(const Ref<FlxBasic>& object, const Ref<FlxCamera>& camera = {}) const;

    bool set_visible(bool value);

    // Pointer events come with logical pixels.
    void take(const platform::InputEvent& event);
    void endFrame();
    // Touches the buttons alone. The wheel and the remembered places are reset by endFrame.
    void forgetChanges() { buttons->forgetChanges(); }

    Watched<double, FlxMouse> screenX, screenY; // in logical pixels
    Watched<int, FlxMouse> wheel;               // up is positive
    Watched<bool, FlxMouse> visible{true};      // the pointer

private:
    // A null camera stands for FlxG's camera.
    Ref<FlxPoint> inWorld(const Ref<FlxCamera>& camera) const;

    const std::shared_ptr<Buttons> buttons = std::make_shared<Buttons>(); // left, middle, right
    // The place at the last endFrame, in the world and in logical pixels. Both stay 0 until it has
    // run once.
    double lastX = 0, lastY = 0, lastScreenX = 0, lastScreenY = 0;
};
