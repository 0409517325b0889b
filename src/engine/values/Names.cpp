// Classes that scripts import and that have nothing in them.
#include "core/Class.hpp"

namespace {
class FlxArrayUtil {};
class FlxAngle {};
class FlxVelocity {};
} // namespace

CLASS(FlxArrayUtil, "flixel.util.FlxArrayUtil") {}
CLASS(FlxAngle, "flixel.math.FlxAngle") {}
CLASS(FlxVelocity, "flixel.math.FlxVelocity") {}
