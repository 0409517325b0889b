/*
 * Draws a raccoon with a confetti cannon and supplies his pose for each direction. `hip` and
 * `chest` come from the crouch, and nearly all of the clothing hangs on those two heights, while
 * the feet stay at y = 0. `pico` and `picoShooting` share one path through `Courier`; the progress
 * of a shot travels with it down to `confettiCannon`, which can also be called alone. `picoHead`
 * is drawn around its own middle and placed by `neck`. Painting goes from back to front, and
 * `draw` changes the place of the back arm in that order to suit the pose.
 */
#include "figures/Pico.hpp"

namespace art {
namespace {

constexpr Color FUR = hex(0x9AA3BF), DARK = hex(0x3E3A5C), PALE = hex(0xF4F1FA), JACKET = hex(0xF2633D),
    HEM = hex(0xB93E35), TROUSERS = hex(0x3F4C86), BOOT = hex(0x8EDB4F), STRAP = hex(0x6A3040), BAG = hex(0xC98A4B),
    GLASS = hex(0x8FE3F2), TUBE = hex(0x35B6D6), CREAM = hex(0xFFF6E0);

struct Courier {
    Pen& pen;
    const Pose& pose;
    // It has no default, so each `Courier` must say how far the shot has gone.
    const double shot;
    // `chest` is derived from `hip`, so their order matters. A crouch of 30 gives -92 and -180.
    const double hip = -122 + pose.crouch, chest = hip - 88;

