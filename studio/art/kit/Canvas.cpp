/*
 * Wraps a Cairo image surface: creates and frees it, gives access to its pixels, measures what is
 * drawn and saves it as PNG.
 */
#include "kit/Canvas.hpp"
#include <algorithm>
#include <stdexcept>

namespace art {

Canvas::Canvas(int width, int height)
    : target(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height))
    , context(cairo_create(target)) {
    cairo_set_line_join(context, CAIRO_LINE_JOIN_ROUND);
    cairo_set_line_cap(context, CAIRO_LINE_CAP_ROUND);
}

Canvas::~Canvas() {
    cairo_destroy(context);
    cairo_surface_destroy(target);
}

uint32_t* Canvas::row(int y) const {
    // Cairo may hold back drawing, so it must be flushed before the pixels are read. The stride
    // counts bytes, hence the cast after the sum.
    cairo_surface_flush(target);
    return reinterpret_cast<uint32_t*>(cairo_image_surface_get_data(target) +
                                       y * cairo_image_surface_get_stride(target));
}

Canvas::Bounds Canvas::bounds() const {
    // Starts inside out so that the first pixel sets every side. Right and bottom are exclusive: a
    // lone pixel at (3, 5) gives 3, 5, 4, 6.
    Bounds box{width(), height(), 0, 0};
    for (int y = 0; y < height(); y++) {
        const uint32_t* pixels = row(y);
        for (int x = 0; x < width(); x++) {
            if (!pixels[x]) continue;
            box.left = std::min(box.left, x), box.right = std::max(box.right, x + 1);
            box.top = std::min(box.top, y), box.bottom = y + 1;
        }
    }
    // Right is still 0 only if no pixel was found; callers then get zeros, not the inverted box.
    return box.right ? box : Bounds{};
}

void Canvas::write(const std::filesystem::path& png) const {
    std::filesystem::create_directories(png.parent_path());
    const cairo_status_t status = cairo_surface_write_to_png(target, png.c_str());
    if (status) throw std::runtime_error(png.string() + ": " + cairo_status_to_string(status));
}

} // namespace art
