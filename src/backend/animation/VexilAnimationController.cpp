/*
 * Scales the time that the current animation gets: 0.02 seconds at timeScale 2 and a global scale
 * of 1.5 become 0.06, or 0.04 without followGlobalSpeed.
 */
#include "backend/animation/VexilAnimationController.hpp"

#include "engine/FlxG.hpp"
#include "engine/objects/FlxSprite.hpp"

namespace backend::animation {

void VexilAnimationController::update(double elapsed) {
    if (curAnim) curAnim->update(elapsed * timeScale * (followGlobalSpeed ? FlxG::animationTimeScale : 1));
}

} // namespace backend::animation

CLASS(backend::animation::VexilAnimationController, "backend.animation.VexilAnimationController",
      FlxAnimationController) {
    MEMBERS(followGlobalSpeed);
}
