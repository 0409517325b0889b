#pragma once

#include "backend/MusicBeatState.hpp"

namespace substates {

// Changes how all songs are played.
class GameplayChangersSubstate : public backend::MusicBeatSubstate {
public:
    static bool wanted(); // CONTROL, or Y on a gamepad, was pressed
    void create() override;
};

} // namespace substates
