#pragma once

#include "substates/YesNoSubState.hpp"

namespace states {

// Asks before it locks the achievement that is chosen in their menu again.
class ResetAchievementSubstate : public substates::YesNoSubState {
public:
    void construct();

private:
    void answer() override;
};

} // namespace states
