/*
 * Names fixed colours and declares the functions that make, mix and print them, all static because
 * a colour is a plain int. Alpha arguments that are left out mean opaque.
 */
#pragma once

#include "core/Convert.hpp"

// Colours are 0xAARRGGBB in an int.
class FlxColor {
public:
    // An alpha of 0x80 or more makes the int negative, so compare colours for equality, not by
    // order.
    static constexpr int TRANSPARENT = 0, BLACK = int(0xFF000000), WHITE = int(0xFFFFFFFF), GRAY = int(0xFF808080),
                         GREEN = int(0xFF008000), LIME = int(0xFF00FF00), YELLOW = int(0xFFFFFF00),
                         ORANGE = int(0xFFFFA500), RED = int(0xFFFF0000), PURPLE = int(0xFF800080),
                         BLUE = int(0xFF0000FF), BROWN = int(0xFF8B4513), PINK = int(0xFFFFC0CB),
                         MAGENTA = int(0xFFFF00FF), CYAN = int(0xFF00FFFF);

    // A name from above, or "#" or "0x" with six digits (opaque) or eight.
    static Maybe<int> fromString(const std::string& text);
    static int fromInt(int value) { return value; }
    // Blends alpha too. A ratio outside 0 to 1 goes past the ends until a channel is clamped.
    static int interpolate(int from, int to, Or<double, 0.5> ratio = {});
    static std::string toHexString(int color, Or<bool, true> alpha = {}, Or<bool, true> prefix = {}); // 0xFF00FF00
    static int fromRGB(int red, int green, int blue, Or<int, 255> alpha = {});
    // Parts run from 0 to 1 and are rounded: 0.5 becomes 128.
    static int fromRGBFloat(double red, double green, double blue, Or<double, 1.0> alpha = {});
    static int fromCMYK(double cyan, double magenta, double yellow, double black, Or<double, 1.0> alpha = {});
    // The hue is in degrees and wraps, so -90 is 270.
    static int fromHSB(double hue, double saturation, double brightness, Or<double, 1.0> alpha = {});
    static int fromHSL(double hue, double saturation, double lightness, Or<double, 1.0> alpha = {});
};
