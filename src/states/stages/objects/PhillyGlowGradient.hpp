#pragma once

#include "engine/objects/FlxSprite.hpp"

namespace states::stages::objects {

// Light that rises from the street and sinks back within half a second.
class PhillyGlowGradient : public FlxSprite {
public:
    void construct(double x = 0, double y = 0);
    void update(double elapsed) override;
    void bop();

    double originalY = 0;
    int originalHeight = 400;
    double intendedAlpha = 1;

private:
    void rise(double newHeight);
};

} // namespace states::stages::objects
