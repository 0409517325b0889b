#pragma once

#include "engine/screens/FlxCamera.hpp"

namespace backend {

// The camera of every screen. It follows its target at the same speed at every frame rate.
class VexilCamera : public FlxCamera {
public:
    void update(double elapsed) override;
    void updateFollowDelta(double elapsed = 0);
    double set_followLerp(double value) override;
};

} // namespace backend
