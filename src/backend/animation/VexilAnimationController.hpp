#pragma once

#include "engine/animation/FlxAnimationController.hpp"

namespace backend::animation {

// Can be taken out of the speed that the song gives to all animations.
class VexilAnimationController : public FlxAnimationController {
public:
    void update(double elapsed) override;

    bool followGlobalSpeed = true;
};

} // namespace backend::animation
