#pragma once

#include "engine/FlxKeyboard.hpp"

namespace states {

class TitleState {
public:
    static inline List<int> muteKeys = {FlxKey::ZERO};
    static inline List<int> volumeDownKeys = {FlxKey::NUMPADMINUS, FlxKey::MINUS};
    static inline List<int> volumeUpKeys = {FlxKey::NUMPADPLUS, FlxKey::PLUS};
};

} // namespace states
