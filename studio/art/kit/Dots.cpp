/*
 * Turns letters and text drawings into small bitmaps and paints them on cairo one unit square per
 * dot. A word goes through glyph(), which thickens each letter, pixelWord(), which joins them, and
 * write(), which adds ink and tones. Reading outside a bitmap gives an empty dot, but setting one
 * isn't checked, so a bitmap must be large enough beforehand. slip() stands apart and shifts the
 * rows of a finished canvas.
 */
#include "kit/Dots.hpp"
#include <algorithm>
#include <cmath>
#include <random>

namespace art {
namespace {

Dots glyph(char letter) {
    constexpr int em = 16;
    const Canvas canvas(em * 2, em * 2);
    cairo_set_antialias(canvas, CAIRO_ANTIALIAS_NONE);
    const std::string text(1, letter);
    letters(text, em, DOTS).by(move(std::round(advance(text, em, DOTS) / 2), em)).trace(canvas);
    cairo_fill(canvas);

    const Canvas::Bounds box = canvas.bounds();
    // The extra column takes the second copy of each dot, set one place to the right, so a stem of
    // one dot becomes two thick.
    Dots dots(box.width() + 1, em + 2);
    for (int y = 0; y < em + 2; y++)
        for (int x = box.left; x < box.right; x++)
            if (canvas.row(y)[x]) dots.put(x - box.left, y), dots.put(x - box.left + 1, y);
    return dots;
}

} // namespace

void block(cairo_t* cr, double x, double y, double width, double height, Color color) {
    setColor(cr, color);
    cairo_rectangle(cr, x, y, width, height);
    cairo_fill(cr);
}

Dots::Dots(std::string_view drawing)
    : Dots(int(drawing.find('\n')), int(std::count(drawing.begin(), drawing.end(), '\n'))) {
    for (int y = 0; y < height; y++)
        for (int x = 0; x < width; x++) {
            // A row takes width + 1 characters with its line break, so rows must be equally long
            // and the last needs its break too. With a width of 2, dot (1, 1) is character 1 * 3 +
            // 1 = 4.
            const char c = drawing[size_t(y) * (width + 1) + x];
            if (c != ' ' && c != '.') put(x, y);
        }
}

void Dots::put(const Dots& other, int left, int top) {
    for (int y = 0; y < other.height; y++)
        for (int x = 0; x < other.width; x++)
            if (other.at(x, y)) put(left + x, top + y);
}

Dots Dots::doubled() const {
    Dots result(width * 2, height * 2);
    for (int y = 0; y < height * 2; y++)
        for (int x = 0; x < width * 2; x++) {
            const int cx = x / 2, cy = y / 2, sideways = x % 2 ? 1 : -1, upward = y % 2 ? 1 : -1;
            // Where the neighbours on a quarter's two sides agree with each other and not with those across, it is
            // theirs.
            const bool beside = at(cx + sideways, cy), above = at(cx, cy + upward);
            // An empty dot with set neighbours left and above and empty ones right and below gets
            // its upper left quarter set. A lone dot keeps all four.
            const bool corner = beside == above && beside != at(cx - sideways, cy) && above != at(cx, cy - upward);
            if (corner ? beside : at(cx, cy)) result.put(x, y);
        }
    return result;
}

Dots pixelWord(const std::string& text, int gap) {
    std::vector<Dots> glyphs;
    // Cancels the gap counted after the last letter: widths 8 and 6 with a gap of 1 give -1 + 9 +
    // 7 = 15.
    int width = -gap;
    for (const char letter : text) {
        glyphs.push_back(glyph(letter));
        width += glyphs.back().width + gap;
    }
    Dots word(width, glyphs[0].height);
    int x = 0;
    for (const Dots& letter : glyphs) {
        word.put(letter, x, 0);
        x += letter.width + gap;
    }
    return word;
}

void write(cairo_t* cr, int left, int top, const Dots& word, const Enamel& enamel) {
    int first = word.height, last = 0;
    for (int y = 0; y < word.height; y++)
        for (int x = 0; x < word.width; x++)
            if (word.at(x, y)) first = std::min(first, y), last = y;
    for (int y = -1; y <= word.height + 1; y++)
        for (int x = -1; x <= word.width; x++) {
            bool near = false;
            // Looking two rows up and one down makes a dot ink one row above itself and two below,
            // which is the drop.
            for (int dy = -2; dy <= 1; dy++)
                for (int dx = -1; dx <= 1; dx++) near |= word.at(x + dx, y + dy);
            if (near) dot(cr, left + x, top + y, enamel.ink);
        }
    for (int y = 0; y < word.height; y++)
        for (int x = 0; x < word.width; x++) {
            if (!word.at(x, y)) continue;
            const bool rim = y == first;
            dot(cr, left + x, top + y, rim ? WHITE : (y - first) * 2 <= last - first ? enamel.top : enamel.base);
        }
}

void slip(const Canvas& canvas, int frame) {
    // Halving the frame gives frames 0 and 1 the same seed, so a pair slips alike and repeated
    // runs match.
    std::minstd_rand random(frame / 2 + 1);
    const auto below = [&](int n) { return int(random() % unsigned(n)); };
    constexpr int most = 3;
    for (int y = 0; y < canvas.height();) {
        const int strip = 2 + below(7), right = below(3) ? 0 : below(2 * most + 1) - most;
        for (const int end = std::min(canvas.height(), y + strip); y < end; y++) {
            uint32_t* row = canvas.row(y);
            if (right > 0) std::rotate(row, row + canvas.width() - right, row + canvas.width());
            else std::rotate(row, row - right, row + canvas.width());
        }
    }
    canvas.pixelsChanged();
}

} // namespace art
