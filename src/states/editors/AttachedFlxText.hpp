#pragma once

#include "engine/text/FlxText.hpp"

namespace states::editors {

// A label that stays beside a sprite.
class AttachedFlxText : public FlxText {
public:
    void update(double elapsed) override;
    void destroy() override;

    Ref<FlxSprite> sprTracker;
    double xAdd = 0, yAdd = 0;
};

} // namespace states::editors
