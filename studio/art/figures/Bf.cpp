/*
 * Draws a fox-like figure in hoodie, shorts and shoes, and builds the poses it is drawn in. bf and
 * bfInWinter run the drawing inside bent, and Fennec::draw paints the parts from back to front.
 * The ground is at y 0 and up is negative; hip and chest come from the pose, and the body is
 * placed by them. bfHead draws in coordinates of its own, so its caller must place it first. The
 * pose functions return plain values: the special poses start from bfPose and change what differs.
 */
#include "figures/Bf.hpp"
#include "figures/Winter.hpp"
#include <cmath>

namespace art {
namespace {

constexpr Color FUR = hex(0xF9B96A), CREAM = hex(0xFFEDCF), EAR = hex(0xF27F6E), TIP = hex(0x6A3040),
    BROW = hex(0x8A4A2C), HOODIE = hex(0x17A99B), HEM = hex(0x0F7F82), SHORTS = hex(0x4D2F73), SHOE = GOLD,
    SOLE = hex(0xFFF6E0);

// Refers to a pen and a pose owned by the caller, which must outlive it. hip and chest are worked
// out when it is made: standing gives -94 and -170, a crouch of 24 gives -70 and -146, and a sit
// of 1 gives -32 and -108. hip must stay declared before chest, which is computed from it.
struct Fennec {
    Pen& pen;
    const Pose& pose;
    const bool winter = false;
    const double hip = -94 + pose.crouch + 62 * pose.sit, chest = hip - 76;

