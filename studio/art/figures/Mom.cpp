/*
 * Draws an owl singer and supplies her pose for each direction. The floor is y = 0 and up is
 * negative. `mom` and `momInWinter` wrap one short-lived `Diva` in `bent`, and its `draw` lays the
 * parts from back to front, because later shapes cover earlier ones. `momHead` works around its
 * own middle so that it can also stand alone; the figure places it through `neck`. `momPose`
 * returns the numbers the drawing reads, with hand targets measured from the same floor as the
 * gown.
 */
#include "figures/Mom.hpp"
#include "figures/Winter.hpp"
#include <algorithm>
#include <cmath>
#include <numbers>

namespace art {
namespace {

constexpr Color FEATHERS = hex(0xEDE6FA), FLECK = hex(0x8C7AB8), FACE = hex(0xFFFFFF), DOWN = hex(0xD9CCF2),
    GOWN = hex(0xE0348A), TRAIN = hex(0xA31E72), BOA = hex(0x27C4B8), GLOVE = hex(0x6A2B8F), LID = hex(0x8A4FC4),
    IRIS = hex(0xB05CFF);

struct Diva {
    Pen& pen;
    const Pose& pose;
    const bool winter = false;
    // Crouch is added, so the throat sinks towards the floor: 30 gives -308. The initializer reads
    // `pose`, which must stay declared above it.
    const double throat = -338 + pose.crouch;

