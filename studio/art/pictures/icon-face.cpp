// The icon of every singer that has none of its own: a little loudspeaker with a face.
#include "kit/Character.hpp"
#include "kit/Parts.hpp"

using namespace art;

namespace {

// Draws a boxy face with two round eyes and has writeIcon make a normal and a losing icon of it.
// Both come from face, where losing switches the eye colour, squeezes the eyes, bends the mouth
// into a zigzag and adds sweat.
void face(Pen& pen, bool losing) {
    pen.part(slab(-92, -86, 184, 172, 40), hex(0x6C3FA0),
             [&] { pen.patch(slab(-100, -90, 200, 24, 2), hex(0x8A5BC4)); });
    pen.part(slab(-74, -64, 148, 134, 26), hex(0x4D2C7D), {}, FLAT);
    Pose pose;
    pose.look = {.5, .1};
    if (losing) pose.eyes = Eyes::Squeezed;
    // The eyes centre on 4, not 0, shifted the way pose.look points.
    for (const double x : {-34.0, 42.0}) {
        pen.part(oval(x, -12, 33, 33), losing ? hex(0xFF7A5C) : GOLD);
        eye(pen, {x, -12, 21, 23, INK, .74, hex(0xFF7A5C)}, pose);
    }
    pen.in(move(6, 42), [&] {
        if (losing) pen.stroke(line({{-26, 8}, {-13, -3}, {0, 8}, {13, -3}, {26, 8}}), pen.inner * 1.3, GOLD);
        else mouth(pen, Mouth::Grin, .9);
    });
    if (losing) sweat(pen, {-78, -60});
}

} // namespace

void draw(const std::filesystem::path& assets) {
    writeIcon(
        assets, "icon-face", [](Pen& pen) { face(pen, false); }, [](Pen& pen) { face(pen, true); });
}
