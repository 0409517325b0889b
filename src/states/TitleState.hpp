#pragma once

#include "backend/MusicBeatState.hpp"
#include "engine/FlxKeyboard.hpp"

namespace states {

// The first screen. Loads what the player has saved.
class TitleState : public backend::MusicBeatState {
public:
    void create() override;

    static inline List<int> muteKeys = {FlxKey::ZERO};
    static inline List<int> volumeDownKeys = {FlxKey::NUMPADMINUS, FlxKey::MINUS};
    static inline List<int> volumeUpKeys = {FlxKey::NUMPADPLUS, FlxKey::PLUS};
};

} // namespace states
