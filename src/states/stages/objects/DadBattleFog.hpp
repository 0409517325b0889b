#pragma once

#include "engine/objects/FlxSpriteGroup.hpp"

namespace states::stages::objects {

// Smoke that drifts over the stage from both sides.
class DadBattleFog : public FlxTypedSpriteGroup {
public:
    void construct();
};

} // namespace states::stages::objects
