#pragma once

#include "engine/objects/FlxSprite.hpp"

namespace options {

// What the mouse's pointer is to those who play with a gamepad. Its place is the middle of the circle.
class ControllerPointer : public FlxSprite {
public:
    void construct();
    // The mode follows the device in use. Whether it has changed since `last`, which is brought up to date.
    bool switches(bool& last, bool otherUsed);
    bool follow(double elapsed); // the first left stick that is off centre. Whether there is one

    double stickX = 0, stickY = 0;
};

} // namespace options
