#pragma once

#include "engine/FlxBasic.hpp"

namespace backend {

class MusicBeatState;

// Base of the built-in stages: puts props on its screen and hears of the song.
class BaseStage : public FlxBasic {
public:
    void construct();

    virtual void create() {}
    virtual void beatHit() {}
    void stepHit() {}
    void sectionHit() {}

    Ref<MusicBeatState> game;
    int curBeat = 0, curStep = 0, curSection = 0;
    double curDecBeat = 0, curDecStep = 0;
};

} // namespace backend
