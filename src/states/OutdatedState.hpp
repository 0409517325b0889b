#pragma once

#include "backend/MusicBeatState.hpp"
#include "engine/text/FlxText.hpp"

namespace states {

// Tells that there is a newer version, and where.
class OutdatedState : public backend::MusicBeatState {
public:
    void create() override;
    void update(double elapsed) override;

    static inline bool leftState = false;
    Ref<FlxText> warnText;
};

} // namespace states
