#pragma once
#include <cairo/cairo.h>
#include <functional>
#include <vector>

// Points, colours and closed smooth shapes: what everything in the studio is drawn from.
namespace art {

struct Point {
    double x = 0, y = 0;
};
inline Point operator+(Point a, Point b) { return {a.x + b.x, a.y + b.y}; }
inline Point operator-(Point a, Point b) { return {a.x - b.x, a.y - b.y}; }
inline Point operator*(Point a, double k) { return {a.x * k, a.y * k}; }
double length(Point a);
Point unit(Point a);
double radians(double degrees);
double degrees(Point direction);

struct Color {
    double r = 0, g = 0, b = 0, a = 1;
    double sum() const { return r + g + b; }
};
constexpr Color hex(unsigned rgb, double alpha = 1) {
    return {((rgb >> 16) & 255) / 255.0, ((rgb >> 8) & 255) / 255.0, (rgb & 255) / 255.0, alpha};
}
Color mix(Color a, Color b, double t);
void setColor(cairo_t* cr, Color c);

constexpr Color INK = hex(0x2B1238); // every outline, and the darkest dark
constexpr Color WHITE = hex(0xFFFBF0);
constexpr Color GOLD = hex(0xFFC93C);
constexpr Color MINT = hex(0x3CCFB8);
constexpr Color MOUTH = hex(0x7A1436);
constexpr Color TONGUE = hex(0xFF7F7A);
constexpr Color BLUSH = hex(0xFF9478, .8);

struct Matrix {
    double a = 1, b = 0, c = 0, d = 1, e = 0, f = 0;
    bool operator==(const Matrix&) const = default;
    Point operator()(Point p) const { return {a * p.x + c * p.y + e, b * p.x + d * p.y + f}; }
    Matrix operator*(const Matrix& o) const;
};
Matrix move(double x, double y);
inline Matrix move(Point p) { return move(p.x, p.y); }
Matrix turn(double degrees);
Matrix scale(double x, double y);

struct Path {
    struct Segment {
        Point control1, control2, end;
    };
    struct Outline {
        Point start;
        std::vector<Segment> segments;
        bool closed;
    };
    struct Box {
        Point low, high;
        double width() const { return high.x - low.x; }
        double height() const { return high.y - low.y; }
    };
    std::vector<Outline> outlines;

    Path map(const std::function<Point(Point)>& f) const;
    Path by(const Matrix& m) const;
    Path& operator+=(const Path& o);
    Box box() const; // of the nodes, which stand at the extremes of a well made shape
    void trace(cairo_t* cr) const;
};

// A node of a smooth curve; sharp ones are corners.
struct Node {
    double x, y;
    bool sharp = false;
};
// A corner of a polygon with the radius that rounds it.
struct Corner {
    double x, y, radius;
};

// A smooth curve through nodes; `tension` is the length of the handles as a share of the way to the neighbour.
Path curve(const std::vector<Node>& nodes, bool closed, double tension = .37);
inline Path blob(const std::vector<Node>& nodes) { return curve(nodes, true); }
inline Path line(const std::vector<Node>& nodes) { return curve(nodes, false); }
Path oval(double x, double y, double rx, double ry, double degrees = 0);
Path cut(const std::vector<Corner>& corners);
Path card(const std::vector<Point>& corners, double radius);
Path slab(double x, double y, double width, double height, double radius);

// The middle of a limb from a to b: `bow` pushes it to the left of the way.
Point elbow(Point a, Point b, double bow);
// A tapered arm or leg, with its widths at the start, the middle and the end.
Path limb(Point a, Point b, double bow, double start, double middle, double end);

void fill(cairo_t* cr, const Path& path, Color color);
void stroke(cairo_t* cr, const Path& path, double width, Color color);

} // namespace art
