#pragma once

#include "backend/MusicBeatState.hpp"

namespace states {

// Stands in for a screen that isn't there yet: says so and leads back to the main menu.
class ComingState : public backend::MusicBeatState {
public:
    void create() override;
    void update(double elapsed) override;

private:
    bool left = false;
};

} // namespace states
