#pragma once

#include "options/BaseOptionsMenu.hpp"

namespace options {

// How songs are played and judged.
class GameplaySettingsSubState : public BaseOptionsMenu {
public:
    void construct();
    void onChangeAutoPause();
    void onChangeHitsoundVolume();
};

} // namespace options
