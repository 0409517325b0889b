/*
 * Draws the parts that figures share: eyes, brows, mouths, beaks, hands, cuffs and a microphone.
 * Each part is laid out around a local origin or given point and goes to the Pen as filled parts,
 * patches and strokes, later ones on top. neck() and wrist() make the matrices that carry heads
 * and hands to their places, and bent() runs a whole drawing through the spine's curve. eye()
 * picks between pixel, shut and full eyes, and openness() turns a mouth into the amount by which a
 * beak opens.
 */
#include "kit/Parts.hpp"
#include <algorithm>
#include <cmath>

namespace art {
namespace {

// Splits irises into two kinds for both eye styles: light ones get a pupil of INK, dark ones a
// glow in their lower half.
bool light(Color iris) { return iris.sum() > .8; }

// Whole pixels: lash, white behind, iris in front, one gleam.
void pixelEye(Pen& pen, const Eye& e, const Pose& pose) {
    const double unit = pen.pixel;
    const Point middle = pen.at({e.x, e.y}), ahead = pen.at({e.x + 10, e.y});
    // Three cells at least, so that a column remains between the two outer ones. With rx 10 and a
    // unit of 4, 17 / 4 rounds to 4 cells.
    const int width = std::max(3, int(std::lround(e.rx * 1.7 / unit)));
    const int height = std::max(3, int(std::lround(e.ry * 1.7 / unit)));
    // Snaps the edge to the pixel grid after the eye was placed: a middle of 50, unit 4 and width
    // 4 give 10.5, rounded to 11, so 44.
    const double left = std::round(middle.x / unit - width / 2.0) * unit;
    const double top = std::round(middle.y / unit - height / 2.0) * unit;
    // Asks where a point ahead of the eye lands, which also holds for mirrored figures.
    const bool right = ahead.x > middle.x;
    const auto cells = [&](int column, int row, int columns, int rows, Color color) { // from the back of the head
        setColor(pen.cr, color);
        // Mirrors a run of cells within the eye: at width 5, one cell in column 3 moves to 5 - 3 -
        // 1 = 1.
        const int x = right ? column : width - column - columns;
        cairo_rectangle(pen.cr, left + x * unit, top + row * unit, columns * unit, rows * unit);
        cairo_fill(pen.cr);
    };
    // One row half way down stands for each shut expression, since the lines of shutEye() need
    // more room than cells give.
    if (pose.eyes != Eyes::Open || pose.lid >= 1) return cells(0, height / 2, width, 1, INK);
    if (light(e.iris)) {
        cells(0, 0, width, height, WHITE);
        // Starts at column 1, so a white column stays at the back.
        cells(1, 0, width - 1, height, e.iris);
        cells(width - 2, 1, 1, height - 2, INK);
        cells(1, 1, 1, 1, WHITE);
        return cells(-1, 0, width + 1, 1, INK);
    }
    // This block and the next overlap as a cross, which leaves the four corner cells empty.
    cells(0, 1, width, height - 2, INK); // round and dark, with a gleam above and a glow below
    cells(1, 0, width - 2, height, INK);
    // Keeps the lowest row dark. A height of 6 gives a glow in row 4 alone, and heights of 3 or 4
    // give none.
    cells(1, height / 2 + 1, width - 2, height - height / 2 - 2, hex(0x7A45A8));
    cells(width - 1 - width / 3, 1, width / 3, 2, WHITE);
}

// Squeezed > <, happy ^ ^ and dizzy x x are only lines.
void shutEye(Pen& pen, const Eye& e, Eyes eyes) {
    // Turns the point of a squeezed eye by its place: left of x = 24 it points right, otherwise
    // left, so a pair across that line points inward.
    const double side = e.x < 24 ? 1 : -1, rx = e.rx * .9, ry = e.ry;
    // Dark lids need white lines to be seen.
    const Color color = e.lid.sum() < 1.1 ? WHITE : INK;
    const auto draw = [&](const std::vector<Node>& nodes) { pen.stroke(line(nodes), pen.inner * 1.5, color); };
    if (eyes == Eyes::Happy) return draw({{e.x - rx, e.y + ry * .3}, {e.x, e.y - ry * .5}, {e.x + rx, e.y + ry * .3}});
    if (eyes == Eyes::Squeezed)
        return draw(
            {{e.x - rx * side, e.y - ry * .7}, {e.x + rx * side, e.y + 2, true}, {e.x - rx * side, e.y + ry * .8}});
    // Reached by what is neither Happy nor Squeezed; eye() has already dealt with Open.
    draw({{e.x - rx * .8, e.y - ry * .6}, {e.x + rx * .8, e.y + ry * .6}});
    draw({{e.x - rx * .8, e.y + ry * .6}, {e.x + rx * .8, e.y - ry * .6}});
}

void eyeball(Pen& pen, const Eye& e, const Pose& pose, double slant) {
    // The look is a share of the way out: at 1 and rx 20 the iris moves 8.4 sideways.
    const Point at{e.x + pose.look.x * e.rx * .42, e.y + pose.look.y * e.ry * .34};
    const double size = e.pupil * pose.pupil * 1.12, rx = e.rx * size, ry = e.ry * size;
    pen.patch(oval(at.x, at.y, rx, ry), e.iris);
    if (light(e.iris)) pen.patch(oval(at.x, at.y, rx * .62, ry * .62), INK);
    else pen.patch(oval(at.x, at.y + ry * .48, rx * .66, ry * .42), hex(0x7A45A8));
    pen.patch(oval(at.x + rx * .30, at.y - ry * .42, rx * .30, ry * .27), hex(0xFFFFFF));
    pen.patch(oval(at.x - rx * .34, at.y + ry * .42, rx * .15, ry * .13), hex(0xFFFFFF, .8));
    // A slant draws the lid even when it isn't lowered, which gives an open eye an angry or sad
    // edge.
    if (pose.lid <= 0 && slant == 0) return;
    // The edge runs from the eye's top at lid 0 to its bottom at 1. With ry 20, lid .5 and slant
    // .2 it crosses the centre, 4 lower at the front and 4 higher at the back.
    const double edge = e.y - e.ry + e.ry * 2 * pose.lid, tilt = slant * e.ry;
    // The lid reaches beyond the oval on three sides, so its own corners lie outside the eye.
    const double back = e.x - e.rx * 1.5, front = e.x + e.rx * 1.5, above = e.y - e.ry * 1.6;
    pen.patch(card({{back, above}, {front, above}, {front, edge + tilt}, {back, edge - tilt}}, 1), e.lid);
    pen.stroke(line({{front, edge + tilt}, {back, edge - tilt}}), pen.inner);
}

} // namespace

// Takes a copy and scales positions alone, so sharp corners stay sharp. Line widths come from the
// pen and don't grow with it.
std::vector<Node> sized(std::vector<Node> nodes, double size) {
    for (Node& n : nodes) n.x *= size, n.y *= size;
    return nodes;
}

void bent(Pen& pen, const Pose& pose, double neck, const Draw& draw) {
    // The origin before the shift. The bend is measured from here, so shifting a figure moves it
    // along the curve and not the curve with it.
    const Point root = pen.places.back()({0, 0});
    pen.bend = [=, bend = spine(pose.bend, pose.squash, neck)](Point p) { return bend(p - root) + root; };
    pen.in(move(pose.shift), draw);
    // Leaves the pen straight, also when it had a bend before, so calls to this can't be nested.
    pen.bend = {};
}

Matrix neck(const Pose& pose, Point at) {
    const Matrix head = move(at + pose.head);
    // Turning by nod before the mirror equals mirroring a turn by -nod, so the head nods towards
    // its face whichever way it looks.
    return pose.turned ? head * turn(pose.nod) * scale(-1, 1) : head * turn(-pose.nod);
}
// The unit direction from elbow to hand, which wrist() and cuff() take as `along`.
Point forearm(Point shoulder, const Arm& arm) { return unit(arm.at - elbow(shoulder, arm.at, arm.bow * 1.6)); }
Matrix wrist(const Arm& arm, Point along, double side, bool holds) {
    // Makes the x axis run along the forearm. A hand that holds something ignores its own turn,
    // and a side of -1 flips it across the arm.
    return move(arm.at) * turn(degrees(along) + (holds ? 0 : arm.turn)) * scale(1, side);
}

void eye(Pen& pen, const Eye& e, const Pose& pose, double slant) {
    if (pen.contour) return;
    // Comes before the tests for shut eyes, because pixelEye() handles those itself.
    if (pen.pixel > 0) return pixelEye(pen, e, pose);
    if (pose.eyes != Eyes::Open) return shutEye(pen, e, pose.eyes);
    // An open eye whose lid is fully down becomes a single lash line that sags in the middle.
    if (pose.lid >= 1)
        return pen.stroke(line({{e.x - e.rx, e.y}, {e.x, e.y + e.ry * .35}, {e.x + e.rx, e.y}}), pen.inner * 1.3);
    pen.part(
        oval(e.x, e.y, e.rx, e.ry), WHITE, [&] { eyeball(pen, e, pose, slant); }, FLAT);
    const auto lash = [&](double x, double y, bool sharp = false) {
        return Node{e.x + e.rx * x, e.y + e.ry * y, sharp};
    };
    // The lash goes out along the upper arc and back along the lower one. With ry 20 it is 4.8
    // thick in the middle, from 22.4 to 17.6 above the centre, and ends in points.
    pen.patch(blob({lash(-1.04, -.12, true), lash(-.84, -.74), lash(0, -1.12), lash(.84, -.74), lash(1.04, -.12, true),
                    lash(.70, -.62), lash(0, -.88), lash(-.70, -.62)}),
              INK);
}
void brow(Pen& pen, Point at, double width, double lift, double slant, Color color) {
    const double y = at.y - lift;
    // A slant of 1 lowers the left end by 6 and raises the right one by 6; the middle stays.
    pen.stroke(line({{at.x - width, y + slant * 6}, {at.x, y - 5}, {at.x + width, y - slant * 6}}), pen.inner * 1.7,
               color);
}
void sweat(Pen& pen, Point at) {
    pen.part(blob({{at.x, at.y - 21, true}, {at.x + 14, at.y + 9}, {at.x, at.y + 21}, {at.x - 14, at.y + 9}}),
             hex(0x8FE3F2));
}

void mouth(Pen& pen, Mouth mouth, double size) {
    if (pen.contour) return;
    const auto curl = [&](const std::vector<Node>& nodes) { pen.stroke(line(sized(nodes, size)), pen.inner * 1.15); };
    const auto open = [&](const std::vector<Node>& nodes, Point tongue, double radius, bool teeth = true) {
        const Path shape = blob(sized(nodes, size));
        const auto inside = [&] {
            pen.patch(oval(tongue.x * size, tongue.y * size, radius * size * 1.3, radius * size), TONGUE);
            const Path::Box box = shape.box();
            // The teeth start above the mouth, so their upper corners don't show. In a mouth 50
            // high at size 1 they are 22 tall, of which 12 reach into it.
            const double top = box.low.y - 10 * size, height = 10 * size + box.height() * .24;
            if (teeth) pen.patch(slab(box.low.x, top, box.width(), height, 3 * size), WHITE);
        };
        pen.part(shape, MOUTH, inside, FLAT);
    };
    switch (mouth) {
    case Mouth::Smile:
        return curl({{-22, -4}, {-8, 6}, {8, 6}, {24, -8}});
    case Mouth::Oops:
        return curl({{-24, 6}, {-14, -4}, {-4, 6}, {6, -4}, {16, 6}, {26, -3}});
    case Mouth::Grin:
        return open({{-26, -8, true}, {0, -2}, {28, -12, true}, {16, 14}, {-10, 16}}, {4, 16}, 12);
    case Mouth::Ah:
        return open({{-22, -14}, {2, -20}, {26, -14}, {24, 18}, {2, 34}, {-18, 20}}, {2, 28}, 15);
    case Mouth::Ee:
        return open({{-36, -10, true}, {0, -8}, {34, -14, true}, {26, 12}, {0, 18}, {-24, 14}}, {0, 18}, 10);
    case Mouth::Oh:
        return open({{-15, 0}, {0, -14}, {15, 0}, {13, 18}, {0, 25}, {-13, 18}}, {0, 22}, 9, false);
    case Mouth::Eh:
        return open({{-20, -6}, {8, -16}, {32, -14}, {30, 12}, {8, 22}, {-14, 14}}, {8, 20}, 12);
    }
}

double openness(Mouth mouth) {
    switch (mouth) {
    case Mouth::Ah:
        return 1;
    case Mouth::Eh:
        return .74;
    case Mouth::Ee:
        return .62;
    case Mouth::Oh:
        return .5;
    case Mouth::Grin:
        return .3;
    // Smile and Oops count as closed, so beak() draws no throat for them.
    default:
        return 0;
    }
}

void beak(Pen& pen, Mouth mouth, Color color, double size) {
    const double drop = openness(mouth), wide = mouth == Mouth::Oh ? .72 : mouth == Mouth::Ee ? 1.2 : 1;
    const auto node = [&](double x, double y, double falls, bool sharp = false) {
        // `falls` is how far a node sinks when fully open: 42 drops by 42 for Ah and by about 31
        // for Eh.
        return Node{x * size, (y + falls * drop) * size, sharp};
    };
    if (drop > 0) {
        const Path throat = blob({node(-26 * wide, 4, 0), node(0, -4, 0), node(28 * wide, 2, 0),
                                  node(26 * wide, 18, 26), node(4, 30, 42), node(-20 * wide, 20, 26)});
        const Path lower =
            blob({node(-34 * wide, 12, 22), node(-16 * wide, 16, 30), node(4, 20, 36), node(22 * wide, 14, 30),
                  node(40 * wide, 10, 22), node(34 * wide, 60, 42), node(-30 * wide, 60, 42)});
        const auto inside = [&] {
            // The tongue precedes the lower beak, which then covers its lower part.
            pen.patch(oval(3 * size, (26 + 34 * drop) * size, 17 * size * wide, (10 + 8 * drop) * size), TONGUE);
            pen.part(lower, color, {}, FLAT);
        };
        pen.part(throat, MOUTH, inside, FLAT);
    }
    // Drawn last and with fixed nodes, so it hides the top of the throat and keeps its shape while
    // the lower part opens or widens.
    pen.part(
        blob(sized({{-24, 6}, {-16, -18}, {4, -28}, {24, -18}, {30, 4}, {22, 22}, {9, 36, true}, {-4, 22}, {-18, 16}},
                   size)),
        color, {}, {5 * size, 3 * size, true, INK});
    pen.patch(oval(-3 * size, -9 * size, 3 * size, 2 * size, 30), INK);
}

// The wrist is at the origin and the fingers reach along +x, as wrist() sets them. Fist and Grip
// share one shape.
void hand(Pen& pen, Hand hand, Color color, double size) {
    const auto fold = [&](const std::vector<Node>& n) { pen.stroke(line(sized(n, size)), pen.inner * .8); };
    switch (hand) {
    case Hand::Open:
        return pen.part(blob(sized({{-8, -12},
                                    {6, -17},
                                    {11, -36},
                                    {21, -38},
                                    {25, -20, true},
                                    {44, -24},
                                    {50, -15},
                                    {34, -5, true},
                                    {54, -2},
                                    {54, 8},
                                    {34, 9, true},
                                    {44, 19},
                                    {38, 27},
                                    {18, 21},
                                    {-6, 13}},
                                   size)),
                        color);
    case Hand::Point:
        pen.part(blob(sized({{-8, -13},
                             {10, -20},
                             {30, -19},
                             {58, -19},
                             {64, -11},
                             {56, -4},
                             {36, -3, true},
                             {39, 10},
                             {26, 22},
                             {4, 19},
                             {-8, 12}},
                            size)),
                 color);
        return fold({{20, 2}, {34, 0}});
    case Hand::Fist:
    case Hand::Grip:
        pen.part(blob(sized({{-8, -13}, {10, -21}, {31, -18}, {39, 0}, {30, 19}, {8, 21}, {-8, 13}}, size)), color);
        fold({{24, -6}, {37, -5}});
        return fold({{24, 6}, {37, 6}});
    }
}
// Lies in the same frame as hand() but is larger. Spread tips reach x = 102; a grip folds them
// back to 50.
void plume(Pen& pen, Color color, double size, bool grip) {
    const auto fold = [&](const std::vector<Node>& n) { pen.stroke(line(sized(n, size)), pen.inner * .8); };
    if (grip) {
        pen.part(blob(sized({{-10, -16},
                             {12, -24},
                             {36, -22},
                             {46, -12},
                             {40, -5, true},
                             {50, 3},
                             {42, 11, true},
                             {44, 22},
                             {28, 28},
                             {6, 24},
                             {-10, 16}},
                            size)),
                 color);
        fold({{22, -6}, {40, -5}});
        return fold({{22, 9}, {42, 11}});
    }
    pen.part(blob(sized({{-14, -18},
                         {6, -24},
                         {14, -46},
                         {26, -52},
                         {36, -28, true},
                         {74, -42},
                         {86, -36},
                         {66, -12, true},
                         {100, -10},
                         {102, 2},
                         {70, 10, true},
                         {90, 24},
                         {82, 34},
                         {50, 30},
                         {16, 28},
                         {-14, 18}},
                        size)),
             color);
    fold({{42, -16}, {66, -12}});
    fold({{44, 8}, {70, 10}});
}
void cuff(Pen& pen, Point wrist, Point along, double half, Color color) {
    // `along` must have length 1, because the cuff goes 12 back from the wrist and 5 past it. For
    // {1, 0} and half 10, across is {0, -10}, so the cuff is 17 long and 20 wide.
    const Point across = Point{along.y, -along.x} * half, a = wrist - along * 12, b = wrist + along * 5;
    pen.part(card({a - across, b - across, b + across, a + across}, 7), color, {}, {3, 0, true, INK});
}
void microphone(Pen& pen, Color body, Color head, double size) {
    pen.part(
        card({{-6 * size, -8 * size}, {6 * size, -8 * size}, {5 * size, 34 * size}, {-5 * size, 34 * size}}, 4 * size),
        body);
    // Bridges the space between the shaft, which starts at -8, and the head, which ends at -14.
    // The head comes after it and overlaps its upper edge.
    pen.part(slab(-11 * size, -18 * size, 22 * size, 11 * size, 4 * size), GOLD);
    const auto mesh = [&] {
        for (const double slope : {-14.0, 14.0})
            for (int i = -2; i <= 2; i++)
                pen.stroke(line(sized({{i * 9 - slope, -56}, {i * 9 + slope, -12}}, size)), 1.6, hex(0x2B1238, .35));
    };
    pen.part(oval(0, -35 * size, 21 * size, 21 * size), head, mesh);
}

} // namespace art
