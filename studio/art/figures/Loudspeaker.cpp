/*
 * Draws a box with two cones and a smiling face, and works out the picture's size and place for
 * characters who sit or stand on it. A push moves only the cones; box, feet and face stay still.
 * onLoudspeaker() turns a scale into a Sheet.
 */
#include "figures/Loudspeaker.hpp"
#include <cmath>

namespace art {
namespace {

constexpr Color BOX = hex(0x6C3FA0), BOX_TOP = hex(0x8A5BC4), BOX_FRONT = hex(0x4D2C7D), HOLE = hex(0x33175A),
    CONE = hex(0xFF7A5C), CAP = hex(0xFFE9C8);

void cone(Pen& pen, double x, double push) {
    // Push 1 grows the membrane from 70 to 77 and the cap from 30 to 37 while both rise, the cap
    // more, which makes it bulge. The membrane still fits into the hole of 81.
    const double jump = push * 7, radius = 94;
    pen.part(oval(x, -150, radius, radius), GOLD);
    pen.part(oval(x, -150, radius - 13, radius - 13), HOLE, {}, FLAT);
    const Path membrane = oval(x, -150 - jump * .3, radius - 24 + jump, radius - 24 + jump);
    pen.part(membrane, CONE, [&] { pen.stroke(oval(x, -150 - jump * .3, radius - 44 + jump, radius - 44 + jump),
        pen.inner * .8, hex(0xC94A4F)); }, {14, 5});
    pen.part(oval(x, -150 - jump * .8, 30 + jump, 30 + jump), CAP);
}

} // namespace

void loudspeaker(Pen& pen, double push) {
    for (const double x : {-190.0, 130.0}) pen.part(slab(x, -22, 60, 22, 6), GOLD);
    pen.part(slab(-245, LOUDSPEAKER_TOP, 490, 290, 34), BOX, [&] { pen.patch(slab(-260, -310, 520, 30, 2), BOX_TOP); });
    // What follows lies within the box and would not change its contour.
    if (pen.contour) return;
    pen.part(slab(-222, -268, 444, 234, 24), BOX_FRONT, {}, FLAT);
    cone(pen, -116, push);
    cone(pen, 116, push);
    // a tweeter for a nose, a port for a smile
    pen.part(oval(0, -194, 17, 17), GOLD, [&] { pen.patch(oval(0, -194, 8, 8), HOLE); });
    pen.part(blob({{-34, -92, true}, {0, -80}, {34, -92, true}, {22, -62}, {0, -55}, {-22, -62}}), HOLE, {}, FLAT);
    for (const double x : {-203.0, 203.0})
        for (const double y : {-252.0, -50.0}) pen.part(oval(x, y, 6.5, 6.5), GOLD, {}, FLAT);
}

// Its feet stand in the same place at every size.
Sheet onLoudspeaker(const std::string& name, double size, const std::string& icon, unsigned color, double pixel) {
    // A pixel of 0 means no coarse dots, so one dot is one pixel; the room is measured in dots.
    const double dot = pixel ? pixel : 1;
    // Twice a rounded-up half keeps the width even, so the middle falls between two dots.
    const Room room{.width = 2 * int(std::ceil(262 * size / dot)),
                    .height = int(std::lround(600 * size / dot)),
                    .size = size,
                    .shadow = 263 * size / dot,
                    .pixel = pixel};
    // Back from dots to pixels for the shift, which puts the middle at x 300 and the bottom at y
    // 694. Size .74 without dots gives 388 by 444 and a shift of 106 and 250.
    const int width = int(room.width * dot), height = int(room.height * dot);
    return {.name = name,
            .image = name,
            .room = room,
            .camera = {-230, -55}, // gf also sings as the opponent, whom the camera sees from aside
            .shift = {300 - width / 2, 694 - height},
            .icon = icon,
            .color = color};
}

} // namespace art
