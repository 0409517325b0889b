/*
 * Draws a figure with hard-edged pixels straight onto the target, in the same two passes as
 * `stand`, and separately disturbs the rows of a finished image. `glitch` edits 32-bit pixels in
 * memory, so it flushes cairo's drawing first and marks the surface dirty afterwards.
 */
#include "kit/Pixels.hpp"
#include <algorithm>
#include <random>

namespace art {

void standInPixels(cairo_t* cr, Point at, const Figure& figure, bool left, double unit) {
    cairo_save(cr);
    cairo_set_antialias(cr, CAIRO_ANTIALIAS_NONE);
    cairo_translate(cr, at.x, at.y);
    cairo_scale(cr, (left ? -1 : 1) / unit, 1 / unit);
    cairo_set_line_join(cr, CAIRO_LINE_JOIN_ROUND);
    for (const bool contour : {true, false}) {
        Pen pen{cr};
        pen.contour = contour;
        pen.pixel = unit;
        pen.outer = unit * .9;
        pen.inner = unit * 1.01;
        figure(pen);
    }
    cairo_restore(cr);
}

void glitch(cairo_surface_t* image, unsigned seed, int most) {
    std::minstd_rand random(seed);
    const auto below = [&](int n) { return int(random() % unsigned(n)); };
    cairo_surface_flush(image);
    const int width = cairo_image_surface_get_width(image), height = cairo_image_surface_get_height(image);
    auto* pixels = reinterpret_cast<unsigned*>(cairo_image_surface_get_data(image));
    const int stride = cairo_image_surface_get_stride(image) / 4;
    for (int y = 0; y < height;) {
        // Strips are 2 to 8 rows high; about two in three stay put.
        const int strip = 2 + below(7), slip = below(3) ? 0 : below(2 * most + 1) - most;
        for (const int end = std::min(height, y + strip); y < end; y++) {
            unsigned* row = pixels + y * stride;
            // Rotating left by 97 of 100 pixels is a slip of 3 to the right. `most` must not
            // exceed the width.
            std::rotate(row, row + (slip + width) % width, row + width);
        }
    }
    cairo_surface_mark_dirty(image);
}

} // namespace art
