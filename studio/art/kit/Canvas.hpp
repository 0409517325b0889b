#pragma once
#include <cairo/cairo.h>
#include <cstdint>
#include <filesystem>

namespace art {

// A clear surface and the Cairo context that draws on it.
class Canvas {
public:
    Canvas(int width, int height);
    Canvas(const Canvas&) = delete;
    ~Canvas();

    operator cairo_t*() const { return context; }
    cairo_surface_t* surface() const { return target; }
    int width() const { return cairo_image_surface_get_width(target); }
    int height() const { return cairo_image_surface_get_height(target); }
    // Premultiplied ARGB. Call pixelsChanged() after writing and before drawing again.
    uint32_t* row(int y) const;
    void pixelsChanged() const { cairo_surface_mark_dirty(target); }

    // The box of all that is drawn; empty when nothing is.
    struct Bounds {
        int left, top, right, bottom;
        int width() const { return right - left; }
        int height() const { return bottom - top; }
    };
    Bounds bounds() const;

    void write(const std::filesystem::path& png) const;

private:
    cairo_surface_t* target;
    cairo_t* context;
};

} // namespace art

// Each file in pictures/ is a program that defines only this: it draws its pictures into the assets folder.
void draw(const std::filesystem::path& assets);
