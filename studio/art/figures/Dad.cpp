/*
 * Draws a caped owl who sings into a microphone, and supplies his resting pose and one for each
 * singing direction. dad() and dadInWinter() both draw a Crooner inside bent(); its draw() lays
 * the parts from back to front, so the order of the calls decides what covers what. The clothes
 * hang between two heights, a throat that sinks with pose.crouch and a hem that does not. The
 * hands decide where the cape is spread, and pose.mic which wing holds the microphone. dadHead()
 * works around (0, 0), so it can also be drawn without the body.
 */
#include "figures/Dad.hpp"
#include "figures/Winter.hpp"
#include <algorithm>
#include <cmath>

namespace art {
namespace {

constexpr Color PLUMAGE = hex(0x8E5638), DARK = hex(0x5C2F33), DISC = hex(0xF0BF86), CREAM = hex(0xFFE9C8),
    CAPE = hex(0x39358C), LINING = hex(0xF5A63A), FOLD = hex(0xC26A2B), VEST = hex(0xB8324F), LAPEL = hex(0x8E2244),
    CLAW = hex(0xF5A63A), WOOL = hex(0x2E9460);

// A free wing flies open; one at rest stays under the cape.
bool flung(const Arm& arm) { return arm.hand == Hand::Open || arm.hand == Hand::Point; }

// Made for a single drawing. It only refers to the pen and the pose, so both must outlive it.
struct Crooner {
    Pen& pen;
    const Pose& pose;
    const bool winter = false;
    // Heights are negative above the ground. A crouch of 40 moves the throat from -338 to -298
    // while the hem stays at -46. pose has to be declared before throat, whose initial value reads
    // it.
    const double throat = -338 + pose.crouch, hem = -46;

    // Cloth hangs from the throat and swings.
    Path hang(const Path& cloth) const {
        return cloth.map([this](Point p) {
            // 0 at the throat, 1 at the hem; the square below keeps the upper cloth nearly still.
            // Without a crouch and with fling 1, a point at -192 is halfway and moves by 22 * .25
            // = 5.5, one at the hem by 22.
            const double down = (p.y - throat) / (hem - throat);
            return Point{p.x + pose.fling * 22 * down * down, p.y};
        });
    }

