#pragma once

#include "backend/MusicBeatState.hpp"

namespace substates {

// Asks before it takes a score away.
class ResetScoreSubState : public backend::MusicBeatSubstate {
public:
    // With a week, that of the whole week.
    void construct(const std::string& song = "", int difficulty = 0, const std::string& character = "",
                   Or<int, -1> week = {});
    void create() override;
};

} // namespace substates
