/*
 * After its own update, moves to the tracked sprite's position plus xAdd and yAdd and takes over
 * its angle and alpha; without a tracked sprite it stays put.
 */
#include "states/editors/AttachedFlxText.hpp"

namespace states::editors {

void AttachedFlxText::update(double elapsed) {
    FlxText::update(elapsed);
    if (!sprTracker) return;
    setPosition(sprTracker->x + xAdd, sprTracker->y + yAdd);
    angle = sprTracker->angle;
    set_alpha(sprTracker->alpha);
}

void AttachedFlxText::destroy() {
    sprTracker = nullptr;
    FlxText::destroy();
}

} // namespace states::editors

CLASS(states::editors::AttachedFlxText, "states.editors.AttachedFlxText", FlxText) { MEMBERS(sprTracker, xAdd, yAdd); }