    // The cape's lining behind the body.
    void lining() const {
        pen.part(hang(blob({{-70, throat - 6}, {70, throat - 6}, {104, -200}, {122, hem - 4, true}, {70, hem + 8},
            {20, hem - 6, true}, {-40, hem + 10}, {-100, hem - 4, true}, {-120, -200}})), LINING);
    }
    // The lining under a flung wing, spread like a sail.
    void sail(const Arm& arm, double side) const {
        // At least 150 out, so that a wing held close still spreads the cloth: a hand at x 208
        // gives 166.4, one at -126 gives -150 and not -100.8.
        const double far = side * std::max(150.0, std::abs(arm.at.x) * .8);
        // The free edge runs from just below the hand to the hem. Its middle is pulled 34 towards
        // the body, which makes it curve inwards.
        const Point tip{arm.at.x + side * 4, arm.at.y + 34}, end{far, hem},
            middle = (tip + end) * .5 - Point{side * 34, 0};
        const Path cloth = blob({{side * -10, throat - 14}, {side * 60, throat - 12}, {(arm.at.x + side * 62) / 2,
            (throat + 10 + arm.at.y) / 2 - 16}, {arm.at.x - side * 4, arm.at.y - 12}, {tip.x, tip.y, true},
            {middle.x, middle.y}, {end.x, end.y, true}, {far * .8, hem + 10}, {far * .58, hem - 8, true},
            {far * .3, hem + 8}, {0, hem - 4}});
        pen.part(cloth, LINING, [&] {
            // The folds end about one and two thirds of the way down the free edge, so they follow
            // the hand wherever it goes.
            for (const double t : {.34, .68}) {
                const Point q = tip * (1 - t) + end * t;
                pen.stroke(line({{side * 50, throat + 20}, {(q.x + side * 50) / 2 - side * 6,
                    (q.y + throat + 20) / 2 + 14}, {q.x, q.y}}), pen.inner * .8, FOLD);
            }
        });
    }
    // The closed cape over a resting wing.
    void drape(double side) const {
        const Path cloth = hang(blob({{side * 18, throat - 22}, {side * 70, throat - 8}, {side * 104, throat + 70},
            {side * 128, -180}, {side * 150, hem + 6, true}, {side * 112, hem + 16}, {side * 84, hem, true},
            {side * 58, hem + 12}, {side * 40, hem - 6, true}, {side * 56, -170}, {side * 50, throat + 80}}));
        pen.part(cloth, CAPE, [&] {
            // Fold and golden border go through hang() like the cloth itself, or they would slip
            // off it when it swings.
            pen.stroke(hang(line({{side * 78, throat + 40}, {side * 92, -180}, {side * 84, hem}})), pen.inner * .8);
            pen.stroke(hang(line({{side * 34, throat - 30}, {side * 53, throat + 80}, {side * 59, -170},
                {side * 43, hem}})), 11, GOLD);
        });
    }
    void leg(double x, double foot, double tap) const {
        // A crouch lowers the hip end only. The ankle stays at -22, so the leg gets shorter and
        // the foot keeps its place.
        pen.part(limb({x, -96 + pose.crouch}, {foot, -22}, 0, 50, 42, 26), DARK);
        // Turns the foot about a point 20 behind its origin at ground height, so the heel stays
        // put while the toes move. With tap 0 the two moves simply add up to foot.
        pen.in(move(foot - 20, 0) * turn(-tap) * move(20, 0), [&] {
            pen.part(blob({{-24, -6}, {-16, -26}, {6, -30}, {26, -24}, {44, -14}, {50, 0, true}, {28, -3},
                {22, 0, true}, {6, -3}, {-4, 0, true}, {-20, -2}}), CLAW);
        });
    }
    void waistcoat() const {
        // Hip and throat sink by the same crouch, so the distance between them stays 222.
        const double hip = -116 + pose.crouch;
        const Path body = blob({{-70, throat + 6}, {0, throat - 14}, {70, throat + 6}, {88, throat + 80}, {74, hip},
            {44, hip + 42}, {0, hip + 52}, {-44, hip + 42}, {-74, hip}, {-90, throat + 80}});
        pen.part(body, VEST, [&] { pen.in(move(0, throat), [&] { shirt(); }); });
    }
    // Measured from the throat, which waistcoat() moves to the origin. The opening and the buttons
    // are centred on x 24 and not on 0, as is the clasp of the collar; shift one and the others
    // must follow.
    void shirt() const {
        pen.part(blob({{-20, -30}, {70, -30}, {58, 50}, {24, 124, true}, {-8, 50}}), CREAM, {}, FLAT);
        pen.part(blob({{-30, -30, true}, {-18, -20}, {-2, 50}, {24, 124, true}, {-20, 104}, {-36, 54, true}, {-26, 46},
            {-44, 30, true}}), LAPEL, {}, FLAT);
        pen.part(blob({{80, -30, true}, {66, -20}, {52, 50}, {24, 124, true}, {62, 104}, {76, 54, true}, {68, 46},
            {84, 30, true}}), LAPEL, {}, FLAT);
        pen.stroke(line({{24, 186}, {-10, 208}, {-46, 192}}), 4.5, GOLD);
        pen.patch(oval(-48, 192, 7, 7), GOLD);
        for (const double y : {150.0, 186.0, 220.0}) pen.part(oval(24, y, 7, 7), GOLD, {}, FLAT);
        // Three ruffles 22 apart, each drawn in by 3 at both ends: the first runs from 2 to 46,
        // the last from 8 to 40.
        for (int i = 0; i < 3; i++)
            pen.stroke(line({{2 + i * 3.0, 34 + i * 22.0}, {24, 44 + i * 22.0}, {46 - i * 3.0, 34 + i * 22.0}}),
                pen.inner * .7, hex(0xD9A878));
    }
    void collar() const {
        const Path cloth = blob({{-104, -66, true}, {-70, -44}, {0, -34}, {70, -44}, {106, -66, true}, {92, -10},
            {40, 14}, {24, 34, true}, {0, 16}, {-70, 12}, {-96, -14}});
        pen.part(cloth, CAPE, [&] { pen.stroke(line({{-108, -62}, {-70, -42}, {0, -32}, {70, -42}, {110, -62}}), 9,
            GOLD); });
        for (const double side : {-1.0, 1.0})
            pen.part(blob({{24, 20}, {24 + side * 34, 4}, {24 + side * 38, 36}, {24, 24}}), GOLD, {}, {4, 0});
        pen.part(oval(24, 21, 9, 10), GOLD, {}, {3, 0});
    }
    // An old ribbon microphone.
    void ribbonMicrophone() const {
        pen.part(slab(-6, -10, 12, 52, 5), CAPE);
        pen.part(slab(-21, -66, 42, 56, 18), hex(0xE9E4F2), [&] {
            for (const double y : {-54.0, -44.0, -32.0, -22.0})
                pen.stroke(line({{-30, y}, {30, y}}), 3.4, hex(0x6B5C93));
            pen.patch(slab(-5, -70, 10, 70, 1), GOLD);
        });
    }
    void wing(const Arm& arm, double side, bool holds) const {
        const Point shoulder{side * 62, throat + 34}, along = forearm(shoulder, arm);
        pen.part(limb(shoulder, arm.at, arm.bow, 52, 50, 36), PLUMAGE);
        // Laid down before the plume, so that the feathers close over the handle.
        if (holds) pen.in(move(arm.at + along * 20) * turn(arm.turn), [&] { ribbonMicrophone(); });
        // The last argument is false only for a wing that is flung open and holds nothing.
        pen.in(wrist(arm, along, side, holds), [&] { plume(pen, PLUMAGE, holds ? .9 : 1.1, holds || !flung(arm)); });
    }
    void head() const {
        // The scarf comes before the head, which covers its upper edge, and stays outside neck(),
        // while the hat below is drawn inside and moves with the head.
        if (winter) pen.in(move(6, throat + 4) * scale(1.36, 1.2), [&] { scarf(pen, WOOL); });
        pen.in(neck(pose, {6, throat - 88}), [&] {
            dadHead(pen, pose);
            if (winter) pen.in(move(8, -80) * turn(-8) * scale(.9, .8), [&] { bobbleHat(pen, WOOL); });
        });
    }
    void draw() const {
        // Left out only when both wings are flung, for then the two sails take its place.
        if (!flung(pose.back) || !flung(pose.front)) lining();
        if (flung(pose.back)) sail(pose.back, -1);
        if (flung(pose.front)) sail(pose.front, 1);
        leg(-34, -34 - pose.step * .3, 0);
        leg(40, 40 + pose.step, pose.tap);
        waistcoat();
        // A negative mic gives the microphone to the back wing. The front wing then goes below
        // collar and head, and the back wing is drawn last, so that the microphone lies over them.
        // Otherwise the front wing comes last, and the back one is either flung or hidden by the
        // closed cape.
        if (pose.mic < 0) wing(pose.front, 1, false);
        else if (flung(pose.back)) wing(pose.back, -1, false);
        else drape(-1);
        pen.in(move(0, throat), [&] { collar(); });
        head();
        if (pose.mic < 0) wing(pose.back, -1, true);
        else wing(pose.front, 1, true);
    }
};

// Brow and ear tuft are one long feather from the beak over the eye and out; it speaks like an eyebrow.
void browFeather(Pen& pen, const Pose& pose, double side) {
    // The right feather is the left one mirrored about x 20 and narrowed to .86: a point at x -94
    // lands at 20 + 114 * .86, about 118.
    const double lift = pose.brow * 10, wide = side > 0 ? -.86 : 1;
    // Turns the tuft about (-84, -62) before the mirroring. Perk and droop therefore move both
    // tufts symmetrically, while the ears term, whose sign changes with the side, sweeps both the
    // same way across the picture.
    const Matrix swing = move(-84, -62) * turn(pose.perk * 24 - pose.droop * 44 + side * pose.ears * .5) * move(84, 62);
    const auto root = [&](double x, double y, bool sharp = false) { return Node{20 + (x - 20) * wide, y, sharp}; };
    const auto tuft = [&](double x, double y, bool sharp = false) { const Point p = swing({x, y});
        return root(p.x, p.y, sharp); };
    // Only tuft points turn; root points stay on the skull and follow the brow's lift instead.
    pen.part(blob({root(20, 10, true), root(-16, -18 - lift * .6), root(-58, -34 - lift), root(-94, -42), tuft(-122,
        -62), tuft(-146, -94, true), tuft(-129, -94, true), tuft(-138, -142, true), tuft(-102, -106), root(-60,
        -72 - lift), root(-18, -44 - lift), root(20, -18, true)}), DARK, {}, {5, 3});
}

} // namespace

void dad(Pen& pen, const Pose& pose) {
    bent(pen, pose, 350, [&] { Crooner{pen, pose}.draw(); });
}
void dadInWinter(Pen& pen, const Pose& pose) {
    bent(pen, pose, 350, [&] { Crooner{pen, pose, true}.draw(); });
}

void dadHead(Pen& pen, const Pose& pose) {
    const Path skull = blob({{0, -84}, {58, -74}, {102, -34}, {110, 14}, {122, 34, true}, {100, 42}, {106, 60, true},
        {76, 66}, {6, 88}, {-74, 70}, {-110, 64, true}, {-104, 44}, {-128, 34, true}, {-116, 12}, {-106, -36},
        {-56, -74}});
    pen.part(skull, PLUMAGE, [&] {
        for (const double x : {-34.0, -12.0, 10.0, 32.0, 54.0}) {
            // Outer strokes start lower and lean towards x 10, following the round crown: the one
            // at x -34 runs from y -83.2 to (-29.6, -61.6).
            const double off = std::abs(x - 10);
            pen.stroke(line({{x, -92 + off * .2}, {x + (10 - x) * .1, -66 + off * .1}}), pen.inner * 1.3, DARK);
        }
        pen.patch(oval(-34, 8, 70, 62), DISC);
        pen.patch(oval(66, 6, 50, 60), DISC);
        pen.patch(blob({{-34, 54}, {18, 16}, {74, 54}, {56, 104}, {-20, 104}}), CREAM);
    });
    eye(pen, {-30, 0, 34, 34, hex(0xFFA91F), .74, DISC}, pose, .16);
    eye(pen, {66, -2, 28, 33, hex(0xFFA91F), .74, DISC}, pose, -.16);
    // After the eyes, so that the feathers overlap their upper edges.
    browFeather(pen, pose, 1);
    browFeather(pen, pose, -1);
    pen.in(move(20, 26), [&] { beak(pen, pose.mouth, GOLD, .96); });
    if (pose.sweat) sweat(pen, {-104, -45});
}

Pose dadPose(Dir dir) {
    // The resting pose comes first, and a case changes only what differs from it; whatever it does
    // not name keeps the resting value.
    Pose s;
    s.front = {{104, -262}, -14, Hand::Grip, -16};
    s.back = {{-100, -200}, 0, Hand::Fist, 10};
    s.lid = .26, s.bend = 2;
    switch (dir) {
    case Dir::Idle: break;
    case Dir::Front:
        // The front wing is flung here, so mic -1 hands the microphone to the back wing, which
        // reaches across the body to x 30.
        s.bend = 22, s.step = 44, s.mic = -1, s.ears = 60, s.mouth = Mouth::Ee, s.look = {.9, 0}, s.lid = .12,
            s.nod = 6;
        s.front = {{208, -320}, 0, Hand::Open, -12}, s.back = {{30, -240}, 20, Hand::Grip, 20};
        break;
    case Dir::Back:
        s.bend = -22, s.turned = true, s.ears = 60, s.mouth = Mouth::Eh, s.look = {.9, 0}, s.lid = .12, s.nod = 6;
        s.back = {{-208, -320}, 0, Hand::Open, 12}, s.front = {{-10, -240}, -20, Hand::Grip, -20};
        break;
    case Dir::Up:
        s.squash = 1.07, s.nod = 16, s.perk = 1, s.mouth = Mouth::Ah, s.look = {.3, -.8}, s.lid = 0, s.brow = 1;
        s.back = {{-176, -470}, 0, Hand::Open, 16}, s.front = {{112, -262}, -20, Hand::Grip, -16};
        break;
    case Dir::Down:
        // Crouch brings throat and hips down by 40 while feet and hem stay. The back hand is low
        // but still open, so its sail is spread, at the least width of 150.
        s.squash = .78, s.crouch = 40, s.nod = -6, s.droop = 1, s.mouth = Mouth::Oh, s.look = {.3, 1}, s.lid = .3,
            s.step = 24, s.head = {4, 10};
        s.back = {{-126, -150}, 10, Hand::Open, -34}, s.front = {{108, -226}, -10, Hand::Grip, -16};
        break;
    }
    return s;
}

} // namespace art
