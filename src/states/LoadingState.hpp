#pragma once

#include "backend/MusicBeatState.hpp"

namespace states {

// Starts songs.
class LoadingState : public backend::MusicBeatState {
public:
    static void loadAndSwitchState(const Ref<FlxState>& target, bool stopMusic = false);
};

} // namespace states
