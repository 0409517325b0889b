#pragma once

#include "engine/objects/FlxSprite.hpp"

namespace states::stages::objects {

// Admirers before the school, who can be put off.
class BackgroundGirls : public FlxSprite {
public:
    void construct(double x, double y);
    void dance(); // to the other side
    void swapDanceType();

    bool isPissed = true, danceDir = false;
};

} // namespace states::stages::objects
