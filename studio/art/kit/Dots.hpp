#pragma once
#include "kit/Canvas.hpp"
#include "kit/Letters.hpp"
#include <string_view>

// Pixel art that is set dot by dot: small pictures written as text, and words.
namespace art {

void block(cairo_t* cr, double x, double y, double width, double height, Color color);
inline void dot(cairo_t* cr, int x, int y, Color color) { block(cr, x, y, 1, 1, color); }

// Which pixels are set.
class Dots {
public:
    Dots(int width, int height)
        : width(width)
        , height(height)
        , set(size_t(width) * height) {}
    // One line a row; a space or a full stop is empty.
    explicit Dots(std::string_view drawing);

    bool at(int x, int y) const { return x >= 0 && y >= 0 && x < width && y < height && set[size_t(y) * width + x]; }
    void put(int x, int y) { set[size_t(y) * width + x] = true; }
    void put(const Dots& other, int x, int y);
    // Twice the size, with corners smoothed.
    Dots doubled() const;

    int width, height;

private:
    std::vector<bool> set;
};

// Letters of the pixel font, two dots thick, `gap` apart.
Dots pixelWord(const std::string& text, int gap);
// Two tones with an outline of one dot and a drop below: needs one dot more on each side and two below.
void write(cairo_t* cr, int x, int y, const Dots& word, const Enamel& enamel);

// Something has broken out of the picture: strips of rows slip sideways, every second frame others.
void slip(const Canvas& canvas, int frame);

} // namespace art
