#pragma once

#include "engine/values/FlxColor.hpp"

namespace vexillua {

// What scripts in the Haxe syntax know as FlxColor. They may change the named colours.
class CustomFlxColor : public FlxColor {
public:
    static inline int TRANSPARENT = FlxColor::TRANSPARENT, BLACK = FlxColor::BLACK, WHITE = FlxColor::WHITE,
                      GRAY = FlxColor::GRAY, GREEN = FlxColor::GREEN, LIME = FlxColor::LIME, YELLOW = FlxColor::YELLOW,
                      ORANGE = FlxColor::ORANGE, RED = FlxColor::RED, PURPLE = FlxColor::PURPLE, BLUE = FlxColor::BLUE,
                      BROWN = FlxColor::BROWN, PINK = FlxColor::PINK, MAGENTA = FlxColor::MAGENTA,
                      CYAN = FlxColor::CYAN;

    // A hue of -60 degrees or less is no colour: 0.
    static int fromHSB(double hue, double saturation, double brightness, Or<double, 1.0> alpha = {});
    static int fromHSL(double hue, double saturation, double lightness, Or<double, 1.0> alpha = {});
    static int fromString(const std::string& text) { return FlxColor::fromString(text).value_or(0); }
};

} // namespace vexillua
