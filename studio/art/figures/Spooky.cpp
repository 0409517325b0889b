/*
 * Draws two bats as one picture and holds the poses that drive them. Twins borrows the pen and a
 * single pose for both bodies: pose.front is where the ghost's wing reaches, pose.back where the
 * robot's does. draw() paints from back to front, so the order of its calls decides what covers
 * what: the whole ghost first, then the robot, each as legs, wing, costume and head. The soles
 * stand at y 0 and y grows downwards, so heights are negative. spookyHead() uses head() alone,
 * without the bodies.
 */
#include "figures/Spooky.hpp"

namespace art {
namespace {

constexpr Color FUR = hex(0x9A72C7), MUZZLE = hex(0xC6A3E6), WING = hex(0x5E3A94), EAR = hex(0xF08FB0),
    BOX = hex(0xE2A35C), FOLD = hex(0xB9783C), SHEET = hex(0xF8F3FF), CREASE = hex(0x8C7AB0), FOOT = hex(0x4A2C6B),
    TIN = hex(0xC9D3E6), ORANGE = hex(0xFF8A3C), GREEN = hex(0x8EDB4F), RED = hex(0xE8456B), CREAM = hex(0xFFF6E0);

struct Twins {
    Pen& pen;
    const Pose& pose;

    // draw() calls this outside its sunk space, so the soles stay on the ground and a crouch only
    // shortens the legs: with crouch 14 the hips start at -50 instead of -64. A step shifts both
    // feet the same way, 30 by 12, while the hips stay.
    void legs(double x) const {
        const double body = -58 + pose.crouch;
        for (const double side : {-20.0, 24.0}) {
            const double foot = x + side + pose.step * .4;
            pen.part(limb({x + side * .8, body - 6}, {foot, -14}, 0, 26, 24, 22), FUR);
            pen.in(move(foot, 0), [&] { pen.part(blob({{-16, 0, true}, {-18, -14}, {0, -23}, {20, -16},
                {28, 0, true}}), FOOT); });
        }
    }
    // Spread towards the hand that an arm would have there.
    void wing(Point shoulder, const Arm& arm, double side) const {
        // The outline below is 150 long, so this size brings its tip to the hand. At rest the way
        // is (146, -34), about 150 long, which gives a size of about 1.
        const Point way = arm.at - shoulder;
        const double size = length(way) / 150, flap = -pose.fling * 16;
        // Applied from right to left, so the flap happens in the wing's own space. The robot's
        // wing points left, and that turn alone would put it upside down; side -1 mirrors it
        // upright and makes a positive fling lift both tips.
        pen.in(move(shoulder) * turn(degrees(way)) * scale(size, size * side) * turn(flap), [&] {
            pen.part(blob({{-10, -14}, {50, -34}, {88, -64, true}, {112, -50}, {150, -10, true}, {128, 4},
                {116, 34, true}, {92, 24}, {70, 52, true}, {48, 34}, {20, 50}, {-10, 30}}), WING, [&] {
                pen.stroke(line({{86, -60}, {112, -10}, {116, 40}}), pen.inner * .8);
                pen.stroke(line({{86, -60}, {78, 0}, {70, 60}}), pen.inner * .8);
            });
        });
    }
    void ears() const {
        // The mirroring reverses turns too, so droop spreads the ears and perk draws them
        // together. The ears term carries its own side and so tips both the same way: 50 leans
        // them 20 degrees to the left.
        for (double side : {-1.0, 1.0})
            pen.in(move(side * 42 + 4, -30) * scale(side,
                1) * turn(pose.droop * 40 - pose.perk * 12 - side * pose.ears * .4), [&] {
                pen.part(blob({{-26, 12}, {-22, -30}, {2, -66}, {30, -92, true}, {42, -48}, {34, 6}, {8, 24}}), FUR,
                    [&] {
                    pen.patch(blob({{-8, 14}, {-4, -24}, {24, -70, true}, {28, -36}, {22, 6}}), EAR);
                });
            });
    }
    void ghostHead() const {
        pen.part(blob({{0, -60}, {48, -48}, {74, -6}, {76, 46}, {40, 62}, {-40, 62}, {-74, 46}, {-74, -6},
            {-48, -48}}), SHEET);
        // Left out while the pen has its contour set; the patch lies wholly within the sheet, so
        // the silhouette is the same without it.
        if (!pen.contour)
            pen.part(blob({{8, -38}, {46, -28}, {62, 6}, {48, 42}, {8, 54}, {-34, 42}, {-48, 6}, {-32, -28}}), FUR, {},
                {10, 0});
        pen.stroke(line({{-62, 8}, {-56, 4}}), pen.inner * .8, CREASE);
        pen.stroke(line({{-60, 22}, {-54, 20}}), pen.inner * .8, CREASE);
        pen.stroke(line({{-58, -8}, {-51, -10}}), pen.inner * .8, CREASE);
    }
    void robotHead() const {
        pen.part(blob({{-30, -46}, {4, -52}, {40, -46}, {68, -12}, {70, 22}, {48, 48}, {6, 56}, {-42, 48}, {-66, 22},
            {-64, -12}}), FUR, [&] {
            pen.patch(blob({{-40, 70}, {-30, 30}, {8, 20}, {46, 28}, {60, 70}}), MUZZLE);
        });
        // colander helmet with a spring antenna
        pen.rod(line({{4, -66}, {-6, -76}, {14, -82}, {-4, -90}, {12, -96}, {4, -106}}), 9, TIN);
        pen.part(oval(5, -112, 12, 12), GREEN);
        pen.part(blob({{-56, -30, true}, {-46, -60}, {4, -76}, {54, -60}, {64, -30, true}, {30, -40}, {4, -42},
            {-24, -40}}), TIN, [&] {
            // The square of i lowers the outer holes along the curve of the helmet: -54 in the
            // middle, -51.5 beside it, -44 at the ends.
            for (int i = -2; i <= 2; i++) pen.patch(oval(4 + i * 19, -54 + i * i * 2.5, 4, 4), hex(0x6B5C93));
        });
    }
    void head(Point at, bool ghost) const {
        // Both heads share one pose, so the tilt goes into a copy. Their nods differ by 10 in
        // every pose.
        Pose tilted = pose;
        tilted.nod += ghost ? 5 : -5;
        pen.in(neck(tilted, at), [&] {
            // First, so that the head or the sheet covers the roots of the ears.
            ears();
            if (ghost) ghostHead();
            else robotHead();
            face(ghost);
        });
    }
    void face(bool ghost) const {
        eye(pen, {-14, 0, 18, 22, INK, .7, FUR}, pose);
        eye(pen, {34, -1, 16, 21, INK, .7, FUR}, pose);
        // The slopes have opposite signs for the two, which gives them different expressions from
        // the same pose.
        brow(pen, {-18, -30}, 11, pose.brow * 6 + (ghost ? 0 : 4), ghost ? .4 : -.5, WING);
        brow(pen, {36, -31}, 10, pose.brow * 6, ghost ? -.4 : .5, WING);
        pen.part(blob({{4, 16}, {13, 12}, {22, 16}, {18, 24}, {8, 24}}), FOOT, {}, FLAT);
        pen.in(move(11, 34), [&] {
            mouth(pen, pose.mouth, .74);
            // One fang each, on opposite sides of the mouth: left for the ghost, right for the
            // robot.
            if (pose.mouth == Mouth::Grin)
                pen.patch(card({{ghost ? -13.0 : 5.0, 0}, {ghost ? -3.0 : 15.0, -1}, {ghost ? -8.0 : 11.0, 13}}, 2),
                    WHITE);
        });
    }
    void sheet() const {
        pen.part(blob({{30, -176}, {74, -190}, {118, -176}, {136, -100}, {150, -40, true}, {128, -32},
            {112, -46, true}, {92, -30}, {74, -44, true}, {54, -30}, {36, -44, true}, {10, -30}, {14, -100}}), SHEET,
            [&] {
            pen.part(card({{84, -112}, {116, -118}, {121, -88}, {89, -82}}, 3), ORANGE, {}, FLAT);
            pen.stroke(line({{92, -104}, {112, -94}}), 3, CREAM);
            pen.stroke(line({{108, -109}, {97, -88}}), 3, CREAM);
        });
    }
    void box() const {
        pen.part(card({{-134, -176}, {-10, -184}, {-4, -50}, {-136, -46}}, 6), BOX, [&] {
            pen.stroke(line({{-150, -158}, {10, -167}}), pen.inner * .8, FOLD);
            pen.part(oval(-44, -112, 21, 21), CREAM, [&] { pen.stroke(line({{-44, -112}, {-34, -126}}), 4, RED); },
                FLAT);
            constexpr Color buttons[] = {RED, GOLD, GREEN};
            for (int i = 0; i < 3; i++) pen.part(slab(-118, -142 + i * 25, 32, 16, 4), buttons[i], {}, FLAT);
            pen.stroke(line({{-62, -72}, {-50, -80}, {-40, -72}, {-28, -80}}), 4, FOLD);
        });
    }
    void draw() const {
        // Holds everything but the legs, so a crouch lowers the bodies onto feet that stay where
        // they are.
        const Matrix sunk = move(0, pose.crouch);
        legs(74); // the ghost stands behind, the robot before
        pen.in(sunk, [&] {
            // Before the costume, which hides the root of the wing.
            wing({112, -150}, pose.front, 1);
            sheet();
            head({78, -226}, true);
        });
        legs(-70);
        pen.in(sunk, [&] {
            wing({-116, -146}, pose.back, -1);
            box();
            // Up has head.y at -6, so the robot's head is placed 12 lower, at -210.
            head({-66, -222 - pose.head.y * 2}, false); // what one does up, the other does down
        });
    }
};

} // namespace

void spooky(Pen& pen, const Pose& pose) {
    bent(pen, pose, 170, [&] { Twins{pen, pose}.draw(); });
}

// The two offsets cancel out, which keeps the middle at the origin. The robot comes second here as
// well and overlaps the ghost.
void spookyHead(Pen& pen, const Pose& pose) {
    const Twins twins{pen, pose};
    twins.head({46, -10}, true);
    twins.head({-46, 10}, false);
}

// The hands are in the space of the bodies before a crouch sinks them. A case sets only what
// differs from rest; the remaining fields keep the values above or the defaults of Pose.
Pose spookyPose(Dir dir) {
    Pose s;
    s.mouth = Mouth::Grin;
    s.front = {{258, -184}}, s.back = {{-262, -180}};
    switch (dir) {
    case Dir::Idle: break;
    case Dir::Front:
        s.bend = 24, s.step = 30, s.ears = 50, s.fling = .3, s.look = {.9, 0}, s.brow = .5, s.mouth = Mouth::Ee;
        // The wings stretch with the reach: the ghost's grows to about 1.5 times its length, while
        // the robot's folds in to about .7.
        s.front = {{330, -200}}, s.back = {{-180, -60}};
        break;
    case Dir::Back:
        s.bend = -24, s.step = -30, s.turned = true, s.ears = 50, s.fling = .3, s.look = {.9, 0}, s.brow = .5,
            s.mouth = Mouth::Eh;
        s.front = {{178, -64}}, s.back = {{-334, -196}};
        break;
    case Dir::Up:
        s.squash = 1.12, s.perk = 1, s.look = {.2, -.9}, s.brow = 1.2, s.head = {0, -6}, s.mouth = Mouth::Ah;
        s.front = {{232, -306}}, s.back = {{-236, -302}};
        break;
    case Dir::Down:
        s.squash = .78, s.crouch = 14, s.droop = 1, s.look = {.2, .9}, s.head = {0, 8}, s.mouth = Mouth::Oh;
        s.front = {{252, -78}}, s.back = {{-256, -74}};
        break;
    }
    return s;
}

Pose spookyScared(int frame) {
    Pose s = spookyPose(Dir::Down);
    // Built on the Down pose, whose squash, crouch, droop and mouth remain. Frames 0 and 1 stand 4
    // to the left, 2 and 3 as far to the right, so a loop needs a multiple of 4 frames.
    s.shift = {frame / 2 % 2 ? 4.0 : -4.0, 0}, s.pupil = .5, s.look = {0, 0}, s.brow = 1.5, s.sweat = true;
    s.front = {{196, -190}}, s.back = {{-200, -186}};
    return s;
}

} // namespace art
