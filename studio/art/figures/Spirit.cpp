/*
 * Draws a floating mask with ribbons and supplies its pose for each direction. `spirit` sets the
 * height, mirrors the figure when `turned` is set, and paints the ribbons before the head so that
 * they hang behind it. The head alone gets the shift and the nod. `spiritHead` builds its own
 * `Mask` around (0, 0) and leaves the ribbons out, so it can be used by itself.
 */
#include "figures/Spirit.hpp"

namespace art {
namespace {

constexpr Color CHINA = hex(0xFFF1F4), RED = hex(0xFF3D5E), VIOLET = hex(0x7B2FD0), CYAN = hex(0x37E6E0),
    BEAK = hex(0xFFA94D), CROWN = hex(0xFFD34D);
constexpr Finish SOFT{14, 0};

struct Mask {
    Pen& pen;
    const Pose& pose;
    const double open = openness(pose.mouth);

    // Two on each side; they stream with `ears`, stand up with `perk` and spread with `droop`.
    void ribbons(double side) const {
        // `ears` turns both sides the same way, the rest is mirrored by `side`. With `ears` at -52
        // both turn by 52 degrees and stream to the left; full `perk` turns them 78 degrees
        // outwards, one to each side.
        const double swing = -pose.ears - side * (pose.perk * 78 + pose.droop * 34 + pose.fling * 8);
        pen.in(move(side * 86, 0) * turn(swing) * move(side * -86, 0), [&] {
            // The two colours change places from side to side, so each side has one ribbon of
            // each.
            pen.part(blob({{side * 90, -40}, {side * 150, -10}, {side * 170, 70}, {side * 210, 140, true},
                {side * 160, 130}, {side * 120, 60}, {side * 84, 4}}), side < 0 ? VIOLET : RED, {}, SOFT);
            pen.part(blob({{side * 84, -10}, {side * 110, 60}, {side * 104, 130}, {side * 130, 200, true},
                {side * 84, 170}, {side * 76, 90}, {side * 56, 20}}), side < 0 ? RED : VIOLET, {}, SOFT);
        });
    }
    void china() const {
        pen.part(blob({{-60, -100}, {-110, -160}, {-170, -150, true}, {-130, -110}, {-168, -96, true}, {-100, -60}}),
            VIOLET, {}, FLAT);
        pen.part(blob({{0, -120}, {84, -96}, {112, -20}, {84, 70}, {20, 132}, {-50, 100}, {-104, 20}, {-96, -80}}),
            CHINA, [&] {
                pen.patch(card({{-60, -130}, {-44, -70}, {-58, -40}, {-34, -4}, {-46, -6}, {-72, -40}, {-58, -68},
                    {-80, -110}}, 1), INK);
                pen.patch(slab(-96, 30, 40, 12, 1), RED);
                pen.patch(slab(66, 30, 40, 12, 1), CYAN);
            }, SOFT);
    }
    // The pupils are fixed squares, so `look` has no effect on this face.
    void face() const {
        pen.part(card({{-66, -40}, {-6, -20}, {-16, 14}, {-56, 10}}, 4), INK, [&] { pen.patch(slab(-40, -14, 12, 12,
            1), RED); }, FLAT);
        pen.part(card({{84, -42}, {34, -20}, {42, 14}, {76, 8}}, 4), INK, [&] { pen.patch(slab(56, -14, 12, 12, 1),
            RED); }, FLAT);
        // The lower beak appears only when open, at 1 with its tip at (90, 110). The upper one
        // follows and covers the hinge.
        if (open > 0)
            pen.part(card({{0, 50}, {110 - 20 * open, 60 + 50 * open}, {4, 80 + 16 * open}}, 3), BEAK, {}, FLAT);
        pen.part(card({{0, 6}, {30, 6}, {150, 52}, {6, 62}}, 4), BEAK, {}, SOFT);
    }
    void crown() const {
        pen.part(card({{-40, -112}, {-46, -152}, {-18, -132}, {4, -168}, {24, -132}, {52, -150}, {46, -108}}, 1),
            CROWN, {}, FLAT);
    }
};

} // namespace

void spiritHead(Pen& pen, const Pose& pose) {
    const Mask mask{pen, pose};
    mask.china();
    mask.face();
    mask.crown();
}

void spirit(Pen& pen, const Pose& pose) {
    bent(pen, pose, 300, [&] {
        // The mirror is applied before the move, so the mask turns round on the spot. A crouch of
        // 90 lowers its middle from -250 to -160.
        pen.in(move(0, -250 + pose.crouch) * scale(pose.turned ? -1 : 1, 1), [&] {
            const Mask mask{pen, pose};
            mask.ribbons(-1);
            mask.ribbons(1);
            pen.in(move(pose.head) * turn(-pose.nod), [&] { spiritHead(pen, pose); });
        });
    });
}

Pose spiritPose(Dir dir) {
    Pose s;
    switch (dir) {
    case Dir::Idle: break;
    case Dir::Front:
    case Dir::Back: // a mask has no back
        s.turned = dir == Dir::Back;
        // `bend` and `shift` carry their own signs; `nod` and `ears` act inside the mirror and
        // need none. The decimals in 24.0 avoid a narrowing error in the braces.
        s.bend = s.turned ? -20 : 20, s.shift = {s.turned ? -24.0 : 24.0, 0}, s.nod = 14, s.ears = -52,
            s.mouth = Mouth::Ee;
        break;
    case Dir::Up: s.squash = 1.1, s.shift = {0, -26}, s.nod = 34, s.perk = 1, s.mouth = Mouth::Ah; break;
    case Dir::Down: s.squash = .84, s.crouch = 90, s.nod = -20, s.droop = 1, s.mouth = Mouth::Oh; break;
    }
    return s;
}

} // namespace art
