#pragma once

#include "backend/Chart.hpp"

namespace states {

class PlayState {
public:
    static inline backend::ChartSong SONG;
    static inline bool isStoryMode = false;
    static inline int storyWeek = 0;
    static inline int storyDifficulty = 1;
};

} // namespace states