    // Only the points written with `throat` follow a crouch; knees and hem stay put. The hips lie
    // at -338 + 152 = -186 at rest and at -156 with a crouch of 30. Past 80 they would drop below
    // the fixed points at -106 and the outline would fold over itself.
    void gown() const {
        pen.part(blob({{-58, throat + 40}, {-40, throat + 92}, {-72, throat + 152}, {-56, -106}, {-84, -44},
            {-140, -8, true}, {-100, 4}, {-70, -6, true}, {-36, 5}, {0, -5, true}, {40, 5}, {76, -6, true}, {110, 4},
            {146, -8, true}, {88, -44}, {58, -106}, {72, throat + 152}, {42, throat + 92}, {60, throat + 40},
            {0, throat + 20}}), GOWN, [&] {
            pen.patch(blob({{-180, 30}, {-150, -20}, {-84, -66}, {0, -52}, {84, -66}, {150, -20}, {180, 30}}), TRAIN);
            // The folds fan out towards the hem: the first runs from x = -31 through -62 to about
            // -81.
            for (double x : {-62.0, -20.0, 22.0, 64.0})
                pen.stroke(line({{x * .5, -84}, {x, -40}, {x * 1.3, 8}}), pen.inner * .8);
            pen.stroke(line({{-60, throat + 92}, {0, throat + 102}, {60, throat + 92}}), 11, GOLD);
            // One sequin is built around the origin and moved to each place. The first four places
            // ride with the throat, the last two stay on the skirt.
            const Path sequin = card({{0, -8}, {5, 0}, {0, 8}, {-5, 0}}, 1);
            for (const Point at : {Point{-30, throat + 140}, {10, throat + 128}, {40, throat + 160},
                {-6, throat + 176}, {24, -120}, {-26, -126}})
                pen.patch(sequin.by(move(at)), hex(0xFFD9EC));
        });
    }
    // `side` is 1 for the right shoulder and -1 for the left. The microphone goes between sleeve
    // and plume, so the feathers close over its handle.
    void arm(const Arm& arm, double side, bool holds) const {
        const Point shoulder{side * 50, throat + 36}, along = forearm(shoulder, arm);
        pen.part(limb(shoulder, arm.at, arm.bow, 38, 36, 30), GLOVE);
        if (holds)
            pen.in(move(arm.at + along * 18) * turn(arm.turn), [&] { microphone(pen, GOLD, hex(0xFFE3F1), 1.16); });
        // A holding hand passes true here whatever `arm.hand` says; only a free, open hand passes
        // false.
        pen.in(wrist(arm, along, side, holds), [&] { plume(pen, GLOVE, holds ? .78 : .85,
            holds || arm.hand != Hand::Open); });
    }
    void bust() const {
        pen.part(blob({{-50, throat + 10}, {0, throat - 14}, {50, throat + 10}, {58, throat + 44}, {0, throat + 62},
            {-58, throat + 44}}), FEATHERS, [&] {
            pen.spots({{-20, throat + 22}, {4, throat + 34}, {26, throat + 20}}, 6, 3, FLECK);
        });
    }
    // Round her neck, with one end hanging; it swings with `fling`.
    void boa() const {
        std::vector<Point> puffs;
        // Nine puffs from x = -84 to 84; the sine lets the middle one hang 30 lower than the two
        // ends.
        for (int i = 0; i <= 8; i++)
            puffs.push_back({-84 + i * 21.0, throat + 18 + std::sin(i * std::numbers::pi / 8) * 30});
        // The loose end. Squaring `i` makes the tip swing furthest: at a fling of .9 the fifth
        // puff moves 67.5 sideways, the first only 2.7. The tip also lifts by 22.5, whichever way
        // it swings.
        for (int i = 1; i <= 5; i++)
            puffs.push_back({-92 - i * 5.0 + (i % 2) * 8 - pose.fling * i * i * 3,
                throat + 22 + i * 27.0 - std::abs(pose.fling) * i * 5});
        // Three separate passes, not one. Neighbours round the neck are 21 apart with a radius of
        // 23, so they overlap; the smaller ovals must come after all the large ones to hide the
        // seams between them.
        for (auto q : puffs) pen.part(oval(q.x, q.y, 23, 21), BOA, {}, {6, 3});
        for (auto q : puffs) pen.patch(oval(q.x, q.y, 18, 16), BOA);
        for (auto q : puffs)
            pen.stroke(line({{q.x - 8, q.y + 7}, {q.x, q.y + 10}, {q.x + 8, q.y + 5}}), pen.inner * .7, hex(0x138A92));
    }
    // The sign of `mic` picks the holding arm: negative means the back one. A free front arm goes
    // behind the bust, a free back arm before it, and the microphone arm comes last, over boa and
    // head. At exactly 0 no free arm is drawn.
    void draw() const {
        const Arm& free = pose.mic < 0 ? pose.front : pose.back;
        const double side = pose.mic < 0 ? 1 : -1;
        gown();
        if (pose.mic < 0) arm(free, side, false);
        bust();
        if (pose.mic > 0) arm(free, side, false);
        boa();
        pen.in(neck(pose, {4, throat - 70}), [&] {
            momHead(pen, pose);
            if (winter) earmuffs(pen, BOA);
        });
        arm(pose.mic < 0 ? pose.back : pose.front, -side, true);
    }
};

// Three flames of feathers: they blaze up with `perk` and sink with `droop`.
void crest(Pen& pen, const Pose& pose) {
    const double height = 1 + pose.perk * .16 - pose.droop * .34;
    // Read from right to left: the crest's root at (0, -36) is brought to the origin, stretched,
    // turned and put back, so it stays fixed on the skull. Before the turn, the highest tip at
    // -214 reaches about -242 with full `perk` and -153 with full `droop`.
    pen.in(move(0, -36) * turn(-9 - pose.ears * .5 - pose.droop * 12) * scale(1, height) * move(0, 36), [&] {
        pen.part(blob({{-66, -36}, {-86, -90}, {-66, -146}, {-84, -182, true}, {-36, -168}, {-20, -214, true},
            {12, -176}, {44, -196, true}, {46, -148}, {74, -98}, {62, -40}}), FEATHERS, [&] {
            pen.patch(blob({{-30, -30}, {-46, -90}, {-34, -140}, {-10, -160}, {2, -120}, {6, -30}}), DOWN);
            pen.patch(blob({{24, -30}, {20, -90}, {34, -140}, {50, -120}, {54, -30}}), DOWN);
            pen.spots({{-52, -126}, {-20, -186}, {10, -150}, {38, -172}, {-62, -80}, {58, -86}}, 5, 8, FLECK);
        });
    });
}

} // namespace

void mom(Pen& pen, const Pose& pose) {
    bent(pen, pose, 350, [&] { Diva{pen, pose}.draw(); });
}
void momInWinter(Pen& pen, const Pose& pose) {
    bent(pen, pose, 350, [&] { Diva{pen, pose, true}.draw(); });
}

// The crest comes first so that the skull hides its root. Features on the right are narrower, 42
// against 58 for the face disc and 21 against 26 for the eye, which turns the head slightly to the
// right.
void momHead(Pen& pen, const Pose& pose) {
    crest(pen, pose);
    pen.part(blob({{0, -80}, {54, -68}, {90, -24}, {92, 18}, {64, 58}, {4, 76}, {-60, 60}, {-94, 20}, {-92, -24},
        {-54, -68}}), FEATHERS, [&] {
        pen.patch(oval(-30, 4, 58, 54), FACE);
        pen.patch(oval(58, 2, 42, 52), FACE);
        pen.spots({{-78, -10}, {-82, 14}, {-70, -34}, {-72, 36}}, 7, 3.5, FLECK);
    });
    pen.patch(oval(-48, 30, 14, 9), hex(0xFF9DC0, .7));
    pen.patch(oval(66, 30, 12, 9), hex(0xFF9DC0, .7));
    pen.part(blob({{-62, -50, true}, {4, -70}, {66, -52, true}, {60, -38}, {4, -54}, {-56, -36}}), GOLD, {}, {4, 0});
    pen.part(oval(6, -62, 10, 12), BOA, {}, {3, 3});
    eye(pen, {-26, 0, 26, 28, IRIS, .74, LID}, pose, .12);
    eye(pen, {56, -1, 21, 27, IRIS, .74, LID}, pose, -.12);
    // Three lashes an eye, each higher and steeper than the last. The decimal points matter: a
    // computed int in these braces would be a narrowing error.
    for (int i = 0; i < 3; i++) {
        pen.stroke(line({{-50.0 + i * 3, -8.0 - i * 8}, {-64.0 + i * 4, -16.0 - i * 10}}), pen.inner);
        pen.stroke(line({{75.0 - i * 3, -8.0 - i * 8}, {88.0 - i * 4, -16.0 - i * 10}}), pen.inner);
    }
    brow(pen, {-30, -38}, 16, 2 + pose.brow * 3, .3, FLECK);
    brow(pen, {60, -39}, 13, 2 + pose.brow * 3, -.3, FLECK);
    pen.in(move(17, 24), [&] { beak(pen, pose.mouth, GOLD, .74); });
    pen.part(oval(-86, 40, 8, 12), GOLD, {}, {3, 0});
    if (pose.sweat) sweat(pen, {-88, -44});
}

// The values before the switch hold for all directions, and each case overrides only what differs.
// `Idle` keeps them as they are.
Pose momPose(Dir dir) {
    Pose s;
    s.bend = 3, s.nod = 4, s.lid = .36;
    s.front = {{100, -268}, -10, Hand::Grip, -16};
    s.back = {{-66, -206}, 0, Hand::Fist, 30};
    switch (dir) {
    case Dir::Idle: break;
    // The microphone changes to the back arm, which reaches across to x = 34, so the front arm is
    // free to point.
    case Dir::Front:
        s.bend = 24, s.nod = 10, s.mic = -1, s.ears = 44, s.fling = .9, s.lid = .1, s.brow = 1, s.look = {.9, 0},
            s.mouth = Mouth::Ee;
        s.front = {{186, -318}, 0, Hand::Open, -12}, s.back = {{34, -246}, 20, Hand::Grip, 20};
        break;
    case Dir::Back:
        s.bend = -24, s.nod = 10, s.turned = true, s.ears = 44, s.fling = -.9, s.lid = .1, s.brow = 1,
            s.look = {.9, 0}, s.mouth = Mouth::Eh;
        s.back = {{-186, -318}, 0, Hand::Open, 12}, s.front = {{-14, -246}, -20, Hand::Grip, -20};
        break;
    case Dir::Up:
        s.squash = 1.08, s.nod = 18, s.perk = 1, s.fling = .4, s.lid = 0, s.brow = 1.6, s.look = {.3, -.9},
            s.mouth = Mouth::Ah;
        s.back = {{-182, -426}, 0, Hand::Open, 18}, s.front = {{112, -266}, -18, Hand::Grip, -16};
        break;
    // Hand targets do not follow `crouch`. If it changes, these must be moved by hand.
    case Dir::Down:
        s.squash = .78, s.crouch = 30, s.nod = -8, s.droop = 1, s.fling = -.5, s.lid = .3, s.look = {.3, 1},
            s.mouth = Mouth::Oh, s.head = {6, 6};
        s.back = {{-136, -168}, 10, Hand::Open, -34}, s.front = {{110, -226}, -8, Hand::Grip, -18};
        break;
    }
    return s;
}

} // namespace art
