/*
 * Draws a round fish with a lamp on a rod and supplies its pose for each direction. Most parts are
 * laid out around the middle of the body, and `draw` moves that middle to its height above the
 * floor; the feet alone use floor coordinates. `monster` mirrors the whole figure when `turned` is
 * set, inside `bent`. `monsterHead` reuses the same `head` and `lamp` around (0, 0), without the
 * mirror or the crouch. Parts are painted from back to front, so the order of calls is the depth.
 */
#include "figures/Monster.hpp"
#include <algorithm>
#include <cmath>
#include <numbers>

namespace art {
namespace {

constexpr Color SKIN = hex(0x34459E), BELLY = hex(0x8F9BE8), SPOT = hex(0x4FE3D6), FIN = hex(0x7A3FB5),
    LAMP = hex(0xFFE27A), THROAT = hex(0x5A1244), BROW = hex(0x1D2660);

// Everything but the feet is drawn around the middle of its round body.
struct LanternFish {
    Pen& pen;
    const Pose& pose;
    // Worked out once for each fish, as lips, tongue and lower teeth must agree on it.
    const double open = openness(pose.mouth);

    void tail() const {
        // The tail swings about its root at (-120, 40); a fling of .8 turns it by -16 degrees.
        pen.in(move(-120, 40) * turn(-pose.fling * 20), [&] {
            pen.part(blob({{30, -30}, {-30, -24}, {-64, -70}, {-104, -92, true}, {-92, -40}, {-108, 0, true},
                {-84, 26}, {-84, 64, true}, {-40, 34}, {20, 40}}), FIN, [&] {
                for (double y : {-60.0, -8.0, 40.0}) pen.stroke(line({{-30, y * .3}, {-100, y}}), pen.inner * .8);
            });
        });
    }
    void backFin() const {
        pen.part(blob({{-110, -90}, {-120, -150, true}, {-78, -146}, {-66, -196, true}, {-24, -166}, {4, -206, true},
            {24, -150}, {20, -110}, {-60, -70}}), FIN);
    }
    // The hip follows the body while the sole stays on the floor. At rest the leg starts at -196 +
    // 110 = -86, with a crouch of 30 at -56, so it gets shorter instead of sinking.
    void foot(double x, double slide, double height) const {
        pen.part(limb({x, height + 110}, {x + slide, -20}, 0, 58, 50, 40), SKIN);
        pen.in(move(x + slide, 0), [&] {
            pen.part(blob({{-34, 0, true}, {-36, -20}, {-6, -34}, {34, -26}, {62, -10}, {60, 0, true}}), FIN, [&] {
                for (const double toe : {20.0, 38.0}) pen.stroke(line({{toe, -20}, {toe + 6, 4}}), pen.inner * .8);
            });
        });
    }
    void body() const {
        // Kept in one list because each spot also gets a small highlight, set 2 to the right and 3
        // up.
        const std::vector<Point> spots{{-108, -36}, {-118, 4}, {-84, -70}, {-92, 36}, {-56, -96}};
        pen.part(blob({{0, -146}, {86, -124}, {142, -50}, {150, 30}, {112, 104}, {20, 138}, {-86, 112}, {-142, 34},
            {-138, -56}, {-84, -124}}), SKIN, [&] {
            pen.patch(blob({{-170, 60}, {-60, 92}, {60, 96}, {170, 50}, {150, 190}, {-150, 190}}), BELLY);
            pen.spots(spots, 9, 9, SPOT);
            for (const Point q : spots) pen.patch(oval(q.x + 2, q.y - 3, 3.5, 3.5), hex(0xE8FFFA));
        });
    }
    // A row of white keys along the curve of a lip.
    void keys(double y, double length, double curve, double above) const {
        // Nine keys, 22 wide and 23.5 apart, span x from -72 to 138. The added .5 samples the
        // lip's curve at a key's middle. The extra 40 of length hides the far end: the upper row
        // passes 40 as `above` to push it up behind the lip, the lower row passes 0 and lets it
        // run down.
        for (int i = 0; i < 9; i++) {
            const double top = y + std::sin((i + .5) / 9 * std::numbers::pi) * curve - above;
            pen.part(slab(-72 + i * 23.5, top, 22, length + 40, 6), WHITE, {}, {4, 0});
        }
    }
    void grin() const {
        // The upper lip stays put and only the lower one drops: by 14 when `open` is 0, by 37 when
        // it is .5. The corners take half of it, so the mouth opens most in the middle.
        const double drop = 14 + 46 * open;
        const Path lips = blob({{-70, -6, true}, {-10, 18}, {60, 16}, {132, -18, true}, {126, 34 + drop * .5},
            {70, 62 + drop}, {-10, 58 + drop}, {-60, 28 + drop * .5}});
        pen.part(lips, THROAT, [&] {
                pen.patch(oval(40, 70 + drop, 60, 22 + 10 * open), TONGUE);
                keys(0, 34, 22, 40);
                // A black key is centred on the left edge of white key `i`, so the curve is
                // sampled without the .5. Leaving out 3 and 7 gives a keyboard's groups of two and
                // three.
                for (const int i : {1, 2, 4, 5, 6, 8}) // the black ones
                    pen.patch(slab(-78 + i * 23.5, std::sin(i / 9.0 * std::numbers::pi) * 22 - 40, 12, 56, 3), INK);
                // With the mouth shut the upper row fills it, so the lower one is left out.
                if (open > 0) keys(30 + drop, 60, 26, 0);
            }, FLAT);
    }
    void eyes() const {
        eye(pen, {0, -62, 32, 36, hex(0xFFE27A), .6, SKIN}, pose, .1);
        eye(pen, {88, -64, 26, 34, hex(0xFFE27A), .6, SKIN}, pose, -.1);
        brow(pen, {-4, -108}, 24, pose.brow * 8, -.9, BROW);
        brow(pen, {92, -108}, 18, pose.brow * 8, .9, BROW);
    }
    // The fin points at `arm.at` and grows with the distance, but within limits. At (180, -12) the
    // distance is about 97 and the size 1.07; at (262, 16) it would be 1.68 and is held at 1.5, so
    // the tip need not reach the target. The negative height on the left side keeps the same edge
    // of the fin on top after the turn.
    void flipper(const Arm& arm, double side) const {
        const Point shoulder{side * 118, 62};
        const double size = std::clamp(length(arm.at - shoulder) / 90, .9, 1.5);
        pen.in(move(shoulder) * turn(degrees(arm.at - shoulder)) * scale(size, size * side), [&] {
            pen.part(blob({{-16, -20}, {30, -28}, {66, -34, true}, {70, -14}, {88, -6, true}, {76, 10}, {80, 30, true},
                {40, 28}, {-14, 22}}), FIN, [&] {
                pen.stroke(line({{30, -6}, {84, -6}}), pen.inner * .8);
                pen.stroke(line({{28, 8}, {70, 16}}), pen.inner * .8);
            });
        });
    }
    // It hangs before the mouth like a studio microphone, rises with `perk`, sinks with `droop`, leans with `ears`.
    void lamp() const {
        // Up, with a fling of .6, puts the lamp at (112, -254); Down, with a fling of -1, at (204,
        // -48).
        const Point end{178 - pose.perk * 66 + pose.droop * 26 + pose.ears,
            -150 - pose.perk * 110 + pose.droop * 112 + pose.fling * 10};
        // The rod's last bend lies 90 above its end, so the lamp hangs from it. `ears` pushes the
        // end further than the bend, which makes the lamp run ahead.
        const Point top = end + Point{-28 - pose.ears * .4, -90},
            rise{64 - pose.perk * 20, -246 - pose.perk * 70 + pose.droop * 60};
        pen.rod(curve({{24, -138}, {rise.x, rise.y}, {top.x, top.y}, {end.x, end.y}}, false), 13, SKIN);
        // Painted after the rod, so that bulb and cap cover its end.
        pen.in(move(end), [&] {
            pen.part(oval(2, 38, 34, 38), LAMP, [&] { pen.patch(oval(10, 28, 15, 17), hex(0xFFFBE8)); });
            pen.part(slab(-16, -10, 36, 18, 7), FIN);
        });
    }
    void head() const {
        backFin();
        body();
        grin();
        eyes();
        if (pose.sweat) sweat(pen, {-92, -110});
    }
    // The body's frame is entered twice because the feet, which need the floor's frame, lie
    // between tail and body in depth.
    void draw() const {
        const double height = -196 + pose.crouch;
        pen.in(move(0, height), [&] { tail(); });
        foot(-58, 0, height);
        foot(46, pose.step, height);
        pen.in(move(0, height), [&] {
            head();
            flipper(pose.back, -1);
            flipper(pose.front, 1);
            lamp();
        });
    }
};

} // namespace

void monster(Pen& pen, const Pose& pose) {
    // The mirror sits inside `bent`, so `bend` is not flipped by it and needs its own sign in the
    // pose.
    bent(pen, pose, 300, [&] { pen.in(scale(pose.turned ? -1 : 1, 1), [&] { LanternFish{pen, pose}.draw(); }); });
}

void monsterHead(Pen& pen, const Pose& pose) {
    const LanternFish fish{pen, pose};
    fish.head();
    fish.lamp();
}

Pose monsterPose(Dir dir) {
    Pose s;
    // These targets count from the middle of the body, not from the floor, so they sink along with
    // a crouch.
    s.front = {{180, -12}}, s.back = {{-200, -22}};
    switch (dir) {
    case Dir::Idle: break;
    case Dir::Front:
    case Dir::Back: // it has no neck and turns round altogether
        s.turned = dir == Dir::Back;
        // Only `bend` changes sign for Back. Step, lamp, fling and look stay positive, as the
        // mirror turns them round.
        s.bend = s.turned ? -26 : 26, s.step = 40, s.ears = 56, s.fling = .8, s.look = {.9, 0}, s.brow = .6,
            s.mouth = Mouth::Ee;
        s.front = {{262, 16}}, s.back = {{-190, 60}};
        break;
    case Dir::Up:
        s.squash = 1.12, s.perk = 1, s.fling = .6, s.look = {.3, -.9}, s.brow = 1.2, s.mouth = Mouth::Ah;
        s.front = {{196, -60}}, s.back = {{-196, -60}};
        break;
    case Dir::Down:
        s.squash = .76, s.crouch = 30, s.droop = 1, s.fling = -1, s.look = {.3, 1}, s.brow = .2, s.mouth = Mouth::Oh;
        s.front = {{170, 130}}, s.back = {{-170, 130}};
        break;
    }
    return s;
}

} // namespace art
