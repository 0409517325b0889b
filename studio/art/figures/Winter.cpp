/*
 * Draws knitted winter wear in any wool colour with cream trimmings, each piece round its own
 * origin so that a figure can move it into place.
 */
#include "figures/Winter.hpp"

namespace art {

// Internal to this file even without an unnamed namespace, since constexpr implies const.
constexpr Color CREAM = hex(0xFFF6E6);

void bobbleHat(Pen& pen, Color wool) {
    pen.part(blob({{-52, 6}, {-44, -30}, {-8, -66}, {-40, -96}, {-8, -92}, {34, -48}, {52, 6}}), wool, [&] {
        pen.stroke(line({{-60, -22}, {0, -30}, {60, -22}}), 9, CREAM);
    });
    pen.part(oval(-42, -92, 17, 17), CREAM);
    // Last, to cover the lower edge of the wool.
    pen.part(slab(-60, -4, 120, 26, 13), CREAM);
}

void scarf(Pen& pen, Color wool) {
    // The hanging end comes first; the loop round the neck then covers its top.
    pen.part(blob({{20, 0}, {50, 8}, {58, 72}, {50, 98}, {24, 94}, {26, 52}}), wool, [&] {
        for (const double y : {40.0, 76.0}) pen.stroke(line({{0, y + 4}, {70, y - 4}}), 10, CREAM);
    });
    pen.part(blob({{-56, -10}, {0, -18}, {56, -10}, {60, 8}, {0, 20}, {-60, 8}}), wool, [&] {
        for (const double x : {-34.0, 0.0, 34.0}) pen.stroke(line({{x - 4, -28}, {x + 4, 28}}), 9, CREAM);
    });
}

void earmuffs(Pen& pen, Color wool) {
    // The ends of the band lie at 92, under the muffs that are drawn over them. The muffs reach
    // from 68 to 120 and so straddle the edge of the head at 95.
    pen.rod(curve({{-92, 0}, {-70, -66}, {0, -92}, {70, -66}, {92, 0}}, false, .39), 13, CREAM);
    for (const double side : {-1.0, 1.0})
        pen.part(blob({{side * 92, -34}, {side * 112, -26}, {side * 120, 2}, {side * 110, 32}, {side * 90, 38},
            {side * 72, 28}, {side * 68, 0}, {side * 74, -26}}), wool);
}

} // namespace art
