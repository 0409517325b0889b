#pragma once

#include "backend/MusicBeatState.hpp"
#include "engine/objects/FlxSprite.hpp"

namespace backend {

// The wipe between screens: a black sheet with a soft edge falls over the old one, then off the new one.
class CustomFadeTransition : public MusicBeatSubstate {
public:
    void construct(double duration = 0, bool isTransIn = false);
    void create() override;
    void update(double elapsed) override;

    static inline Function finishCallback; // called once, when the next wipe ends
    bool isTransIn = false;                // takes the sheet away
    Ref<FlxSprite> transBlack, transGradient;
    double duration = 0;

private:
    double zoom() const;
};

} // namespace backend
