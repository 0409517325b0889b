/*
 * Draws a panel with a loudspeaker and ten bars at the window's upper edge for a limited time.
 * Showing it stores the values and restarts a countdown that each frame shortens, and drawing
 * derives the panel's position from what is left. The rectangles are collected in one list and
 * submitted together.
 */
#include "engine/window/VolumeLevel.hpp"

#include "engine/FlxG.hpp"
#include "platform/Gpu.hpp"

#include <cmath>

namespace {
constexpr int ink = 0x2B1238, unlit = 0x5A3A70, lit = 0xFFC93C, silent = 0xA98BE0, cream = 0xFFE9C8;
constexpr double width = 264, height = 58, radius = 14;
constexpr double longest = 1000, leaving = 120; // ms
} // namespace

void VolumeLevel::show(double newVolume, bool newMuted) {
    volume = newVolume;
    muted = newMuted;
    left = longest;
}

void VolumeLevel::__enterFrame(double milliseconds) { left -= milliseconds; }

void VolumeLevel::draw(const platform::Affine& place) {
    auto* const gpu = platform::Gpu::current();
    if (left <= 0 || !gpu) return;
    // Zero until the last 120 ms, then growing: with 60 ms left, half of the 58 pixels are above
    // the edge.
    const double hidden = height * (1 - std::min(left / leaving, 1.0));
    corner = place * platform::Affine{FlxG::fit.scale, 0, 0, FlxG::fit.scale, FlxG::fit.x, FlxG::fit.y} *
             platform::Affine{1, 0, 0, 1, (FlxG::width - width) / 2, -hidden};

    fill(0, 0, width, height - radius, ink);
    // Rounds the lower corners row by row along a circle: row 0 has no inset, row 13 has 14 -
    // sqrt(196 - 169), about 8.8 on each side.
    for (int row = 0; row < radius; ++row) {
        const double inset = radius - std::sqrt(radius * radius - row * row);
        fill(inset, height - radius + row, width - 2 * inset, 1, ink);
    }
    constexpr double middle = 28;
    fill(20, middle - 6, 9, 12, muted ? silent : cream); // a loudspeaker
    // Columns growing from 12 to 34 pixels around the same middle form the cone.
    for (int column = 0; column < 12; ++column)
        fill(29 + column, middle - 6 - column, 1, 12 + 2 * column, muted ? silent : cream);
    for (int bar = 0; bar < 10; ++bar) {
        const double tall = 10 + 2.6 * bar;
        // The half step keeps rounding errors from mattering: a volume of 0.3 gives about 3, which
        // passes 2.5 but not 3.5, so three bars are lit.
        const bool reached = volume * 10 > bar + 0.5;
        fill(56 + bar * 19, 46 - tall, 13, tall, !reached ? unlit : muted ? silent : lit);
    }
    gpu->setTarget(nullptr); // takes the last camera's clip away
    gpu->submit(quads);
}

// Takes only scale and offset from `corner`, which draw must have set before.
void VolumeLevel::fill(double x, double y, double w, double h, int color) {
    quads.fill(
        {float(corner.tx + corner.a * x), float(corner.ty + corner.d * y), float(corner.a * w), float(corner.d * h)},
        platform::Tint::of(color));
}
