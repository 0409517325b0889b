#pragma once

// Precompiled for the game, which uses most of this nearly everywhere.
#include "platform/platform.hpp"

#include "engine/FlxG.hpp"
#include "engine/objects/FlxSprite.hpp"
#include "engine/time/FlxTimer.hpp"
#include "engine/time/FlxTween.hpp"
