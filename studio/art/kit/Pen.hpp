#pragma once
#include "kit/Shape.hpp"

namespace art {

using Draw = std::function<void()>;

// How a part is lit and lined.
struct Finish {
    double shade = -1, light = -1; // widths; by default they follow the size of the part
    bool line = true;
    Color ink = INK;
};
constexpr Finish FLAT{0, 0};

// Draws the parts of a figure, twice over: first all of them fat in ink, which makes one closed contour, then each
// with its colour, one shade away from the lamp, one rim of light towards it, and a thin line.
struct Pen {
    cairo_t* cr;
    double outer = 6;   // how far the contour reaches beyond the edge
    double inner = 4.6; // width of the lines inside
    Point lamp{.5, -.85};
    bool contour = false;
    double pixel = 0; // in pixel art the size of a pixel: eyes are then set pixel by pixel
    std::vector<Matrix> places{Matrix{}};
    std::function<Point(Point)> bend = {}; // see `spine`

    void in(const Matrix& place, const Draw& draw);
    Point at(Point p) const;
    Path at(const Path& shape) const;

    // `inside` draws what lies on the part and under its light.
    void part(const Path& shape, Color color, const Draw& inside = {}, Finish finish = {});
    // Markings without a line.
    void patch(const Path& shape, Color color);
    void spots(const std::vector<Point>& places, double rx, double ry, Color color);
    void stroke(const Path& shape, double width, Color color = INK);
    // A thick line that belongs to the silhouette: a strap, a cord, a whisker.
    void rod(const Path& shape, double width, Color color);

private:
    void fillContour(const Path& placed);
};

using Figure = std::function<void(Pen&)>;

// The soles stay planted, the body bends as an arc up to the neck and goes on straight; squashing keeps the volume.
std::function<Point(Point)> spine(double degrees, double squash, double neck);

struct Stance {
    double size = 1;
    bool left = false;  // figures are drawn looking right
    double weight = 1;  // of the lines
    bool gloom = false; // a miss: the lamp goes off
    double pixel = 0;   // pixel art: how many units of the figure make one; lines are one wide, nothing is smoothed
};
// Draws a figure with the point between its soles at (x, y).
void stand(cairo_t* cr, Point at, const Figure& figure, const Stance& stance = {});

} // namespace art