    void tail() const {
        const Path brush = blob({{10, -14}, {-30, -10}, {-66, -40}, {-84, -88}, {-84, -142, true}, {-122, -104},
            {-134, -44}, {-108, 8}, {-60, 28}, {4, 16}});
        const Path tip = blob({{-40, -150}, {-70, -84, true}, {-88, -72}, {-100, -84, true}, {-114, -62},
            {-134, -70, true}, {-160, -100}, {-120, -170}});
        // The tail turns about its root near the hip: a fling of 1 turns it by -24, a negative
        // fling the other way.
        pen.in(move(-30, hip - 4) * turn(-pose.fling * 24), [&] {
            pen.part(brush, FUR, [&] { pen.patch(tip, TIP); });
        });
    }
    void shoe() const {
        const Path shape = blob({{-26, -36}, {8, -40}, {26, -29}, {50, -24}, {60, -6}, {52, 0, true}, {-26, 0, true},
            {-32, -18}});
        pen.part(shape, SHOE, [&] {
            pen.patch(blob({{36, -40}, {30, -22}, {36, -4}, {90, -4}, {80, -40}}), SOLE);
            pen.patch(slab(-50, -10, 130, 20, 2), SOLE);
            pen.stroke(line({{-50, -11}, {80, -11}}), pen.inner * .8);
            pen.stroke(line({{13, -37}, {21, -22}}), pen.inner * .8);
            pen.stroke(line({{1, -37}, {9, -21}}), pen.inner * .8);
        });
    }
    void leg(double x, double foot, double tap) const {
        pen.part(limb({x, hip + 6}, {foot, -26}, -4, 42, 36, 30), FUR);
        // The turn is about x = foot - 26, the back edge of the shoe: with foot 44 the point 18
        // stays while the toe moves. Without a tap the two moves add up to foot.
        pen.in(move(foot - 26, 0) * turn(-tap) * move(26, 0), [&] { shoe(); }); // the heel stays
    }
    // Of one who sits, seen from below.
    void stretchedLeg(double side) const {
        pen.part(limb({side * 26, hip + 16}, {side * 44, -30}, 0, 44, 40, 36), FUR);
        pen.in(move(side * 46, -30) * turn(side * 14), [&] {
            pen.part(blob({{-30, -24}, {0, -44}, {30, -24}, {25, 8}, {24, 28}, {0, 40}, {-24, 28}, {-25, 8}}), SHOE);
            const Path sole = blob({{-21, -20}, {0, -34}, {21, -20}, {15, 6}, {15, 23}, {0, 30}, {-15, 23}, {-15, 6}});
            pen.part(sole, SOLE, [&] {
                for (const double y : {-22, -12, -2, 18}) pen.stroke(line({{-30, y}, {30, y}}), pen.inner * .8);
            }, FLAT);
        });
    }
    void shorts() const {
        pen.part(blob({{-50, hip - 14}, {0, hip - 22}, {50, hip - 14}, {57, hip + 36}, {44, hip + 46}, {12, hip + 44},
            {3, hip + 28, true}, {-8, hip + 44}, {-46, hip + 46}, {-59, hip + 34}}), SHORTS);
    }
    void arm(const Arm& arm, double side, bool holds) const {
        const Point shoulder{side * 38, chest + 14}, along = forearm(shoulder, arm);
        pen.part(limb(shoulder, arm.at, arm.bow, 42, 44, 38), HOODIE);
        // The microphone is drawn before the hand, so the fingers close over it; the cuff comes
        // last and covers the join of sleeve and hand. A holding arm uses Hand::Grip, whatever
        // hand the pose asks for.
        if (holds)
            pen.in(move(arm.at + along * 16) * turn(arm.turn), [&] { microphone(pen, SHORTS, hex(0xE4DDF2), 1.12); });
        pen.in(wrist(arm, along, side, holds), [&] { hand(pen, holds ? Hand::Grip : arm.hand, FUR, 1.04); });
        cuff(pen, arm.at, along, 23, HEM);
    }
    // Painted before the hoodie, which covers its lower part and leaves a rim round the neck.
    void hood() const {
        pen.part(blob({{-64, chest + 6}, {-70, chest - 26}, {-30, chest - 44}, {40, chest - 40}, {64, chest - 16},
            {50, chest + 18}, {0, chest + 30}}), HEM);
    }
    void hoodie() const {
        const Path shape = blob({{-46, chest}, {0, chest - 10}, {46, chest}, {56, chest + 44}, {58, hip - 4},
            {52, hip + 10}, {0, hip + 16}, {-52, hip + 10}, {-60, hip - 4}, {-56, chest + 44}});
        pen.part(shape, HOODIE, [&] {
            pen.patch(blob({{-80, hip - 6}, {0, hip + 1}, {80, hip - 6}, {80, hip + 30}, {-80, hip + 30}}), HEM);
            pen.stroke(line({{-70, hip - 6}, {0, hip + 1}, {70, hip - 6}}), pen.inner * .8);
            pen.part(blob({{-16, hip - 44}, {34, hip - 44}, {48, hip - 12, true}, {10, hip - 7},
                {-30, hip - 12, true}}), HEM, {}, FLAT);
        });
        pen.rod(line({{-2, chest + 4}, {-5, chest + 20}, {-2, chest + 34}}), 7, GOLD);
        pen.rod(line({{24, chest + 4}, {27, chest + 18}, {25, chest + 28}}), 7, GOLD);
    }
    void head() const {
        // The scarf hangs on the chest and is painted before the head. The hat is drawn inside
        // neck, so it follows the head's movement.
        if (winter) pen.in(move(4, chest + 8) * scale(1.12, 1), [&] { scarf(pen, GOLD); });
        pen.in(neck(pose, {6, chest - 60}), [&] {
            bfHead(pen, pose);
            if (winter) pen.in(move(2, -78) * turn(4) * scale(.74, .74), [&] { bobbleHat(pen, GOLD); });
        });
    }
    // The sign of pose.mic picks the arm with the microphone: the back one below 0, the front one
    // above 0, neither at 0. The order of the calls is the order of the layers, so moving one
    // changes what covers what.
    void draw() const {
        // The arm with the microphone is nearest; the other passes before the head only when it is raised.
        const Arm& free = pose.mic < 0 ? pose.front : pose.back;
        const double side = pose.mic < 0 ? 1 : -1;
        // With the chest at -170 the limit is -190: the hand at -252 in the Up pose counts as
        // raised, the one at -186 in the Back pose does not.
        const bool high = pose.mic >= 0 && free.at.y < chest - 20;
        tail();
        const bool sits = pose.sit > .5;
        // Standing legs go under the shorts; stretched ones are drawn after the hoodie, nearer to
        // the viewer.
        if (!sits) {
            leg(22, 44 + pose.step, pose.tap);
            leg(-24, -44, 0);
        }
        shorts();
        hood();
        if (pose.mic < 0) arm(free, side, false);
        hoodie();
        if (pose.mic >= 0 && !high) arm(free, side, false);
        if (pose.mic == 0) arm(pose.front, 1, false);
        // The side of this loop hides the outer one only here; the arms below use the outer one
        // again.
        if (sits)
            for (const double side : {-1, 1}) stretchedLeg(side);
        head();
        if (high) arm(free, side, false);
        if (pose.mic) arm(pose.mic < 0 ? pose.back : pose.front, -side, true);
    }
};

void ear(Pen& pen, const Pose& pose, Point root, double side) {
    const double droop = pose.droop * side * 66;
    // perk and droop work on both ears in mirror image, while pose.ears leans them the same way.
    // For the ear with side 1, a perk of 1 leaves 27 * .28 = 7.56, nearly upright, and a droop of
    // .78 adds 51.48 to 27.
    pen.in(move(root) * turn(side * 27 * (1 - pose.perk * .72) - pose.ears + droop), [&] {
        pen.part(blob({{-34, 14}, {-47, -40}, {-36, -104}, {-4, -154}, {12, -154}, {36, -100}, {43, -38}, {32, 14}}),
            FUR, [&] {
            pen.patch(blob({{-18, 10}, {-27, -40}, {-19, -92}, {4, -130}, {21, -90}, {26, -38}, {18, 10}}), EAR);
            pen.patch(blob({{-24, 10}, {-27, -34}, {-14, -60, true}, {-8, -32}, {1, -52, true}, {8, -26},
                {18, -42, true}, {26, 0}}), CREAM);
        });
    });
}

} // namespace

void bf(Pen& pen, const Pose& pose) {
    bent(pen, pose, 215, [&] { Fennec{pen, pose}.draw(); });
}
void bfInWinter(Pen& pen, const Pose& pose) {
    bent(pen, pose, 215, [&] { Fennec{pen, pose, true}.draw(); });
}

void bfHead(Pen& pen, const Pose& pose) {
    // The ears come first, so that the skull covers their roots.
    ear(pen, pose, {54, -42}, 1);
    ear(pen, pose, {-50, -44}, -1);
    const Path skull = blob({{-52, -60}, {-20, -71}, {-14, -92, true}, {2, -82}, {18, -100, true}, {24, -70},
        {52, -58}, {82, -26}, {90, 8}, {110, 28, true}, {88, 44}, {56, 62}, {20, 70}, {-24, 68}, {-66, 56},
        {-86, 64, true}, {-94, 45}, {-122, 38, true}, {-102, 14}, {-92, -22}});
    pen.part(skull, FUR, [&] {
        pen.patch(blob({{-140, 34}, {-84, 24}, {-56, 12}, {-20, 8}, {10, -10}, {24, -34}, {40, -10}, {74, 8},
            {130, 20}, {100, 90}, {-90, 90}}), CREAM);
        pen.patch(oval(-56, 36, 17, 11), BLUSH);
        pen.patch(oval(86, 34, 13, 10), BLUSH);
    });
    eye(pen, {-14, -4, 21, 28, INK, .74, FUR}, pose);
    eye(pen, {56, -6, 18, 27, INK, .74, FUR}, pose);
    // The last terms mirror each other: at a pose.brow of .6 both are 0, and beyond it their signs
    // change, as 1 gives .4 and -.4.
    brow(pen, {-20, -40}, 14, 2 + pose.brow * 6, -.6 + pose.brow, BROW);
    brow(pen, {60, -42}, 11, 2 + pose.brow * 6, .6 - pose.brow, BROW);
    pen.part(blob({{18, 15}, {31, 11}, {44, 15}, {39, 25}, {31, 29}, {23, 25}}), INK, {}, FLAT);
    pen.patch(oval(36, 17, 4.5, 2.6), hex(0xFFFFFF, .85));
    pen.in(move(29, 44), [&] { mouth(pen, pose.mouth, .9); });
    if (pose.sweat) sweat(pen, {-84, -45});
}

Pose bfPose(Dir dir) {
    // These values are the base, and Idle is the base itself. What a case leaves out keeps it,
    // such as the bend of 3 in Up and Down.
    Pose s;
    s.front = {{80, -128}, -10, Hand::Grip, -12};
    s.back = {{-70, -104}, 0, Hand::Fist, 14};
    s.bend = 3;
    switch (dir) {
    case Dir::Idle:
        break;
    case Dir::Front:
        // A mic of -1 puts the microphone into the back hand, so back gets Hand::Grip and the
        // front arm is free to reach out. The Back pose leaves mic alone and reaches out with the
        // back arm instead.
        s.bend = 30, s.step = 40, s.mic = -1, s.ears = 56, s.mouth = Mouth::Ee, s.look = {.9, 0}, s.fling = .6,
            s.brow = .6, s.nod = 12, s.head = {10, 0};
        s.front = {{132, -186}, 0, Hand::Open, -8}, s.back = {{28, -124}, 22, Hand::Grip, 18};
        break;
    case Dir::Back:
        s.bend = -30, s.step = 14, s.turned = true, s.ears = 56, s.mouth = Mouth::Eh, s.look = {.9, 0}, s.fling = -.8,
            s.brow = .6, s.nod = 12, s.head = {-14, 0};
        s.back = {{-132, -186}, 0, Hand::Open, 8}, s.front = {{-24, -124}, -22, Hand::Grip, -18};
        break;
    case Dir::Up:
        s.squash = 1.1, s.nod = 16, s.perk = 1, s.mouth = Mouth::Ah, s.look = {.3, -.9}, s.brow = 1.3, s.fling = .7;
        s.back = {{-140, -252}, 18, Hand::Point, 12}, s.front = {{88, -130}, -14, Hand::Grip, -12};
        break;
    case Dir::Down:
        s.squash = .8, s.crouch = 24, s.nod = -6, s.droop = .78, s.mouth = Mouth::Oh, s.look = {.3, 1}, s.brow = .2,
            s.fling = -1, s.step = 24, s.head = {4, -8};
        s.back = {{-86, -70}, 10, Hand::Point, -16}, s.front = {{100, -84}, -4, Hand::Grip, -14};
        break;
    }
    return s;
}

Pose bfCheer(int frame) {
    Pose up = bfPose(Dir::Up);
    up.back.hand = Hand::Open;
    return cheer(bfPose(Dir::Idle), bfPose(Dir::Down), up, frame);
}

Pose bfHurt(int frame) {
    const Pose idle = bfPose(Dir::Idle);
    Pose hit = idle;
    hit.bend = -30, hit.squash = .94, hit.shift = {-22, -26}, hit.ears = -38, hit.fling = 1, hit.nod = 14,
        hit.step = 26;
    hit.eyes = Eyes::Squeezed, hit.mouth = Mouth::Ee, hit.brow = 1;
    hit.back = {{-112, -196}, 0, Hand::Open, 10}, hit.front = {{104, -190}, 30, Hand::Grip, -10};
    // Begins as the hit, so its step, eyes and hands carry over; of the arms only the places are
    // changed below.
    Pose reel = hit;
    reel.bend = -12, reel.squash = .9, reel.shift = {-10, 0}, reel.droop = .7, reel.ears = 0, reel.mouth = Mouth::Oops;
    reel.back.at = {-92, -130}, reel.front.at = {92, -130};
    // Frames count in pairs: 0 and 1 give 1, 2 and 3 give 3, 4 and 5 give 5. So the first pair
    // stands exactly on hit and the third on reel, with no blend from idle before.
    return between({{-1, idle}, {1, hit}, {5, reel}, {10, idle}}, frame / 2 * 2 + 1); // at once in full
}

Pose bfScared(int frame) {
    Pose s = bfPose(Dir::Idle);
    // The figure trembles: frames 0 and 1 shift it to -4, frames 2 and 3 to 4, then it begins
    // again.
    s.bend = -8, s.squash = .93, s.shift = {frame / 2 % 2 ? 4.0 : -4.0, 0}, s.ears = 30, s.droop = .6, s.fling = 1;
    s.pupil = .5, s.look = {.3, 0}, s.brow = 1.8, s.mouth = Mouth::Oops, s.sweat = true;
    s.back = {{-34, -150}, -30, Hand::Fist, 30}, s.front = {{62, -112}, 8, Hand::Grip, -24};
    return s;
}

} // namespace art
