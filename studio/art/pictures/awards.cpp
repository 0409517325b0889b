// A badge for each achievement.
#include "figures/Bf.hpp"
#include "figures/Dad.hpp"
#include "figures/Gf.hpp"
#include "figures/Mom.hpp"
#include "figures/Monster.hpp"
#include "figures/Pico.hpp"
#include "figures/Senpai.hpp"
#include "figures/Spooky.hpp"
#include "figures/Tankman.hpp"
#include "kit/Canvas.hpp"
#include "kit/Letters.hpp"
#include "kit/Notes.hpp"

using namespace art;

namespace {

// The heads of those who were beaten without a miss, a little put out.
using Head = void (*)(Pen&, const Pose&);
// Turns a head function into a Figure with a fixed sulky pose. The pointer is captured by value,
// because the Figure is kept in the table long after this call has returned.
Figure beaten(Head head) {
    return [head](Pen& pen) {
        Pose pose;
        pose.brow = -.4;
        pose.lid = .25;
        head(pen, pose);
    };
}
// The face is captured by value for the same reason as in beaten(). Whatever isn't passed in keeps
// the default of Pose.
Figure bfFeels(Mouth mouth, Eyes eyes, double droop) {
    return [=](Pen& pen) {
        Pose pose;
        pose.mouth = mouth;
        pose.eyes = eyes;
        pose.droop = droop;
        bfHead(pen, pose);
    };
}

// Entries in the table are filled in by position, and `size` and `at` may be left off. To give
// `at`, an entry has to spell out `size` too, even where it is the default .36.
struct Award {
    const char* name;
    unsigned color;
    Figure sign;
    double size = .36;
    Point at{75, 80};
};

void hare(Pen& pen) { // one of the dolls
    // The ears come before the head, which then covers their roots. Multiplying x by `side`
    // mirrors the same corners.
    for (const double side : {-1.0, 1.0})
        pen.part(blob({{side * 14, -40}, {side * 20, -110}, {side * 44, -124}, {side * 54, -96}, {side * 46, -34}}),
                 hex(0xFF8FB4));
    pen.part(oval(0, 0, 76, 62), hex(0xFF8FB4), [&] { pen.patch(oval(0, 24, 44, 28), hex(0xFFD0DE)); });
    // Two strokes at 45 and -45 degrees, moved to x = 30 and x = -30, cross to make the eyes.
    for (const double side : {-1.0, 1.0})
        for (const double degrees : {45.0, -45.0})
            pen.stroke(line({{-13, 0}, {13, 0}}).by(move(side * 30, -10) * turn(degrees)), 8);
    pen.patch(oval(0, 12, 10, 7), INK);
}
void toaster(Pen& pen) {
    // The slices reach down to y = -12, while the body starts at -40. Drawn first, they vanish 28
    // units deep into it.
    for (const double x : {-34.0, 34.0})
        pen.part(slab(x - 28, -92, 56, 80, 16), hex(0xE8A152),
                 [&, x] { pen.patch(slab(x - 19, -82, 38, 70, 10), hex(0xFFE2A0)); });
    pen.part(slab(-84, -40, 168, 110, 30), hex(0xCFC3E6));
    // The lever begins at x = 76, 8 units inside the edge of the body at 84, so that it looks
    // attached.
    pen.part(slab(76, -10, 26, 18, 7), hex(0xFF5F7E));
    for (const double side : {-1.0, 1.0}) pen.patch(oval(side * 26, 6, 9, 12), INK);
    pen.stroke(line({{-16, 30}, {0, 40}, {16, 30}}), 7);
}
void beetle(Pen& pen) {
    // Legs first, then head, then shell: the shell's top at y = -44 overlaps the head, which
    // reaches down to -14, and the legs start beneath the shell.
    for (const double side : {-1.0, 1.0})
        for (const double y : {-20.0, 14.0, 46.0})
            pen.rod(line({{side * 40, y}, {side * 78, y - 10}, {side * 92, y + 14}}), 13, hex(0x4D2C7D));
    pen.part(oval(0, -46, 40, 32), hex(0x4D2C7D));
    pen.part(oval(0, 22, 62, 66), hex(0xFF4B68), [&] {
        pen.patch(slab(-4, -50, 8, 150, 0), INK);
        for (const auto& [x, y] : {std::pair{-30.0, 4.0}, {30.0, 4.0}, {-26.0, 44.0}, {26.0, 44.0}})
            pen.patch(oval(x, y, 12, 12), INK);
    });
    for (const double side : {-1.0, 1.0}) pen.patch(oval(side * 16, -52, 9, 10), WHITE);
}
void twoNotes(Pen& pen) {
    for (const int lane : {0, 3}) {
        // Lane 0 goes to the left, the other one to the right: the number serves as a yes or no
        // here, not as a position.
        const double x = lane ? 66 : -66;
        // note() paints straight on the cairo context instead of through the pen, so the pen can't
        // hold it back. This function has to look at `contour` itself and draws nothing while it
        // is set.
        if (pen.contour) continue;
        // Without save and restore the shifts would add up, and the second note would land at -66
        // + 66 = 0, in the middle.
        cairo_save(pen.cr);
        cairo_translate(pen.cr, x, 0);
        note(pen.cr, DIRECTIONS[lane], LANES[lane]);
        cairo_restore(pen.cr);
    }
}
void evening(Pen& pen) {
    pen.part(blob({{26, -86}, {-40, -70}, {-78, 0}, {-40, 70}, {26, 86}, {-16, 44}, {-16, -44}}), hex(0xFFE2A0));
    for (const auto& [x, y, size] : {std::tuple{44.0, -28.0, 1.0}, {62.0, 36.0, .7}}) {
        std::vector<Corner> star;
        // Ten corners, 36 degrees apart and starting at the top, alternate between the tips at 30
        // and the notches at 13. For the small star these shrink to 21 and 9.1.
        for (int i = 0; i < 10; i++) {
            const Point p = turn(i * 36 - 90)({(i % 2 ? 13 : 30) * size, 0});
            star.push_back({x + p.x, y + p.y, 2});
        }
        pen.part(cut(star), GOLD);
    }
}

// The name becomes the name of the picture file, so two entries mustn't share one. Then come the
// colour of the disc, the sign, and where needed its size and place. The heads differ in shape,
// and those numbers are what balances them on the disc.
const Award awards[] = {{"duskaro_play", 0x4B2E8C, evening, .5, {73, 75}},
                        {"week1_nomiss", 0x5A55C9, beaten(dadHead)},
                        {"week2_nomiss", 0x8E5FC4, beaten(spookyHead), .3},
                        {"week3_nomiss", 0xF2A03C, beaten(picoHead), .4},
                        {"week4_nomiss", 0xFFB0C8, beaten(momHead), .32, {75, 92}},
                        {"week5_nomiss", 0x7BC8E0, beaten(monsterHead), .24},
                        {"week6_nomiss", 0xFF9EB8, beaten(senpaiHead), .36, {66, 82}},
                        {"week7_nomiss", 0xE8A152, beaten(tankmanHead), .32, {68, 92}},
                        {"ur_bad", 0x8087B0, bfFeels(Mouth::Oops, Eyes::Dizzy, 1.5), .3},
                        {"ur_good", 0x3CCFB8, bfFeels(Mouth::Grin, Eyes::Happy, 0), .32, {75, 92}},
                        {"roadkill_enthusiast", 0x8E1F5F, hare, .5, {75, 90}},
                        {"oversinging", 0x7D4FB5, bfFeels(Mouth::Ah, Eyes::Squeezed, 0), .32, {75, 92}},
                        {"hype", 0x4F8FF0,
                         [](Pen& pen) {
                             // The head of gf needs nothing but an open mouth, so the Pose is
                             // built on the spot; beaten() would add the lowered brow and lids.
                             Pose pose;
                             pose.mouth = Mouth::Ah;
                             gfHead(pen, pose);
                         },
                         .38},
                        {"two_keys", 0x3A2457, twoNotes, .36, {75, 75}},
                        {"toastie", 0x35B6D6, toaster, .46, {72, 78}},
                        {"debugger", 0x8EDB4F, beetle, .48, {75, 74}}};

} // namespace

void draw(const std::filesystem::path& assets) {
    for (const Award& award : awards) {
        const Canvas canvas(150, 150);
        // The disc is centred on the 150 by 150 canvas. Its gold edge has a radius of 65, which
        // leaves 10 units free to the border, and the dark circle shows as a ring 3 wide around
        // the coloured one.
        stand(canvas, {75, 75}, [&](Pen& pen) {
            pen.part(oval(0, 0, 65, 65), GOLD,
                     [&] { pen.patch(oval(0, 0, 53, 53), INK), pen.patch(oval(0, 0, 50, 50), hex(award.color)); });
        });
        // The sign stands in a call of its own, after the disc, so that it lies on top and its
        // place and size leave the disc untouched.
        stand(canvas, award.at, award.sign, {.size = award.size, .weight = 1.6});
        canvas.write(assets / "shared/images/achievements" / (std::string(award.name) + ".png"));
    }
}
