/*
 * Moves the camera towards its target by a share of 1 - exp(-elapsed * followLerp). Two half steps
 * leave the same remainder as one whole step.
 */
#include "backend/VexilCamera.hpp"

#include <cmath>

namespace backend {

void VexilCamera::update(double elapsed) {
    if (target) updateFollowDelta(elapsed);
    updateView(elapsed);
}

double VexilCamera::set_followLerp(double value) { return followLerp = value; }

void VexilCamera::updateFollowDelta(double elapsed) { approach(1 - std::exp(-elapsed * followLerp)); }

} // namespace backend

CLASS(backend::VexilCamera, "backend.VexilCamera", FlxCamera) { MEMBERS(update, updateFollowDelta); }
