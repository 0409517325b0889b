#pragma once

#include "backend/MusicBeatState.hpp"

namespace states {

// Stands in for a screen that isn't there yet: says so and leads back to the main menu.
class ComingState : public backend::MusicBeatState {
public:
    // The screen of that class, or this one as long as there is none.
    static Ref<FlxState> unless(const char* screen);

    void create() override;
    void update(double elapsed) override;

private:
    bool left = false;
};

} // namespace states
