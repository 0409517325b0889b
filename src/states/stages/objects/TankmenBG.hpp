#pragma once

#include "engine/objects/FlxSprite.hpp"

namespace states::stages::objects {

// A soldier who runs across the battlefield until he is shot.
class TankmenBG : public FlxSprite {
public:
    static inline List<Value> animationNotes; // the shots: those of "pico-speaker"
};

} // namespace states::stages::objects
