/*
 * Draws a heron in a coat, singing into a rose, and supplies his pose for each direction. `Prince`
 * hangs coat, arms and neck on `hip` and `chest`, which a crouch lowers while the feet stay on the
 * floor. Its `draw` paints from back to front and ends with the arm that holds the rose.
 * `senpaiHead` is a separate drawing around its own middle; `head` first paints a neck that
 * reaches it, then places it through `neck`.
 */
#include "figures/Senpai.hpp"

namespace art {
namespace {

constexpr Color WHITENESS = hex(0xF7F9FF), COAT = hex(0x4A63D0), SASH = hex(0xFF86AE), CROWN = hex(0xFFD34D),
    BEAK = hex(0xFFA94D), LEG = hex(0xF08A4B), CREST = hex(0x3A3F7A), ROSE = hex(0xF2456B), STEM = hex(0x3FA35B),
    IRIS = hex(0x2F6BFF);
constexpr Finish SOFT{12, 0};

struct Prince {
    Pen& pen;
    const Pose& pose;
    // A crouch of 56 brings the hip from -150 to -94 and the chest from -260 to -204.
    const double hip = -150 + pose.crouch, chest = hip - 110;

    void tails() const {
        // The coat-tail swings about (-10, hip), so its upper end stays under the coat.
        pen.in(move(-10, hip) * turn(pose.fling * 20) * move(10, -hip), [&] {
            pen.part(blob({{-20, hip - 40}, {-66, hip + 20}, {-108, hip + 84, true}, {-60, hip + 70}, {-20, hip + 40},
                {10, hip}}), COAT, {}, SOFT);
        });
    }
    void leg(double x, double foot) const {
        // A leg is a straight bar that ends at y = -6, inside the foot. A crouch shortens it, from
        // 144 to 88 at the deepest pose.
        pen.part(card({{x - 10, hip}, {x + 10, hip}, {foot + 10, -6}, {foot - 10, -6}}, 2), LEG, {}, FLAT);
        pen.in(move(foot, 0), [&] { pen.part(card({{-24, 0}, {-8, -14}, {14, -14}, {42, -2}, {42, 0}}, 3), LEG, {},
            FLAT); });
    }
    void coat() const {
        pen.part(blob({{-40, chest + 10}, {10, chest - 10}, {44, chest + 20}, {46, hip - 20}, {30, hip + 18},
            {-26, hip + 18}, {-48, hip - 20}}), COAT, [&] {
                pen.stroke(line({{-52, chest + 4}, {50, hip + 6}}), 26, SASH);
                pen.patch(card({{16, chest - 20}, {52, chest - 20}, {44, chest + 50}}, 1), WHITENESS);
            }, SOFT);
    }
    // Only the target, bow and turn of `arm` are read, so its `hand` changes nothing here. The
    // rose lies over the glove, and the shoulder piece comes last to cover the top of the sleeve.
    void arm(const Arm& arm, double side, bool holds) const {
        const Point shoulder{side * 38, chest + 24};
        pen.part(limb(shoulder, arm.at, arm.bow, 38, 36, 28), COAT, {}, SOFT);
        pen.in(move(arm.at), [&] {
            pen.part(oval(0, 0, 16, 16), WHITENESS, {}, FLAT);
            if (holds) pen.in(turn(arm.turn), [&] { rose(); });
        });
        pen.part(slab(shoulder.x - 24, shoulder.y - 26, 48, 16, 4), CROWN, {}, FLAT);
    }
    void rose() const {
        // The stem runs from -40 to 30 and so passes through the hand at the origin, about which
        // it turns.
        pen.part(slab(-1, -40, 14, 70, 1), STEM, {}, FLAT);
        pen.part(oval(6, -54, 24, 22), ROSE, [&] { pen.patch(oval(12, -60, 12, 10), SASH); }, SOFT);
    }
    // A long S of a neck.
    void head() const {
        const double side = pose.turned ? -1 : 1;
        // `chin` adds `pose.head`, so the neck stretches to wherever the pose shifts the head.
        // Front gives x = 34 + 18 - 12 = 40, and Back its mirror image, -40. The bow changes sides
        // with it.
        const Point at{side * 34, chest - 146}, chin = at + pose.head + Point{side * -12, 20};
        pen.part(limb({10, chest + 6}, chin, 26 * side, 50, 34, 34), WHITENESS, {}, SOFT);
        pen.in(neck(pose, at), [&] { senpaiHead(pen, pose); });
    }
    // A free front arm goes behind the coat, a free back arm before it. With `mic` at exactly 0
    // only the arm with the rose appears.
    void draw() const {
        const Arm& free = pose.mic < 0 ? pose.front : pose.back;
        const double side = pose.mic < 0 ? 1 : -1;
        tails();
        leg(-18, -18);
        leg(24, 24 + pose.step);
        if (pose.mic < 0) arm(free, side, false);
        coat();
        if (pose.mic > 0) arm(free, side, false);
        head();
        arm(pose.mic < 0 ? pose.back : pose.front, -side, true);
    }
};

} // namespace

void senpai(Pen& pen, const Pose& pose) {
    bent(pen, pose, 330, [&] { Prince{pen, pose}.draw(); });
}

void senpaiHead(Pen& pen, const Pose& pose) {
    const double open = openness(pose.mouth);
    // The crest turns about its root at (-30, -10). It points left, so a positive angle raises its
    // tips: full `perk` adds 34 degrees, full `droop` takes away 40.
    pen.in(move(-30, -10) * turn(pose.ears * .4 - pose.droop * 40 + pose.perk * 34) * move(30, 10), [&] {
        pen.part(blob({{-34, -34}, {-92, -58}, {-160, -20, true}, {-104, -20}, {-136, 18, true}, {-70, 12},
            {-28, 10}}), CREST, {}, FLAT);
    });
    // The lower beak exists only while the mouth is open. Fully open, at 1, its tip is at (106,
    // 70) and the upper one rises from 14 to 2. Both come before the skull, which covers their
    // roots.
    if (open > 0)
        pen.part(card({{24, 14}, {120 - open * 14, 20 + open * 50}, {20, 36 + open * 14}}, 3), BEAK, {}, FLAT);
    pen.part(card({{34, -14}, {156, 14 - open * 12}, {34, 24}}, 3), BEAK, {}, SOFT);
    pen.part(blob({{-56, -8}, {-36, -54}, {14, -62}, {54, -24}, {50, 18}, {14, 38}, {-36, 34}}), WHITENESS, [&] {
            pen.patch(blob({{-80, -90}, {70, -90}, {62, -34}, {30, -30}, {8, -42}, {-10, -24}, {-40, -14}, {-80, 10}}),
                CREST);
            pen.patch(slab(-24, 14, 18, 7, 1), hex(0xFFB3C8));
        }, SOFT);
    // A single eye, as the head is seen from the side.
    eye(pen, {18, -6, 16, 18, IRIS, .7, WHITENESS}, pose);
    pen.part(card({{-34, -50}, {-42, -94}, {-18, -74}, {-2, -108}, {14, -76}, {38, -96}, {32, -52}}, 1), CROWN, {},
        FLAT);
}

Pose senpaiPose(Dir dir) {
    Pose s;
    s.front = {{96, -204}, 0, Hand::Grip, -14}, s.back = {{-66, -164}, 0, Hand::Fist, 12};
    switch (dir) {
    case Dir::Idle: break;
    case Dir::Front:
        s.bend = 20, s.step = 36, s.mic = -1, s.ears = 30, s.fling = .8, s.look = {.9, 0}, s.head = {18, 6},
            s.mouth = Mouth::Ee;
        s.front = {{172, -258}, 0, Hand::Open, -10}, s.back = {{30, -196}, 14, Hand::Grip, 16};
        break;
    case Dir::Back:
        // The neck does not mirror `pose.head`, so the shift has to be negative here.
        s.bend = -20, s.turned = true, s.ears = 30, s.fling = -.8, s.look = {.9, 0}, s.head = {-18, 6},
            s.mouth = Mouth::Eh;
        s.back = {{-168, -258}, 0, Hand::Open, 10}, s.front = {{-10, -196}, -14, Hand::Grip, -16};
        break;
    case Dir::Up:
        s.squash = 1.08, s.nod = 40, s.perk = 1, s.fling = .6, s.look = {.3, -.9}, s.head = {-14, -10},
            s.mouth = Mouth::Ah;
        s.back = {{-136, -372}, 0, Hand::Open, 12}, s.front = {{104, -216}, 0, Hand::Grip, -14};
        break;
    case Dir::Down:
        // The deep crouch lowers the chest by 56 and `head` brings the head down by another 44,
        // which folds the long neck.
        s.squash = .84, s.crouch = 56, s.nod = -24, s.droop = 1, s.fling = -.8, s.look = {.3, 1}, s.head = {22, 44},
            s.mouth = Mouth::Oh;
        s.back = {{-112, -96}, 0, Hand::Open, -18}, s.front = {{110, -130}, 0, Hand::Grip, -14};
        break;
    }
    return s;
}

} // namespace art
