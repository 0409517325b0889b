/*
 * Builds shapes out of cubic curves and paints them with cairo. Smooth nodes, rounded corners and
 * ovals all end as a Path, whose outlines can be mapped into a copy, joined to others and sent to
 * cairo by trace, which fill and stroke call first. The makers lean on each other: slab gives its
 * corners to card, card limits the radii for cut, and limb computes nodes for a closed curve.
 * Nothing is kept between calls, and y grows downwards.
 */
#include "kit/Shape.hpp"
#include <algorithm>
#include <cmath>
#include <numbers>

namespace art {

double length(Point a) { return std::hypot(a.x, a.y); }
Point unit(Point a) {
    const double l = length(a);
    // Below 1e-9 there is no direction to speak of; zero comes back instead of a division by zero.
    return l > 1e-9 ? a * (1 / l) : Point{};
}
double radians(double degrees) { return degrees * std::numbers::pi / 180; }
double degrees(Point direction) { return std::atan2(direction.y, direction.x) * 180 / std::numbers::pi; }

Color mix(Color a, Color b, double t) {
    return {std::lerp(a.r, b.r, t), std::lerp(a.g, b.g, t), std::lerp(a.b, b.b, t), std::lerp(a.a, b.a, t)};
}
void setColor(cairo_t* cr, Color c) { cairo_set_source_rgba(cr, c.r, c.g, c.b, c.a); }

// The right-hand matrix acts first: move(x, y) * turn(d) turns about the origin and then moves.
Matrix Matrix::operator*(const Matrix& o) const {
    return {a * o.a + c * o.b, b * o.a + d * o.b,     a * o.c + c * o.d,
            b * o.c + d * o.d, a * o.e + c * o.f + e, b * o.e + d * o.f + f};
}
Matrix move(double x, double y) { return {1, 0, 0, 1, x, y}; }
Matrix turn(double degrees) {
    const double c = std::cos(radians(degrees)), s = std::sin(radians(degrees));
    return {c, s, -s, c, 0, 0};
}
Matrix scale(double x, double y) { return {x, 0, 0, y, 0, 0}; }

// Handles are mapped like nodes. That is exact for a Matrix, but only close for a function that
// bends space.
Path Path::map(const std::function<Point(Point)>& f) const {
    Path mapped = *this;
    for (Outline& o : mapped.outlines) {
        o.start = f(o.start);
        for (Segment& s : o.segments) s = {f(s.control1), f(s.control2), f(s.end)};
    }
    return mapped;
}
Path Path::by(const Matrix& m) const { return map(m); }
Path& Path::operator+=(const Path& o) {
    outlines.insert(outlines.end(), o.outlines.begin(), o.outlines.end());
    return *this;
}
Path::Box Path::box() const {
    // Starts inside out so that the first point sets both corners; a path without outlines keeps
    // this and has a width of -2e9.
    Box box{{1e9, 1e9}, {-1e9, -1e9}};
    const auto add = [&](Point p) {
        box.low = {std::min(box.low.x, p.x), std::min(box.low.y, p.y)};
        box.high = {std::max(box.high.x, p.x), std::max(box.high.y, p.y)};
    };
    for (const Outline& o : outlines) {
        add(o.start);
        for (const Segment& s : o.segments) add(s.end);
    }
    return box;
}
void Path::trace(cairo_t* cr) const {
    cairo_new_path(cr);
    for (const Outline& o : outlines) {
        cairo_move_to(cr, o.start.x, o.start.y);
        for (const Segment& s : o.segments)
            cairo_curve_to(cr, s.control1.x, s.control1.y, s.control2.x, s.control2.y, s.end.x, s.end.y);
        if (o.closed) cairo_close_path(cr);
    }
}

Path curve(const std::vector<Node>& nodes, bool closed, double tension) {
    const int count = int(nodes.size());
    // Indices wrap round: -1 is the last node and count the first. There must be at least one
    // node.
    const auto at = [&](int i) { return Point{nodes[(i + count) % count].x, nodes[(i + count) % count].y}; };
    const auto direction = [&](int i) {
        const bool end = !closed && (i == 0 || i == count - 1);
        // A smooth node's tangent runs parallel to the line between its neighbours. Corners and
        // open ends get zero, which lays the handle on the node.
        return end || nodes[i % count].sharp ? Point{} : unit(at(i + 1) - at(i - 1));
    };
    Path::Outline outline{at(0), {}, closed};
    for (int i = 0; i < (closed ? count : count - 1); i++) {
        const double handle = length(at(i + 1) - at(i)) * tension;
        outline.segments.push_back({at(i) + direction(i) * handle, at(i + 1) - direction(i + 1) * handle, at(i + 1)});
    }
    return {{outline}};
}
Path oval(double x, double y, double rx, double ry, double degrees) {
    constexpr double k = .5523;
    const Path::Outline outline{{rx, 0},
                                {{{rx, ry * k}, {rx * k, ry}, {0, ry}},
                                 {{-rx * k, ry}, {-rx, ry * k}, {-rx, 0}},
                                 {{-rx, -ry * k}, {-rx * k, -ry}, {0, -ry}},
                                 {{rx * k, -ry}, {rx, -ry * k}, {rx, 0}}},
                                true};
    return Path{{outline}}.by(move(x, y) * turn(degrees));
}
Path cut(const std::vector<Corner>& corners) {
    const size_t count = corners.size();
    Path::Outline outline{{}, {}, true};
    for (size_t i = 0; i < count; i++) {
        const auto at = [&](size_t k) { return Point{corners[k % count].x, corners[k % count].y}; };
        const Point before = at(i + count - 1), here = at(i), after = at(i + 1);
        // The radius is measured along the edges, so the radii of two neighbours must fit together
        // into the edge between them.
        const Point in = here + unit(before - here) * corners[i].radius;
        const Point out = here + unit(after - here) * corners[i].radius;
        // A straight edge is a curve with its handles on its ends. The edge before the first
        // corner is left to the closing of the outline.
        if (i == 0) outline.start = in;
        else outline.segments.push_back({outline.segments.back().end, in, in});
        outline.segments.push_back({in + (here - in) * .58, out + (here - out) * .58, out});
    }
    return {{outline}};
}
Path card(const std::vector<Point>& corners, double radius) {
    const size_t count = corners.size();
    std::vector<Corner> rounded;
    for (size_t i = 0; i < count; i++) {
        const double before = length(corners[(i + count - 1) % count] - corners[i]);
        const double after = length(corners[(i + 1) % count] - corners[i]);
        // Half the shorter edge is the limit, so that neighbouring roundings at most meet: a slab
        // 6 wide with radius 8 gets 3.
        rounded.push_back({corners[i].x, corners[i].y, std::min({radius, before / 2, after / 2})});
    }
    return cut(rounded);
}
Path slab(double x, double y, double width, double height, double radius) {
    return card({{x, y}, {x + width, y}, {x + width, y + height}, {x, y + height}}, radius);
}

Point elbow(Point a, Point b, double bow) {
    const Point d = unit(b - a);
    return (a + b) * .5 + Point{d.y, -d.x} * bow;
}
Path limb(Point a, Point b, double bow, double start, double middle, double end) {
    // At its middle the parabola is half control and a quarter of each end. From (0, 0) to (100,
    // 0) with bow 10, the elbow is (50, -10) and the control (50, -20).
    const Point control = elbow(a, b, bow) * 2 - (a + b) * .5; // of the parabola through the elbow
    const double widths[] = {start / 2, middle / 2, end / 2};
    std::vector<Node> nodes, back;
    for (int i = 0; i < 3; i++) {
        const double t = i / 2.0, u = 1 - t, w = widths[i];
        const Point p = a * (u * u) + control * (2 * u * t) + b * (t * t);
        const Point along = unit((control - a) * u + (b - control) * t), aside{along.y, -along.x};
        const auto node = [](Point q) { return Node{q.x, q.y}; };
        // The caps reach .8 of the half width beyond both ends, which rounds them.
        if (i == 0) nodes.push_back(node(p - along * (w * .8)));
        nodes.push_back(node(p + aside * w));
        back.push_back(node(p - aside * w));
        if (i == 2) nodes.push_back(node(p + along * (w * .8)));
    }
    // The far side is appended backwards; in its own order the outline would cross itself.
    nodes.insert(nodes.end(), back.rbegin(), back.rend());
    return blob(nodes);
}

void fill(cairo_t* cr, const Path& path, Color color) {
    path.trace(cr);
    setColor(cr, color);
    cairo_fill(cr);
}
void stroke(cairo_t* cr, const Path& path, double width, Color color) {
    path.trace(cr);
    setColor(cr, color);
    cairo_set_line_width(cr, width);
    cairo_stroke(cr);
}

} // namespace art
