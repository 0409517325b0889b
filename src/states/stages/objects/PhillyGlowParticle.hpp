#pragma once

#include "engine/objects/FlxSprite.hpp"

namespace states::stages::objects {

// A spark that flies up and fades.
class PhillyGlowParticle : public FlxSprite {
public:
    void construct(double x = 0, double y = 0, int color = -1);
    void update(double elapsed) override;

    double lifeTime = 0; // seconds before it fades
    double decay = 0;    // alpha a second
    double originalScale = 1;
};

} // namespace states::stages::objects
