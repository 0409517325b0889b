/*
 * Turns hue-based colours into packed ones and registers the class that scripts use as FlxColor.
 * Both conversions reduce their input to a chroma and a gray share, and fromHue spreads these over
 * the channels.
 */
#include "vexillua/CustomFlxColor.hpp"

#include "core/Class.hpp"

#include <cmath>

namespace vexillua {

namespace {
// A hue of 90 with chroma 1 and gray 0 gives sixth 1.5 and between 0.5, so case 1 returns (0.5, 1,
// 0).
int fromHue(double hue, double chroma, double gray, double alpha) {
    const double sixth = std::fmod(hue, 360) / 60, full = chroma + gray;
    const double between = chroma * (1 - std::abs(std::fmod(sixth, 2) - 1)) + gray;
    switch (toInt(sixth)) {
    case 0:
        return FlxColor::fromRGBFloat(full, between, gray, alpha);
    case 1:
        return FlxColor::fromRGBFloat(between, full, gray, alpha);
    case 2:
        return FlxColor::fromRGBFloat(gray, full, between, alpha);
    case 3:
        return FlxColor::fromRGBFloat(gray, between, full, alpha);
    case 4:
        return FlxColor::fromRGBFloat(between, gray, full, alpha);
    case 5:
        return FlxColor::fromRGBFloat(full, gray, between, alpha);
    default:
        return 0;
    }
}
} // namespace

// Gray is chosen so that the strongest channel equals the brightness.
int CustomFlxColor::fromHSB(double hue, double saturation, double brightness, Or<double, 1.0> alpha) {
    const double chroma = brightness * saturation;
    return fromHue(hue, chroma, brightness - chroma, alpha);
}

// Lightness is midway between the weakest and strongest channel: 0.75 at full saturation gives
// chroma 0.5, gray 0.5 and a strongest channel of 1.
int CustomFlxColor::fromHSL(double hue, double saturation, double lightness, Or<double, 1.0> alpha) {
    const double chroma = (1 - std::abs(2 * lightness - 1)) * saturation;
    return fromHue(hue, chroma, lightness - chroma / 2, alpha);
}

} // namespace vexillua

CLASS(vexillua::CustomFlxColor, "vexillua.CustomFlxColor") {
    STATICS(TRANSPARENT, BLACK, WHITE, GRAY, GREEN, LIME, YELLOW, ORANGE, RED, PURPLE, BLUE, BROWN, PINK, MAGENTA,
            CYAN);
    STATICS(fromInt, fromRGB, fromRGBFloat, fromCMYK, fromHSB, fromHSL, fromString, interpolate, toHexString);
}
