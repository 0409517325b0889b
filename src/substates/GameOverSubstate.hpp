#pragma once

#include "backend/MusicBeatState.hpp"

namespace substates {

// What follows the player's death.
class GameOverSubstate : public backend::MusicBeatSubstate {
public:
    static void resetVariables(); // to the usual ones or those of the chart

    static inline std::string characterName, deathSoundName, loopSoundName, endSoundName;
    static inline Ref<GameOverSubstate> instance;
};

} // namespace substates
