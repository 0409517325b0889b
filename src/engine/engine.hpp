#pragma once

// Precompiled for the game, which uses most of this nearly everywhere.
#include "platform/platform.hpp"

#include "engine/FlxG.hpp"
#include "engine/FlxSprite.hpp"
#include "engine/FlxTimer.hpp"
#include "engine/FlxTween.hpp"
