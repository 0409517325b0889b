#pragma once

#include "options/BaseOptionsMenu.hpp"

namespace objects {
class Character;
}

namespace options {

// How much the game asks of the computer. Somebody dances to show what smooth edges look like.
class GraphicsSettingsSubState : public BaseOptionsMenu {
public:
    GraphicsSettingsSubState();
    ~GraphicsSettingsSubState() override;

    void construct();
    void destroy() override;
    void changeSelection(int change = 0) override;
    void onChangeAntiAliasing();
    void onChangeFramerate();

    int antialiasingOption = 0; // its row
    Ref<objects::Character> boyfriend;
};

} // namespace options
