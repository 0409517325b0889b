/*
 * Splits a packed RGB colour into hue, saturation, brightness and hex digits, working from
 * channels between 0 and 1 and ignoring alpha.
 */
#pragma once

#include <algorithm>
#include <cmath>
#include <fmt/format.h>
#include <numbers>

// What a colour consists of, as the wheel and the gradient show it.
namespace options {

struct Channels {
    explicit Channels(int color)
        : red((color >> 16 & 255) / 255.0)
        , green((color >> 8 & 255) / 255.0)
        , blue((color & 255) / 255.0) {}
    double red, green, blue;
};

inline double brightnessOf(int color) {
    const Channels parts(color);
    return std::max({parts.red, parts.green, parts.blue});
}

inline double saturationOf(int color) {
    const Channels parts(color);
    const double most = brightnessOf(color);
    // Black counts as unsaturated; the test keeps it from dividing by zero.
    return most == 0 ? 0 : (most - std::min({parts.red, parts.green, parts.blue})) / most;
}

// In degrees, from 0 to 360.
inline double hueOf(int color) {
    const auto [red, green, blue] = Channels(color);
    // Pure blue gives atan2(-√3, -1), which is -120 degrees and becomes 240. Greys give 0.
    const double angle = std::atan2(std::numbers::sqrt3 * (green - blue), 2 * red - green - blue);
    return angle * 180 / std::numbers::pi + (angle < 0 ? 360 : 0);
}

inline std::string hexOf(int color) { return fmt::format("{:06X}", color & 0xFFFFFF); }

} // namespace options
