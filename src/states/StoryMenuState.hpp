#pragma once

#include "backend/MusicBeatState.hpp"

namespace states {

// The list of weeks.
class StoryMenuState : public backend::MusicBeatState {
public:
    static inline Map<bool> weekCompleted; // by file name
};

} // namespace states
