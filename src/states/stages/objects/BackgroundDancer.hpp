#pragma once

#include "engine/objects/FlxSprite.hpp"

namespace states::stages::objects {

// One of the dolls that dance on the other limousine.
class BackgroundDancer : public FlxSprite {
public:
    void construct(double x = 0, double y = 0);
    void dance(); // to the other side

    bool danceDir = false;
};

} // namespace states::stages::objects
