/*
 * Draws an armadillo in uniform and holds his poses. Captain measures the body from two heights,
 * hip and chest, so a crouch moves all of it while the feet stay at y 0. The sign of pose.mic says
 * which hand has the mace: below 0 the back one, above 0 the front one. draw() paints from back to
 * front and ends with that arm, so that the mace lies over the face. The head is a function of its
 * own that draw() places on the neck and that can also be drawn alone.
 */
#include "figures/Tankman.hpp"

namespace art {
namespace {

constexpr Color SKIN = hex(0xE9AE93), SHELL = hex(0xB06A5C), BAND = hex(0xD08B73), COAT = hex(0x2E9460),
    COLLAR = hex(0x1F6B50), CREAM = hex(0xFFF6E6), BOOT = hex(0x3E2A55), RED = hex(0xE8456B);

struct Captain {
    Pen& pen;
    const Pose& pose;
    // The order of these fields matters, as each needs the one before it. At rest hip is -118 and
    // chest -226; a crouch of 30 makes them -88 and -196. The trunk between them is 108 high in
    // any pose, so details spaced down from the chest always fit.
    const double hip = -118 + pose.crouch, chest = hip - 108;

    void tail() const {
        // Turns about the root of the tail at (-40, hip + 10): moved to the origin, turned, moved
        // back. The tail points left, so a positive fling lifts it; .8 gives 12.8 degrees.
        pen.in(move(-40, hip + 10) * turn(pose.fling * 16) * move(40, -hip - 10), [&] {
            pen.part(blob({{-40, hip - 10}, {-100, hip + 30}, {-150, hip + 54, true}, {-110, hip + 58},
                {-40, hip + 30}}), SHELL, [&] {
                for (int i = 0; i < 4; i++)
                    pen.stroke(line({{-64.0 - i * 20, hip - 20}, {-72.0 - i * 20, hip + 70}}), pen.inner * .8);
            });
        });
    }
    // A big banded dome on his back.
    void shell() const {
        pen.part(blob({{10, chest - 30}, {-54, chest - 44}, {-112, chest + 2}, {-134, chest + 70}, {-112, hip + 18},
            {-56, hip + 40}, {0, hip + 30}}), SHELL, [&] {
            for (int i = 0; i < 5; i++) {
                double y = chest - 20 + i * 32;
                pen.stroke(line({{-170, y + 34}, {-96, y - 2}, {-10, y - 6}}), 12, BAND);
                pen.stroke(line({{-170, y + 44}, {-96, y + 8}, {-10, y + 4}}), pen.inner * .8);
            }
        });
    }
    // The ankle is fixed at -44, so a crouch brings the hip down to it and shortens the leg.
    void leg(double x, double foot, double tap) const {
        pen.part(limb({x, hip}, {foot, -44}, -3, 54, 46, 38), CREAM,
            [&] { pen.stroke(line({{x - 8, hip}, {foot - 8, -40}}), 8, RED); });
        // The boot turns about a point on the ground near its heel, so tapping lifts the toes and
        // leaves the heel down. The minus is needed because a positive turn would push the toes
        // into the ground. Only the boot turns; the trouser leg stays.
        pen.in(move(foot - 20, 0) * turn(-tap) * move(20 - foot, 0), [&] {
            pen.part(blob({{foot - 25, -58, true}, {foot + 22, -58, true}, {foot + 24, -30}, {foot + 54, -20},
                {foot + 58, 0, true}, {foot - 26, 0, true}}), BOOT, [&] { pen.stroke(line({{foot - 50, -50},
                {foot + 40, -50}}), 6, GOLD); });
        });
    }
    // Drawn round the place where it is held: the ball lies above the origin and most of the stick
    // below it. arm() moves and turns it into the hand.
    void mace() const {
        pen.rod(line({{0, -40}, {0, 110}}), 12, CREAM);
        pen.stroke(line({{-7, 44}, {7, 56}}), 5, RED);
        pen.stroke(line({{-7, 68}, {7, 80}}), 5, RED);
        pen.part(slab(-13, -42, 26, 14, 5), GOLD);
        pen.part(oval(0, -62, 25, 25), hex(0xE9E4F2), [&] {
            for (int i = -2; i <= 2; i++) {
                pen.stroke(line({{i * 12 - 20.0, -92}, {i * 12 + 20.0, -32}}), 2, hex(0x2B1238, .35));
                pen.stroke(line({{i * 12 + 20.0, -92}, {i * 12 - 20.0, -32}}), 2, hex(0x2B1238, .35));
            }
        });
    }
    void arm(const Arm& arm, double side, bool holds) const {
        // Side is 1 for the right shoulder and -1 for the left. The shoulder hangs from the chest
        // and so sinks with a crouch, but the hand is taken from the pose as it is.
        const Point shoulder{side * 48, chest + 22}, along = forearm(shoulder, arm);
        pen.part(limb(shoulder, arm.at, arm.bow, 48, 44, 38), COAT);
        // After the sleeve and before the hand, so that the fingers close over the stick. The grip
        // lies 18 beyond the end of the sleeve, along the forearm.
        if (holds) pen.in(move(arm.at + along * 18) * turn(arm.turn), [&] { mace(); });
        // The hand with the mace grips whatever the pose says; arm.hand counts only for the free
        // one.
        pen.in(wrist(arm, along, side, holds), [&] { hand(pen, holds ? Hand::Grip : arm.hand, CREAM, 1.05); });
        // Covers the seam between sleeve and glove.
        cuff(pen, arm.at, along, 24, GOLD);
        epaulette(side);
    }
    void epaulette(double side) const {
        pen.part(blob({{side * 22, chest + 4}, {side * 48, chest - 8}, {side * 76, chest + 8}, {side * 80, chest + 26},
            {side * 66, chest + 20, true}, {side * 58, chest + 30}, {side * 46, chest + 20, true},
            {side * 36, chest + 28}, {side * 24, chest + 18}}), GOLD);
    }
    void coat() const {
        pen.part(blob({{-52, chest}, {0, chest - 12}, {52, chest}, {64, chest + 60}, {62, hip - 10}, {70, hip + 24},
            {20, hip + 30}, {8, hip + 14, true}, {-4, hip + 30}, {-62, hip + 24}, {-62, hip - 10}, {-62, chest + 60}}),
            COAT, [&] {
            // Each braid is 3 shorter at both ends than the one above, which narrows the chest
            // towards the belt.
            for (int i = 0; i < 3; i++) {
                double y = chest + 26 + i * 24;
                pen.stroke(line({{-22.0 + i * 3, y - 4}, {12, y + 3}, {46.0 - i * 3, y - 4}}), 8, GOLD);
                pen.part(oval(12, y + 2, 7, 7), GOLD, {}, FLAT);
            }
            pen.part(blob({{-90, hip - 22}, {0, hip - 14}, {90, hip - 22}, {90, hip - 2}, {0, hip + 6},
                {-90, hip - 2}}), CREAM, {}, FLAT);
            pen.part(slab(0, hip - 20, 26, 26, 4), GOLD, {}, FLAT);
        });
    }
    void collar() const {
        pen.part(blob({{-40, chest + 6}, {-36, chest - 20}, {10, chest - 26}, {48, chest - 20}, {50, chest + 6},
            {10, chest + 14}}), COLLAR, [&] { pen.stroke(line({{-44, chest - 16}, {10, chest - 21}, {60, chest - 16}}),
            7, GOLD); });
    }
    void draw() const {
        // The free arm is the one without the mace, and side is its shoulder. The mace arm gets
        // the other shoulder at the end.
        const Arm& free = pose.mic < 0 ? pose.front : pose.back;
        const double side = pose.mic < 0 ? 1 : -1;
        tail();
        shell();
        // Only this leg steps and taps; the other keeps its foot at -42. A step of 42 puts this
        // foot at 84.
        leg(24, 42 + pose.step, pose.tap);
        leg(-22, -42, 0);
        // With the mace in the back hand the free arm goes behind the coat, otherwise in front of
        // it. A mic of exactly 0 would meet neither condition and leave the arm out, so a pose
        // needs a sign here.
        if (pose.mic < 0) arm(free, side, false);
        coat();
        if (pose.mic > 0) arm(free, side, false);
        // Before the head, so that the chin overlaps it.
        collar();
        pen.in(neck(pose, {4, chest - 66}), [&] { tankmanHead(pen, pose); });
        arm(pose.mic < 0 ? pose.back : pose.front, -side, true);
    }
};

void ears(Pen& pen, const Pose& pose) {
    // At rest the ears stand at -36 and 8 degrees. The ears value swings both the same way, 50 by
    // 25 degrees to the left, while droop has the sign of the side and lets them fall apart: a
    // full one gives -86 and 58.
    for (double side : {-1.0, 1.0})
        pen.in(move(side * 40 - 16, -24) * turn(side * 22 - 14 - pose.ears * .5 + side * pose.droop * 50), [&] {
            pen.part(blob({{-18, 10}, {-22, -34}, {0, -74}, {20, -34}, {18, 10}}), SKIN,
                [&] { pen.patch(blob({{-9, 6}, {-10, -30}, {1, -56}, {10, -30}, {9, 6}}), hex(0xF27F6E)); });
        });
}
void moustache(Pen& pen) {
    pen.part(blob({{92, 24}, {66, 20}, {36, 30}, {16, 20, true}, {26, 46}, {60, 48}, {92, 34}, {120, 46},
        {146, 34, true}, {120, 26}}), CREAM, {}, {4, 0});
}
// The band's tall cap; its plume nods with the ears.
void shako(Pen& pen, const Pose& pose) {
    // Turns and stretches about the root of the plume at (0, -120), so it stays in the cap. A full
    // perk makes it 18 percent longer. The cap is drawn next and hides the root.
    pen.in(move(0, -120) * turn(pose.droop * 24 - pose.ears * .5) * scale(1, 1 + pose.perk * .18) * move(0, 120), [&] {
        pen.part(blob({{-8, -120}, {-30, -146}, {-38, -172, true}, {-28, -170}, {-42, -204, true}, {-24, -198},
            {-22, -236, true}, {14, -226}, {34, -192}, {30, -150}, {14, -120}}), RED, [&] {
            pen.patch(blob({{-70, -260}, {60, -260}, {50, -190}, {10, -186}, {-50, -196}}), CREAM);
            pen.stroke(line({{4, -120}, {8, -160}, {-6, -206}}), pen.inner * .8, hex(0xB3325A));
        });
    });
    pen.part(blob({{-70, -40, true}, {-64, -118}, {0, -130}, {58, -118}, {56, -44, true}, {0, -54}}), COAT, [&] {
        pen.stroke(line({{-80, -112}, {0, -122}, {70, -110}}), 9, GOLD);
        pen.part(oval(8, -86, 17, 17), GOLD, {}, FLAT);
        pen.stroke(line({{8, -95}, {8, -84}}), 4);
        pen.patch(oval(4, -82, 6, 5), INK);
    });
    pen.part(blob({{-72, -44, true}, {0, -58}, {58, -46}, {88, -28, true}, {50, -30}, {0, -36}, {-70, -26, true}}),
        BOOT);
}

} // namespace

void tankman(Pen& pen, const Pose& pose) {
    bent(pen, pose, 250, [&] { Captain{pen, pose}.draw(); });
}

void tankmanHead(Pen& pen, const Pose& pose) {
    // Ears first, so that the head covers their roots and the cap can sit over them.
    ears(pen, pose);
    pen.part(blob({{-66, -34}, {-20, -58}, {30, -50}, {58, -22}, {96, -4}, {132, 8}, {142, 24}, {128, 38}, {90, 44},
        {50, 56}, {0, 62}, {-50, 54}, {-78, 20}}), SKIN, [&] {
        pen.patch(blob({{-100, 30}, {-40, 40}, {30, 30}, {150, 30}, {130, 80}, {-60, 90}}), hex(0xFFD9C0));
        pen.patch(oval(-8, 30, 16, 10), hex(0xFF8F78, .7));
        for (int i = 0; i < 3; i++)
            pen.stroke(line({{-84.0 + i * 14, -40}, {-72.0 + i * 14, -10.0 - i * 6}}), pen.inner * .8, SHELL);
    });
    pen.part(blob({{124, 2}, {140, 0}, {152, 12}, {146, 26}, {130, 24}}), INK, {}, FLAT);
    pen.patch(oval(142, 8, 4.5, 3), hex(0xFFFFFF, .85));
    eye(pen, {-4, -8, 18, 22, INK, .68, SKIN}, pose, .12);
    eye(pen, {46, -10, 15, 21, INK, .68, SKIN}, pose, -.12);
    pen.in(move(70, 48), [&] { mouth(pen, pose.mouth, pose.mouth == Mouth::Grin ? .8 : 1); });
    // After the mouth, whose upper part it overlaps; the cap then goes over the forehead.
    moustache(pen);
    shako(pen, pose);
    if (pose.sweat) sweat(pen, {-78, 0});
}

// In an arm the last number turns the mace. A negative one leans the ball to the left, towards the
// face when the hand is on its right, as at rest.
Pose tankmanPose(Dir dir) {
    Pose s;
    s.mouth = Mouth::Grin;
    s.front = {{112, -160}, 6, Hand::Grip, -16};
    s.back = {{-78, -128}, 0, Hand::Fist, 26};
    switch (dir) {
    case Dir::Idle: break;
    case Dir::Front:
        s.bend = 24, s.step = 42, s.nod = 10, s.mic = -1, s.ears = 50, s.fling = .8, s.brow = .6, s.look = {.9, 0},
            s.mouth = Mouth::Ee;
        // The only pose with the mace in the back hand, so mic and both arms change together:
        // front is open and reaches ahead, back comes to the chest. It leans right, by 20, since
        // this hand is left of the mouth.
        s.front = {{172, -232}, 0, Hand::Open, -10}, s.back = {{24, -150}, 16, Hand::Grip, 20};
        break;
    case Dir::Back:
        s.bend = -24, s.step = 12, s.nod = 10, s.turned = true, s.ears = 50, s.fling = -.8, s.brow = .6,
            s.look = {.9, 0}, s.mouth = Mouth::Eh;
        s.back = {{-176, -232}, 0, Hand::Open, 10}, s.front = {{-14, -150}, -16, Hand::Grip, -20};
        break;
    case Dir::Up:
        s.squash = 1.08, s.nod = 18, s.perk = 1, s.fling = .8, s.brow = 1, s.look = {.3, -.9}, s.mouth = Mouth::Ah;
        s.back = {{-166, -340}, 0, Hand::Point, 14}, s.front = {{118, -160}, 0, Hand::Grip, -14};
        break;
    case Dir::Down:
        // The crouch lowers shoulders and hips by 30 but not the hands, so these have positions of
        // their own.
        s.squash = .8, s.crouch = 30, s.step = 26, s.nod = -8, s.droop = 1, s.fling = -1, s.look = {.3, 1},
            s.mouth = Mouth::Oh, s.head = {6, -4};
        s.back = {{-116, -84}, 10, Hand::Open, -26}, s.front = {{124, -128}, 4, Hand::Grip, -16};
        break;
    }
    return s;
}

} // namespace art
