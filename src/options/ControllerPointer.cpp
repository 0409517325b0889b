/*
 * Draws a translucent circle that a left stick moves, and decides whether gamepad or mouse is in
 * use. switches updates the shared controllerMode, which follow reads before it moves the circle,
 * so calling switches first lets a change count in the same frame.
 */
#include "options/ControllerPointer.hpp"

#include "backend/Controls.hpp"
#include "engine/FlxG.hpp"
#include "engine/objects/FlxSpriteUtil.hpp"
#include "engine/values/FlxColor.hpp"

namespace options {

void ControllerPointer::construct() {
    constexpr int radius = 20;
    FlxSprite::construct(FlxG::width / 2.0, FlxG::height / 2.0);
    makeGraphic(radius * 2, radius * 2, FlxColor::TRANSPARENT, true);
    FlxSpriteUtil::drawCircle(this, radius, radius, radius);
    offset->set(radius, radius);
    scrollFactor->set();
    set_alpha(0.6);
}

bool ControllerPointer::switches(bool& last, bool otherUsed) {
    bool& mode = backend::Controls::instance->controllerMode;
    // A gamepad button wins when both devices are used in one frame.
    if (FlxG::gamepads->anyHasState(FlxGamepadInputID::ANY, FlxInputState::JUST_PRESSED)) mode = true;
    else if (otherUsed) mode = false;
    const double mouseX = FlxG::mouse->screenX, mouseY = FlxG::mouse->screenY;
    if (mode && !last && (mouseX != 0 || mouseY != 0)) setPosition(mouseX, mouseY); // goes on from there
    return std::exchange(last, mode) != mode;
}

bool ControllerPointer::follow(double elapsed) {
    constexpr int stick = FlxGamepadInputID::LEFT_ANALOG_STICK;
    constexpr double speed = 1000;
    // Cleared before the early return, so that no old tilt remains in mouse mode.
    stickX = stickY = 0;
    if (!backend::Controls::instance->controllerMode) return false;
    for (const auto& pad : FlxG::gamepads->get_active()) {
        stickX = pad->getXAxis(stick);
        stickY = pad->getYAxis(stick);
        if (stickX != 0 || stickY != 0) break;
    }
    // A full tilt covers 1000 pixels a second, so 16 in a frame of 0.016 seconds.
    setPosition(std::clamp(x + stickX * speed * elapsed, 0.0, double(FlxG::width)),
                std::clamp(y + stickY * speed * elapsed, 0.0, double(FlxG::height)));
    return stickX != 0 || stickY != 0;
}

} // namespace options

CLASS(options::ControllerPointer, "options.ControllerPointer", FlxSprite) {}
