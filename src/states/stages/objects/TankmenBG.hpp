#pragma once

#include "engine/objects/FlxSprite.hpp"

namespace states::stages::objects {

// A bandsman who runs in until the confetti of a certain note covers him.
class TankmenBG : public FlxSprite {
public:
    static inline List<Value> animationNotes; // the shots: those of "pico-speaker"

    void construct(double x = 0, double y = 0, bool facingRight = false);
    void resetShit(double x, double y, bool goingRight);
    void update(double elapsed) override;

    double tankSpeed = 0.7;  // pixels a millisecond
    double endingOffset = 0; // how far from the edge he is stopped
    bool goingRight = false;
    double strumTime = 0; // of that note
};

} // namespace states::stages::objects
