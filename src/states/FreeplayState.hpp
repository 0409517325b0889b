#pragma once

#include "states/ComingState.hpp"

class FlxSound;

namespace states {

// The list of all songs.
class FreeplayState : public ComingState {
public:
    static void destroyFreeplayVocals();

    static inline Ref<FlxSound> vocals; // of the preview, outlives the screen
};

} // namespace states
