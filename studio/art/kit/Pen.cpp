/*
 * Turns a figure's shapes into cairo drawing. `stand` sets direction, size and line widths, then
 * calls the figure once for the contour and once for the colours, inside a group painted at the
 * end. Within a figure, `in` stacks the places of nested parts, and `at` takes points through the
 * innermost place and then the bend. Places move points, not cairo's matrix, so a scaled place
 * leaves line widths as they are.
 */
#include "kit/Pen.hpp"
#include <algorithm>
#include <cmath>

namespace art {
namespace {
constexpr Color SHADE = hex(0xBD9ECC); // multiplied
constexpr Color LIGHT = hex(0x2B2520); // dodged, so that dark colours stay dark

// What a copy of the shape, moved by `away`, leaves bare. Expects the clip to be the shape.
void edge(cairo_t* cr, const Path& shape, Point away, Color color, cairo_operator_t how) {
    const Path::Box box = shape.box();
    cairo_save(cr);
    shape.by(move(away)).trace(cr);
    // Even-odd filling covers the rectangle except where the moved copy lies, and the clip cuts
    // that down to a strip: a copy moved by (3, -5) leaves one at the lower left.
    cairo_rectangle(cr, box.low.x - 200, box.low.y - 200, box.width() + 400, box.height() + 400);
    cairo_set_fill_rule(cr, CAIRO_FILL_RULE_EVEN_ODD);
    cairo_set_operator(cr, how);
    setColor(cr, color);
    cairo_fill(cr);
    cairo_restore(cr);
}
// A light of this colour on all that is drawn; edges keep their softness, which MULTIPLY would tint.
void tint(cairo_pattern_t* drawn, Color light) {
    cairo_surface_t* surface = nullptr;
    cairo_pattern_get_surface(drawn, &surface);
    cairo_surface_t* image = cairo_surface_map_to_image(surface, nullptr);
    const int height = cairo_image_surface_get_height(image), stride = cairo_image_surface_get_stride(image);
    const double share[] = {light.b, light.g, light.r, 1};
    unsigned char* data = cairo_image_surface_get_data(image);
    // Little-endian pixels lie in memory as blue, green, red, alpha, hence the order of the
    // shares. Colours are premultiplied, so no share may exceed 1.
    for (int i = 0; i < height * stride; i++) data[i] = (unsigned char)(data[i] * share[i % 4]);
    cairo_surface_mark_dirty(image);
    cairo_surface_unmap_image(surface, image);
}
} // namespace

void Pen::in(const Matrix& place, const Draw& draw) {
    places.push_back(places.back() * place);
    draw();
    places.pop_back();
}
Point Pen::at(Point p) const { return bend ? bend(places.back()(p)) : places.back()(p); }
Path Pen::at(const Path& shape) const {
    return shape.map([this](Point p) { return at(p); });
}

void Pen::fillContour(const Path& placed) {
    placed.trace(cr);
    setColor(cr, INK);
    cairo_set_line_width(cr, outer * 2);
    cairo_stroke_preserve(cr);
    cairo_fill(cr);
}
void Pen::part(const Path& shape, Color color, const Draw& inside, Finish finish) {
    const Path placed = at(shape);
    if (contour) return fillContour(placed);
    // The narrower side decides: at 40 across, the shade is 6 wide and the light 3, its minimum. A
    // width of 0 in `finish` turns that edge off.
    const double size = std::min(placed.box().width(), placed.box().height());
    const double shade = finish.shade < 0 ? std::clamp(size * .15, 3.0, 17.0) : finish.shade;
    const double light = finish.light < 0 ? std::clamp(size * .06, 3.0, 8.0) : finish.light;
    cairo_save(cr);
    placed.trace(cr);
    cairo_clip(cr);
    setColor(cr, color);
    cairo_paint(cr);
    if (inside) inside();
    if (shade > 0) edge(cr, placed, lamp * shade, SHADE, CAIRO_OPERATOR_MULTIPLY);
    if (light > 0) edge(cr, placed, lamp * -light, LIGHT, CAIRO_OPERATOR_COLOR_DODGE);
    cairo_restore(cr);
    if (!finish.line) return;
    // Drawn after the clip is lifted, which would cut away the outer half of the line.
    placed.trace(cr);
    setColor(cr, finish.ink);
    cairo_set_line_width(cr, inner);
    cairo_stroke(cr);
}
void Pen::patch(const Path& shape, Color color) {
    if (contour) return;
    at(shape).trace(cr);
    setColor(cr, color);
    cairo_fill(cr);
}
void Pen::spots(const std::vector<Point>& places, double rx, double ry, Color color) {
    for (const Point p : places) patch(oval(p.x, p.y, rx, ry), color);
}
void Pen::stroke(const Path& shape, double width, Color color) {
    if (contour) return;
    at(shape).trace(cr);
    setColor(cr, color);
    cairo_set_line_width(cr, width);
    cairo_stroke(cr);
}
void Pen::rod(const Path& shape, double width, Color color) {
    at(shape).trace(cr);
    setColor(cr, INK);
    // In colour, ink `inner` wider than the rod lies under a fill `inner` narrower, which leaves a
    // full line on each side: 16.6 under 7.4 for a width of 12.
    cairo_set_line_width(cr, width + (contour ? outer * 2 : inner));
    cairo_stroke(cr);
    stroke(shape, std::max(1.0, width - inner), color);
}

std::function<Point(Point)> spine(double degrees, double squash, double neck) {
    const double angle = radians(degrees), wide = 1 / std::sqrt(squash), top = neck * squash;
    return [=](Point p) -> Point {
        p = {p.x * wide, p.y * squash};
        const double height = -p.y;
        if (std::abs(angle) < 1e-6 || height <= 0) return p;
        // Bending 90 degrees with the neck at 100 gives a radius of 63.7: (0, -100) lands on
        // (63.7, -63.7), and (0, -120) goes 20 further right. A bent spine needs a `neck` other
        // than 0.
        const double radius = top / angle, arc = std::min(height, top) / radius;
        const Point on{radius - (radius - p.x) * std::cos(arc), -(radius - p.x) * std::sin(arc)};
        return height <= top ? on : on + Point{std::sin(arc), -std::cos(arc)} * (height - top);
    };
}

void stand(cairo_t* cr, Point at, const Figure& figure, const Stance& stance) {
    cairo_save(cr);
    cairo_push_group(cr);
    cairo_translate(cr, at.x, at.y);
    const double size = stance.pixel ? stance.size / stance.pixel : stance.size, dot = 1 / size;
    cairo_scale(cr, stance.left ? -size : size, size);
    if (stance.pixel) cairo_set_antialias(cr, CAIRO_ANTIALIAS_NONE);
    cairo_set_line_join(cr, CAIRO_LINE_JOIN_ROUND);
    cairo_set_line_cap(cr, CAIRO_LINE_CAP_ROUND);
    // The figure has to draw the same shapes in both passes, or contour and colours come apart.
    for (const bool contour : {true, false}) {
        Pen pen{cr};
        pen.contour = contour;
        pen.pixel = stance.pixel ? dot : 0;
        pen.outer = stance.pixel ? dot * .9 : pen.outer * stance.weight;
        pen.inner = stance.pixel ? dot * 1.01 : pen.inner * stance.weight;
        figure(pen);
    }
    cairo_pattern_t* drawn = cairo_pop_group(cr);
    if (stance.gloom) tint(drawn, {.66, .62, .95});
    cairo_set_source(cr, drawn);
    cairo_paint(cr);
    cairo_pattern_destroy(drawn);
    cairo_restore(cr);
}

} // namespace art
