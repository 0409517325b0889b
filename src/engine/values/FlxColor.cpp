/*
 * Turns names, hex text and the channels of several colour models into packed ints, and ints back
 * into text. The conversions end in fromRGB, which clamps and packs: fromHSB and fromHSL go
 * through fromHue and, like fromCMYK, through fromRGBFloat.
 */
#include "engine/values/FlxColor.hpp"

#include "core/Class.hpp"
#include "core/TextTools.hpp"

#include <charconv>
#include <cmath>
#include <fmt/format.h>

Maybe<int> FlxColor::fromString(const std::string& given) {
    const std::string text = toUpper(trim(given));
    // The text is in capitals by now, so this also matches "0x".
    const size_t mark = text.starts_with("#") ? 1 : text.starts_with("0X") ? 2 : 0;
    if (!mark) {
        const Member* named = classOf<FlxColor>().fixed(text);
        // A name that belongs to a function is no colour.
        if (!named || named->call) return {};
        return named->value(nullptr).to<int>();
    }
    const size_t digits = text.size() - mark;
    const char* end = text.data() + text.size();
    uint32_t color = 0;
    // A bad digit stops the parser early: "#12G456" ends at G and is refused.
    if ((digits != 6 && digits != 8) || std::from_chars(end - digits, end, color, 16).ptr != end) return {};
    return int(digits == 6 ? color | 0xFF000000 : color);
}

int FlxColor::fromRGB(int red, int green, int blue, Or<int, 255> alpha) {
    uint32_t color = 0;
    // Alpha goes in first and ends up in the top byte. Without the clamp, a red of 300 would spill
    // into it.
    for (const int channel : {int(alpha), red, green, blue}) color = color << 8 | uint32_t(std::clamp(channel, 0, 255));
    return int(color);
}

int FlxColor::interpolate(int from, int to, Or<double, 0.5> ratio) {
    const auto channel = [&](int shift) {
        // The mask also drops the sign bits that shifting a negative, opaque colour drags in.
        const int start = from >> shift & 255;
        return toInt(start + ((to >> shift & 255) - start) * ratio);
    };
    return fromRGB(channel(16), channel(8), channel(0), channel(24));
}

std::string FlxColor::toHexString(int color, Or<bool, true> alpha, Or<bool, true> prefix) {
    // As a plain int, an opaque colour would print with a minus sign.
    const std::string digits = fmt::format("{:08X}", uint32_t(color));
    return (prefix ? "0x" : "") + (alpha ? digits : digits.substr(2));
}

int FlxColor::fromRGBFloat(double red, double green, double blue, Or<double, 1.0> alpha) {
    const auto channel = [](double part) { return toInt(std::round(part * 255)); };
    return fromRGB(channel(red), channel(green), channel(blue), channel(alpha));
}

int FlxColor::fromCMYK(double cyan, double magenta, double yellow, double black, Or<double, 1.0> alpha) {
    const double light = 1 - black;
    return fromRGBFloat((1 - cyan) * light, (1 - magenta) * light, (1 - yellow) * light, alpha);
}

// A pure colour of that hue, as strong as `chroma`, on top of an even grey.
static int fromHue(double hue, double chroma, double gray, double alpha) {
    const auto channel = [&](double offset) {
        // Adding 6 and taking the remainder again brings negative hues into 0 to 6. Hue 120 gives
        // 4 for red, 2 for green and 0 for blue.
        const double sixth = std::fmod(std::fmod(hue / 60 + offset, 6) + 6, 6);
        // A channel rises for one sixth, stays full for two, falls for one and is off for two.
        // Thus 4, 2 and 0 become 0, 1 and 0: pure green.
        return gray + chroma * std::clamp(std::min(sixth, 4 - sixth), 0.0, 1.0);
    };
    return FlxColor::fromRGBFloat(channel(2), channel(0), channel(4), alpha);
}

int FlxColor::fromHSB(double hue, double saturation, double brightness, Or<double, 1.0> alpha) {
    const double chroma = brightness * saturation;
    return fromHue(hue, chroma, brightness - chroma, alpha);
}

int FlxColor::fromHSL(double hue, double saturation, double lightness, Or<double, 1.0> alpha) {
    // Lightness is the middle between the weakest and strongest channel: 0.75 at full saturation
    // gives chroma 0.5 on grey 0.5, so channels from 0.5 to 1.
    const double chroma = (1 - std::abs(2 * lightness - 1)) * saturation;
    return fromHue(hue, chroma, lightness - chroma / 2, alpha);
}

CLASS(FlxColor, "flixel.util.FlxColor") {
    STATICS(TRANSPARENT, BLACK, WHITE, GRAY, GREEN, LIME, YELLOW, ORANGE, RED, PURPLE, BLUE, BROWN, PINK, MAGENTA,
            CYAN);
    STATICS(fromString, fromInt, fromRGB, fromRGBFloat, fromCMYK, fromHSB, fromHSL, interpolate, toHexString);
}
