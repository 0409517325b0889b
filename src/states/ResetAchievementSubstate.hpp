#pragma once

#include "backend/MusicBeatState.hpp"

namespace objects {
class Alphabet;
}

namespace states {

// Asks before it locks the achievement that is chosen in their menu again.
class ResetAchievementSubstate : public backend::MusicBeatSubstate {
public:
    ResetAchievementSubstate();
    ~ResetAchievementSubstate() override;

    void construct();
    void update(double elapsed) override;
    void updateOptions();

    bool onYes = false;
    Ref<objects::Alphabet> yesText, noText;

private:
    static void reset();
};

} // namespace states