    void tail() const {
        // The pivot is the tail's root behind the hip. A fling of .8 turns it to -33.6 degrees,
        // one of -1.2 to 10.4.
        pen.in(move(-40, hip + 10) * turn(-16 - pose.fling * 22), [&] {
            pen.part(blob({{12, -14}, {-30, -8}, {-62, -30}, {-70, -84}, {-54, -138}, {-74, -172}, {-108, -168},
                {-128, -120}, {-130, -50}, {-104, 8}, {-54, 30}, {8, 18}}), FUR, [&] {
                pen.patch(blob({{-20, -200}, {-52, -146}, {-90, -134}, {-150, -150}, {-140, -220}}), DARK);
                pen.patch(blob({{-50, -108}, {-96, -98}, {-150, -112}, {-150, -78}, {-100, -64}, {-50, -76}}), DARK);
                pen.patch(blob({{-52, -38}, {-92, -22}, {-140, -36}, {-130, 0}, {-84, 16}, {-34, -8}}), DARK);
            });
        });
    }
    void satchel() const {
        pen.part(card({{-104, hip - 44}, {-36, hip - 54}, {-30, hip + 20}, {-100, hip + 26}}, 12), BAG, [&] {
            pen.part(card({{-114, hip - 60}, {-26, hip - 70}, {-28, hip - 20}, {-104, hip - 8}}, 10), hex(0xDDA15E),
                {}, FLAT);
            pen.part(oval(-66, hip - 12, 7, 7), GOLD, {}, FLAT);
        });
    }
    // `x` is the hip end and `foot` the place on the floor.
    void leg(double x, double foot, double tap) const {
        pen.part(limb({x, hip}, {foot, -34}, -4, 46, 40, 34), TROUSERS);
        // The boot turns about its heel at (foot - 22, 0), so a tap lifts the toe and leaves the
        // heel on the floor. The trouser leg does not turn with it.
        pen.in(move(foot - 22, 0) * turn(-tap) * move(22 - foot, 0), [&] {
            pen.part(blob({{foot - 22, -48, true}, {foot + 18, -48, true}, {foot + 22, -28}, {foot + 50, -20},
                {foot + 54, 0, true}, {foot - 24, 0, true}}), BOOT, [&] {
                pen.patch(slab(foot - 60, -10, 150, 20, 2), DARK);
                pen.stroke(line({{foot - 40, -38}, {foot + 40, -38}}), pen.inner * .8);
            });
        });
    }
    // The cannon comes before the sleeve and the hand, so the fingers lie over the tube. The cuff
    // is last because it hides the joint between sleeve and hand.
    void arm(const Arm& arm, double side, bool holds) const {
        const Point shoulder{side * 40, chest + 16}, along = forearm(shoulder, arm);
        if (holds) pen.in(move(arm.at + along * 18) * turn(arm.turn), [&] { confettiCannon(pen, shot); });
        pen.part(limb(shoulder, arm.at, arm.bow, 44, 42, 36), JACKET);
        pen.in(wrist(arm, along, side, holds), [&] { hand(pen, arm.hand, DARK); });
        cuff(pen, arm.at, along, 22, PALE);
    }
    void jacket() const {
        pen.part(blob({{-46, chest}, {0, chest - 10}, {46, chest}, {54, chest + 44}, {52, hip + 2}, {0, hip + 14},
            {-52, hip + 2}, {-56, chest + 44}}), JACKET, [&] {
            pen.patch(blob({{-80, hip - 10}, {0, hip - 2}, {80, hip - 10}, {80, hip + 30}, {-80, hip + 30}}), HEM);
            pen.stroke(line({{-70, hip - 10}, {0, hip - 2}, {70, hip - 10}}), pen.inner * .8);
            pen.stroke(line({{16, chest - 20}, {20, chest + 40}, {16, hip}}), pen.inner * .8);
            // The strap is stroked twice along the same line: 20 wide in ink, then 12 in its own
            // colour, which leaves an edge of 4 on each side. Its lower end lies over the satchel,
            // so bag and strap must move together with `hip`.
            pen.stroke(line({{40, chest - 20}, {0, chest + 34}, {-64, hip - 20}}), 20, INK);
            pen.stroke(line({{40, chest - 20}, {0, chest + 34}, {-64, hip - 20}}), 12, STRAP);
        });
    }
    void scarf() const {
        pen.part(blob({{-50, chest + 8}, {-46, chest - 18}, {0, chest - 24}, {48, chest - 18}, {52, chest + 8},
            {18, chest + 22}, {-20, chest + 20}}), PALE);
    }
    // The front arm is painted last, with the cannon or without. The back arm goes behind the
    // jacket when it holds the cannon, otherwise before the scarf's front or, when raised, before
    // the head. At rest the limit is -210 - 20 = -230: a hand at -272 counts as raised, one at
    // -214 does not.
    void draw() const {
        // The cannon's bell rises beside the head; a free hand passes before the ear only when it is raised.
        const bool high = pose.mic > 0 && pose.back.at.y < chest - 20;
        tail();
        satchel();
        // Only the front leg steps and taps; the back foot stays at -48.
        leg(20, 42 + pose.step, pose.tap);
        leg(-24, -48, 0);
        if (pose.mic < 0) arm(pose.back, -1, true);
        jacket();
        scarf();
        if (pose.mic > 0 && !high) arm(pose.back, -1, false);
        pen.in(neck(pose, {8, chest - 66}), [&] { picoHead(pen, pose); });
        if (high) arm(pose.back, -1, false);
        arm(pose.front, 1, pose.mic > 0);
    }
};

void ears(Pen& pen, const Pose& pose) {
    // `side` mirrors the spread, but the wind from `ears` is subtracted from both alike. At rest
    // the ears stand at -36 and 36 degrees; with `ears` at 46 they go to -59 and 13, both blown
    // the same way. Full `droop` lays them out to 86, full `perk` narrows them to 18.
    for (double side : {-1.0, 1.0})
        pen.in(move(side * 66 + 4, -40) * turn(side * (36 + pose.droop * 50 - pose.perk * 18) - pose.ears * .5), [&] {
            pen.part(blob({{-32, 14}, {-38, -26}, {-20, -62}, {4, -74}, {26, -60}, {38, -26}, {32, 14}}), FUR,
                [&] { pen.patch(blob({{-16, 14}, {-22, -22}, {-8, -46}, {4, -54}, {16, -44}, {22, -22}, {16, 14}}),
                DARK); });
        });
}
// Called after the face, as strap, goggles and microphone all lie over the fur. Each glass is
// smaller than its gold rim, which leaves the rim showing.
void gogglesAndHeadset(Pen& pen) {
    pen.rod(line({{-92, -34}, {-50, -62}, {0, -72}, {50, -62}, {88, -36}}), 13, STRAP);
    pen.part(oval(-16, -70, 25, 18, -8), GOLD);
    pen.part(oval(36, -70, 23, 18, 8), GOLD);
    pen.part(oval(-16, -70, 16, 10, -8), GLASS, {}, FLAT);
    pen.part(oval(36, -70, 14, 10, 8), GLASS, {}, FLAT);
    pen.rod(line({{-84, 16}, {-66, 54}, {-20, 66}, {0, 60}}), 5, DARK);
    pen.part(oval(2, 59, 10, 8), DARK, {}, {3, 0});
    pen.part(oval(-84, 10, 15, 18), JACKET);
}

} // namespace

void confettiCannon(Pen& pen, double shot) {
    constexpr struct {
        double x, y, turn;
        unsigned color;
    } scraps[] = {{172, -26, 20, 0xFF5F7E}, {184, 12, -30, 0xFFF6E0}, {206, -12, 10, 0x8EDB4F}, {214, 30,
        40, 0xFFC93C}, {228, -36, 60, 0x5CC9F0}};
    Pen thin = pen; // or the line would eat them
    // The widths are changed on the copy, so barrel and bell below still get those of `pen`.
    thin.outer = thin.inner = 3;
    // Five scraps hang before the bell even without a shot; with one there are three waves of the
    // same five.
    for (int i = 0; i < (shot > 0 ? 15 : 5); i++) {
        const auto& s = scraps[i % 5];
        // `i / 5` is a whole-number division and gives the wave, 0 to 2, so it must be done before
        // the multiplication. At a shot of 1 the last wave has `far` 1.54 and `wide` 3.6: the
        // scrap from (172, -26) ends near (265, -94). At 0 both are 1 and the table's places hold.
        const double far = 1 + shot * (.1 + i / 5 * .22), wide = 1 + shot * (1 + i / 5 * .8);
        thin.part(slab(-9, -6, 18, 12, 3).by(move(s.x * far, s.y * wide) * turn(s.turn + shot * 200 + i * 30)),
            hex(s.color), {}, FLAT);
    }
    pen.part(slab(-84, -20, 34, 40, 12), GOLD);
    pen.part(slab(-62, -25, 146, 50, 12), TUBE, [&] {
        for (double x : {-30.0, 14.0, 58.0})
            pen.patch(card({{x, -30}, {x + 20, -30}, {x + 4, 30}, {x - 16, 30}}, 1), CREAM);
    });
    pen.part(blob({{74, -27, true}, {104, -32}, {140, -54, true}, {150, 0}, {140, 54, true}, {104, 32}, {74, 27, true},
        {80, 0}}), GOLD);
    // The dark opening follows the bell, as it has to lie on its rim.
    pen.part(oval(140, 0, 15, 53), MOUTH, [&] { pen.patch(oval(146, 10, 12, 40), hex(0xB3325A)); }, FLAT);
}

void pico(Pen& pen, const Pose& pose) { picoShooting(pen, pose, 0); }
void picoShooting(Pen& pen, const Pose& pose, double shot) {
    bent(pen, pose, 225, [&] { Courier{pen, pose, shot}.draw(); });
}

// The ears go first, so the skull covers their roots. The dark mask overlaps the pale muzzle and
// must follow it; eyes, nose and mouth then sit on top. The eyes take the mask's colour as their
// last one, so that they blend into it.
void picoHead(Pen& pen, const Pose& pose) {
    ears(pen, pose);
    pen.part(blob({{-48, -60}, {0, -70}, {50, -58}, {84, -24}, {92, 6}, {116, 24, true}, {94, 34}, {104, 50, true},
        {70, 56}, {22, 68}, {-26, 66}, {-68, 56}, {-104, 56, true}, {-96, 38}, {-122, 28, true}, {-100, 8},
        {-90, -24}}), FUR, [&] {
        pen.patch(blob({{-130, 30}, {-80, 32}, {-40, 20}, {26, -8}, {70, 20}, {130, 20}, {110, 90}, {-110, 90}}), PALE);
        pen.patch(blob({{-100, -14}, {-60, -40}, {-14, -44}, {12, -16}, {26, -2}, {36, -18}, {56, -42}, {92, -30},
            {106, 6}, {84, 30}, {50, 32}, {28, 14}, {4, 24}, {-40, 38}, {-84, 26}}), DARK);
        pen.stroke(line({{-76, -38}, {-34, -56}, {0, -42}}), 12, PALE);
        pen.stroke(line({{40, -40}, {62, -54}, {84, -38}}), 11, PALE);
    });
    eye(pen, {-22, -2, 20, 22, hex(0x8EDB4F), .66, DARK}, pose, .22);
    eye(pen, {58, -4, 17, 21, hex(0x8EDB4F), .66, DARK}, pose, -.22);
    pen.part(blob({{18, 20}, {31, 15}, {45, 20}, {40, 31}, {31, 35}, {23, 31}}), INK, {}, FLAT);
    pen.patch(oval(36, 22, 4.5, 2.6), hex(0xFFFFFF, .85));
    pen.in(move(29, 48), [&] { mouth(pen, pose.mouth, .8); });
    gogglesAndHeadset(pen);
    if (pose.sweat) sweat(pen, {-96, -44});
}

Pose picoPose(Dir dir) {
    Pose s;
    s.bend = 2;
    // The second number turns the cannon, which points right at 0: -62 aims it up and to the
    // right, -84 nearly straight up.
    s.front = {{108, -146}, -62, Hand::Grip, -18};
    s.back = {{-78, -150}, 0, Hand::Fist, 22};
    switch (dir) {
    case Dir::Idle: break;
    case Dir::Front:
        s.bend = 28, s.step = 44, s.nod = 10, s.mic = -1, s.ears = 46, s.fling = .8, s.brow = .5, s.look = {.9, 0},
            s.mouth = Mouth::Ee, s.head = {6, 0};
        // The cannon changes to the back arm. At -126 degrees it aims up and to the left, away
        // from the hand that points.
        s.front = {{152, -214}, 0, Hand::Open, -8}, s.back = {{-92, -170}, -126, Hand::Grip, 20};
        break;
    case Dir::Back:
        s.bend = -28, s.step = 14, s.nod = 10, s.turned = true, s.ears = 46, s.fling = -.6, s.brow = .5,
            s.look = {.9, 0}, s.mouth = Mouth::Eh, s.head = {-10, 0};
        s.back = {{-150, -214}, 0, Hand::Open, 8}, s.front = {{84, -140}, -84, Hand::Grip, -20};
        break;
    case Dir::Up:
        s.squash = 1.1, s.nod = 16, s.perk = 1, s.fling = .8, s.brow = 1.2, s.look = {.3, -.9}, s.mouth = Mouth::Ah;
        s.front = {{128, -284}, -84, Hand::Grip, -14}, s.back = {{-140, -272}, 0, Hand::Fist, 12};
        break;
    case Dir::Down:
        s.squash = .8, s.crouch = 30, s.step = 24, s.nod = -6, s.droop = 1, s.fling = -1.2, s.look = {.3, 1},
            s.mouth = Mouth::Oh, s.head = {2, -4};
        // Hand targets are floor coordinates and do not sink with the crouch, so they are set low
        // here.
        s.front = {{126, -106}, -70, Hand::Grip, -20}, s.back = {{-96, -74}, 10, Hand::Open, -22};
        break;
    }
    return s;
}

} // namespace art
