#pragma once

#include "backend/MusicBeatState.hpp"

namespace substates {

// The menu over a paused song.
class PauseSubState : public backend::MusicBeatSubstate {
public:
    static inline Maybe<std::string> songName; // its music for this song, null for the player's choice
};

} // namespace substates
