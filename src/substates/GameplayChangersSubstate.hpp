#pragma once

#include "backend/MusicBeatState.hpp"

namespace substates {

// Changes how all songs are played.
class GameplayChangersSubstate : public backend::MusicBeatSubstate {
public:
    void create() override;
};

} // namespace substates
