#pragma once
#include "kit/Pen.hpp"

// Pixel art: the same figures at a fraction of their size, without antialiasing, with lines of one pixel.
namespace art {

// Draws a figure with the point between its soles at (x, y), `unit` of its units to a pixel.
void standInPixels(cairo_t* cr, Point at, const Figure& figure, bool left = false, double unit = 6);
// Strips of rows slip sideways; `seed` makes every frame another.
void glitch(cairo_surface_t* image, unsigned seed, int most = 3);

} // namespace art
