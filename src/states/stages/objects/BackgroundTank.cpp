/*
 * Drives a looping tank sprite round an ellipse, with its place and tilt both worked out afresh
 * from tankAngle in update.
 */
#include "states/stages/objects/BackgroundTank.hpp"

#include "engine/FlxG.hpp"

#include <cmath>
#include <numbers>

namespace states::stages::objects {

void BackgroundTank::construct() {
    BGSprite::construct("tankRolling", 0, 0, 0.5, 0.5, {"BG tank w lighting"}, true);
    tankSpeed = FlxG::random->float_(5, 7);
    tankAngle = FlxG::random->int_(-90, 45);
}

void BackgroundTank::update(double elapsed) {
    BGSprite::update(elapsed);
    tankAngle += elapsed * tankSpeed;
    angle = tankAngle - 90 + 15;
    // At a tankAngle of 90 this is 270 degrees, so the tank is at the top: x is 400 and y is 1300
    // - 1100 = 200, with a tilt of 15.
    const double turned = (tankAngle + 180) * (std::numbers::pi / 180);
    setPosition(offsetX + 1500 * std::cos(turned), offsetY + 1100 * std::sin(turned));
}

} // namespace states::stages::objects

CLASS(states::stages::objects::BackgroundTank, "states.stages.objects.BackgroundTank", ::objects::BGSprite) {
    MEMBERS(offsetX, offsetY, tankSpeed, tankAngle);
}
