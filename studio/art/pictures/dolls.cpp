// The dancers of week 4 are stuffed rabbits. When a level-crossing barrier comes too low they lose cushions and
// feathers.
#include "kit/Atlas.hpp"
#include "kit/Pen.hpp"
#include "kit/Scenery.hpp"
#include <cmath>
#include <numbers>

using namespace art;

namespace {

// Makes a stuffed rabbit from a few limb functions and writes it dancing, hanging and in pieces,
// along with a burst of feathers, a barrier and its lamp. Each limb is drawn about its own joint,
// and dancer moves those joints into place. The dance and the hanging poses go through dancer,
// while the loose pieces call the limb functions directly. haze is laid over each finished rabbit
// frame.
constexpr Color PLUSH = hex(0xFF8FB4), PALE = hex(0xFFD0DE), VEST = hex(0x5B3FA8), BUTTON = hex(0x3A2457);

// Every dash fills .2 to .7 of its share of the way, so gaps are as long as dashes. With 4 from
// -84 to -48 a share is 9, and the first dash runs from -82.2 to -77.7.
void stitches(Pen& pen, Point from, Point to, int count) {
    for (int i = 0; i < count; i++) {
        const Point a = from + (to - from) * ((i + .2) / count), b = from + (to - from) * ((i + .7) / count);
        pen.stroke(line({{a.x, a.y}, {b.x, b.y}}), 3, hex(0xB8487A));
    }
}

void leg(Pen& pen) {
    pen.part(limb({0, 0}, {4, 78}, 4, 44, 42, 44), PLUSH);
    pen.part(oval(12, 88, 33, 18), PALE);
}
// The shoulder is at the origin, and hand is measured from there.
void arm(Pen& pen, Point hand) {
    pen.part(limb({0, 0}, hand, 16, 34, 32, 34), PLUSH);
    pen.part(oval(hand.x, hand.y, 21, 20), PALE);
}
void head(Pen& pen, double ears) {
    // Ears come first so that the head covers their roots. The 12 degrees mirror each other while
    // ears adds the same to both: 8 gives 20 on one side and -4 on the other.
    for (const double side : {-1.0, 1.0})
        pen.in(move(side * 30, -66) * turn(side * 12 + ears), [&] {
            pen.part(blob({{-17, 14}, {-24, -40}, {-12, -92}, {12, -92}, {24, -40}, {17, 14}}), PLUSH, [&] {
                pen.patch(blob({{-8, 8}, {-12, -40}, {0, -76}, {12, -40}, {8, 8}}), PALE);
            });
        });
    pen.part(oval(0, -28, 72, 58), PLUSH, [&] { pen.patch(oval(0, -4, 42, 28), PALE); });
    for (const double side : {-1.0, 1.0}) {
        pen.patch(oval(side * 30, -36, 13, 13), BUTTON);
        for (const double hole : {-4.0, 4.0}) pen.patch(oval(side * 30 + hole, -36, 2, 2), PALE);
        pen.patch(oval(side * 46, -12, 12, 8), hex(0xFF6F91));
    }
    pen.part(oval(0, -18, 9, 7), hex(0xE0348A));
    pen.stroke(line({{-16, -2}, {0, 6}, {16, -2}}), 4);
    stitches(pen, {0, -84}, {0, -48}, 4);
}

// 330 high. `sway` runs from -1, on the left, to 1.
void dancer(Pen& pen, double sway, double bounce) {
    pen.bend = spine(sway * 15, 1 + bounce * .05, 210);
    // Splits sway so that one leg rises at a time: .5 lifts the first by 9 and leaves the other
    // down, -.5 does the reverse.
    const double lift = std::max(0.0, sway) * 18, other = std::max(0.0, -sway) * 18;
    pen.in(move(-27, -104 - lift) * turn(lift * .7), [&] { leg(pen); });
    pen.in(move(25, -104 - other) * turn(-other * .7), [&] { leg(pen); });
    // The hands move against each other: at sway 1 this one is at -50, raised, and the other at
    // 98. At 0 both are at 24. The body follows the arms to cover the shoulders.
    pen.in(move(-42, -186), [&] { arm(pen, {-50, 24 - sway * 74}); });
    pen.in(move(42, -186), [&] { arm(pen, {50, 24 + sway * 74}); });
    pen.part(blob({{-38, -204}, {38, -204}, {52, -140}, {46, -92}, {-46, -92}, {-52, -140}}), PLUSH);
    pen.part(blob({{-42, -200}, {42, -200}, {52, -150}, {50, -128}, {0, -134}, {-50, -128}, {-52, -150}}), VEST);
    for (const double y : {-184.0, -160.0}) pen.patch(oval(0, y, 5, 5), GOLD);
    // The ears lean against the tilt of the head, as if they lagged behind.
    pen.in(move(0, -206) * turn(sway * 9), [&] { head(pen, -sway * 16); });
}

// The air of the evening lies over them, so that they stay behind the singers and the notes.
void haze(cairo_t* cr) {
    // ATOP colours what is already painted and leaves the empty background transparent, so the
    // figure must be there first. The operator is not put back, so haze has to be the last step on
    // its context.
    cairo_set_operator(cr, CAIRO_OPERATOR_ATOP);
    fill(cr, slab(-200, -200, 1000, 1000, 0), hex(0x8A2470, .5));
}

void drawDancer(const std::filesystem::path& images) {
    Atlas atlas;
    for (int frame = 0; frame < 30; frame++) {
        const double from = frame < 15 ? 1 : -1; // to the left first, then to the right
        // The move takes 5 frames, slow at both ends, and the pose is held after that; frame 2 has
        // t = .4 and ease = .352.
        const double t = std::min(1.0, frame % 15 / 5.0), ease = t * t * (3 - 2 * t);
        // A swing past the end that peaks near frame 5 and is gone by frame 11, leaving the last
        // four still.
        const double over = std::sin(std::min(1.0, frame % 15 / 11.0) * std::numbers::pi) * .22;
        // Frame 0 gives 1 and frame 29 gives 1 again, so the loop closes; frame 5 reaches about
        // -1.22. Multiplying over by ease keeps it out of the start of the move.
        const double sway = -from * (2 * ease - 1 + over * ease),
                     bounce = std::cos(frame % 15 / 15.0 * 2 * std::numbers::pi);
        // The closures hold the loop's variables by reference, so they rely on being called before
        // the turn of the loop ends.
        atlas.add(
            "bg dancer sketch PINK", 320, 440,
            [&](cairo_t* cr) {
                stand(cr, {160, 414}, [&](Pen& pen) { dancer(pen, sway, bounce); }, {.size = .9});
                haze(cr);
            },
            20);
    }
    atlas.write(images / "limo/limoDancer");
}

// What comes off, turning in the air.
void drawCushions(const std::filesystem::path& images) {
    Atlas atlas;
    const auto hanging = [&](const char* name, double degrees, double y) {
        for (int frame = 0; frame < 12; frame++)
            atlas.add(
                name, 300, 400,
                [&](cairo_t* cr) {
                    const double swing = std::sin(frame * 2 * std::numbers::pi / 12) * 5;
                    // Moving down by 172 before the turn puts the waist, not the feet, on the
                    // turning point.
                    stand(cr, {150, y},
                          [&](Pen& pen) { pen.in(turn(degrees + swing) * move(0, 172), [&] { dancer(pen, .2, -1); }); },
                          {.size = .9});
                    haze(cr);
                },
                40);
    };
    hanging("Henchmen on rail", 96, 170);
    hanging("henchmen death", -84, 210);
    // Each piece is shifted so that it spins about its middle and not about its joint; the arm, 60
    // long, moves by -30.
    const std::pair<const char*, Figure> parts[] = {
        {"leg", [](Pen& pen) { pen.in(move(0, -44), [&] { leg(pen); }); }},
        {"arm", [](Pen& pen) { pen.in(move(-30, 0), [&] {
                                   arm(pen, {60, 0});
                               }); }},
        {"head", [](Pen& pen) { pen.in(scale(.62, .62) * move(0, 60), [&] { head(pen, 8); }); }}};
    for (const auto& [name, part] : parts)
        for (const double way : {1.0, -1.0})
            for (int frame = 0; frame < 12; frame++)
                atlas.add(
                    std::string("hench ") + name + " spin " + (way > 0 ? "" : "2 ") + "PINK", 150, 150,
                    [&](cairo_t* cr) {
                        // Twelve steps of 30 degrees make a full circle, so the frame after the
                        // last would be the first again.
                        stand(cr, {75, 75}, [&](Pen& pen) { pen.in(turn(way * frame * 30), [&] { part(pen); }); },
                              {.size = .85});
                        haze(cr);
                    },
                    20);
    atlas.write(images / "gore/noooooo");
}

void drawFeathers(const std::filesystem::path& images) {
    Atlas atlas;
    for (int frame = 0; frame < 10; frame++)
        atlas.add("blood", 400, 300, [&](cairo_t* cr) {
            // Seeded anew in each frame so that a feather keeps its direction, reach and spin
            // throughout. This needs the same number of rolls in the same order each time; an
            // extra one would shuffle the feathers after it.
            Dice dice(9);
            // Fast at first, then slowing: .19 of the way in frame 0, all of it in frame 9. Size
            // stays 1 up to frame 5 and then drops from .8 to .2.
            const double flight = 1 - std::pow(1 - (frame + 1) / 10.0, 2), size = frame < 6 ? 1 : (10 - frame) / 5.0;
            for (int i = 0; i < 26; i++) {
                const double angle = dice.between(0, 360), reach = dice.between(50, 150) * flight;
                const Point at = Point{200, 140} + turn(angle)({reach, 0}) + Point{0, flight * flight * 40};
                const Matrix place = move(at) * turn(angle + frame * dice.between(-16, 16)) * scale(size, size);
                const Path feather =
                    blob({{-26, 0, true}, {-6, -9}, {22, -3}, {26, 0, true}, {20, 5}, {-6, 8}}).by(place);
                // The fill covers the inner half of this line, so about 3.5 remains outside as an
                // outline.
                stroke(cr, feather, 7, INK);
                fill(cr, feather, i % 3 ? WHITE : PALE);
                stroke(cr, line({{-20, 0}, {22, 0}}).by(place), 2, hex(0xD9C2DE));
            }
        });
    atlas.write(images / "gore/stupidBlood");
}

void drawBarrier(const std::filesystem::path& images) {
    const Canvas pole(600, 120), lamp(300, 250);
    stand(pole, {300, 60}, [](Pen& pen) {
        pen.part(slab(-286, -20, 572, 40, 18), WHITE, [&] {
            // Slanted stripes 90 apart, the first from -300 and so beyond the pole's end at -286,
            // to carry the pattern across its full length.
            for (int i = 0; i < 7; i++)
                pen.patch(
                    card({{-300 + i * 90.0, 20}, {-270 + i * 90.0, -20}, {-226 + i * 90.0, -20}, {-256 + i * 90.0, 20}},
                         0),
                    hex(0xFF4B68));
        });
    });
    // The glow goes first so that the lamp stands in front of it.
    glow(lamp, {150, 125}, 118, 1, hex(0xFF4B68, .5));
    stand(lamp, {150, 125}, [](Pen& pen) {
        pen.part(slab(-60, 26, 120, 34, 10), hex(0x4D2C7D));
        pen.part(blob({{-48, 30, true}, {-46, -26}, {0, -60}, {46, -26}, {48, 30, true}}), hex(0xFF4B68),
                 [&] { pen.patch(oval(-14, -20, 14, 20), hex(0xFFB0A6)); });
    });
    pole.write(images / "gore/metalPole.png");
    lamp.write(images / "gore/coldHeartKiller.png");
}

} // namespace

void draw(const std::filesystem::path& assets) {
    const std::filesystem::path images = assets / "shared/images";
    drawDancer(images);
    drawCushions(images);
    drawFeathers(images);
    drawBarrier(images);
}
