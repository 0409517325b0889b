#pragma once

#include "objects/BGSprite.hpp"

namespace states::stages::objects {

// Rolls over the horizon, on a large ellipse, and turns as it goes.
class BackgroundTank : public ::objects::BGSprite {
public:
    void construct();
    void update(double elapsed) override;

    double offsetX = 400, offsetY = 1300; // the middle of the ellipse
    double tankSpeed = 0, tankAngle = 0;  // degrees
};

} // namespace states::stages::objects
