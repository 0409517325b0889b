#pragma once
#include "kit/Shape.hpp"
#include <array>

// Notes and what catches them. Their lane's colours are set while the game runs, so they are painted in channels: red
// stands for the main colour, green for the highlight, blue for the outline, and mixtures for the tones between.
namespace art {

struct Lane {
    Color main, highlight, outline;

    Color shade() const { return mix(main, outline, .38); }
    Color rim() const { return mix(main, highlight, .75); }
};
constexpr Lane CHANNELS{{1, 0, 0}, {0, 1, 0}, {0, 0, 1}};
// For what is painted outright.
constexpr std::array<Lane, 4> LANES = {{{hex(0xA45CFF), hex(0xEBD3FF), hex(0x35105E)},
                                        {hex(0x2EB6FF), hex(0xCDF3FF), hex(0x0B2F6B)},
                                        {hex(0x5CDB4A), hex(0xE2FFC4), hex(0x0C4A2E)},
                                        {hex(0xFF4B68), hex(0xFFD6D2), hex(0x66102F)}}};
constexpr std::array<double, 4> DIRECTIONS = {-90, 180, 0, 90}; // degrees that turn an arrow from up to each lane's

// A fat arrow head around (0, 0), 142 wide without its outline.
Path arrow(double degrees, double size = 1);
// The thin one inside it.
Path chevron(double degrees);
constexpr double NOTE_OUTLINE = 7.5;

void note(cairo_t* cr, double degrees, const Lane& lane);

} // namespace art
