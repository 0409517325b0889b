#pragma once

#include "backend/MusicBeatState.hpp"
#include "engine/text/FlxText.hpp"

namespace states {

// Warns of flashing lights at the first start and offers to switch them off.
class FlashingState : public backend::MusicBeatState {
public:
    void create() override;
    void update(double elapsed) override;

    static inline bool leftState = false; // answered in this run
    Ref<FlxText> warnText;

private:
    void leave(bool ignored);
};

} // namespace states
