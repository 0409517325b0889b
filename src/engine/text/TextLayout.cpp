#include "engine/text/TextLayout.hpp"

#include "core/Utf16.hpp"

#include <cmath>

using platform::Affine;

namespace {
constexpr int tabStops = 4; // in blanks

// Scripts without blanks between their words may be broken anywhere.
bool endsWord(char32_t character) { return character == ' ' || character == '-' || character >= 0x2E80; }
} // namespace

// Puts letter after letter and remembers where the line may be broken.
struct TextLayout::Writer {
    TextLayout& layout;
    double wrapWidth;
    double x = 0;          // of the pen
    double visible = 0;    // where the last letter that isn't blank ends
    size_t breakAt = 0;    // the first letter behind the last possible break
    double breakWidth = 0; // of the line if it's broken there

    void endLine(size_t next, double width) {
        layout.lines.back().width = width;
        layout.textWidth = std::max(layout.textWidth, width);
        layout.lines.push_back({next, 0});
    }

    void newLine() {
        endLine(layout.letters.size(), visible);
        x = visible = breakWidth = 0;
        breakAt = layout.letters.size();
    }

    void wrap() {
        auto& letters = layout.letters;
        const size_t start = layout.lines.back().first;
        if (breakAt == start) { // a single word fills the line
            breakAt = letters.size();
            breakWidth = visible;
        }
        endLine(breakAt, breakWidth);
        const double moved = breakAt < letters.size() ? letters[breakAt].x : x;
        for (size_t i = breakAt; i < letters.size(); ++i) letters[i].x -= float(moved);
        x -= moved;
        visible = std::max(0.0, visible - moved);
    }

    void put(char32_t character, double advance) {
        const bool blank = character == ' ';
        if (!blank && wrapWidth > 0 && x + advance > wrapWidth && layout.letters.size() > layout.lines.back().first)
            wrap();
        layout.letters.push_back({character, float(x)});
        x += advance;
        if (!blank) visible = x;
        if (!endsWord(character)) return;
        breakAt = layout.letters.size();
        breakWidth = visible;
    }
};

void TextLayout::arrange(const std::string& text, const Style& newStyle, double wrapWidth, bool hasTabStops) {
    style = newStyle;
    letters.clear();
    lines = {{0, 0}};
    textWidth = 0;
    lineHeight = std::ceil(style.font->height() * style.size);
    baseLine = std::round(style.font->ascent() * style.size);
    const auto advance = [&](char32_t character) {
        return std::max(1.0, std::round(style.font->advance(character) * style.size));
    };
    Writer writer{*this, wrapWidth};
    std::string_view rest = text;
    while (!rest.empty()) {
        const char32_t character = Utf16::take(rest);
        if (character == '\n') writer.newLine();
        else if (character == '\t') {
            const double stop = (hasTabStops ? tabStops : 1) * advance(' ');
            if (hasTabStops || writer.x > 0) writer.put(' ', stop - std::fmod(writer.x, stop));
        } else if (character >= ' ') writer.put(character, advance(character));
    }
    lines.back().width = writer.visible;
    textWidth = std::max(textWidth, writer.visible);
}

void TextLayout::align(const std::string& alignment, double boxWidth) {
    const double share = alignment == "center" ? 0.5 : alignment == "right" ? 1 : 0;
    for (Line& line : lines) line.x = std::floor((boxWidth - line.width) * share);
}

void TextLayout::draw(platform::DrawList& list, const platform::Brush& brush, const Affine& place, double resolution,
                      const Paint& paint) const {
    const auto fixed = [&](double pixels) { return int(std::lround(pixels * resolution * 64)); };
    platform::Glyphs& glyphs =
        style.font->glyphs({.size = fixed(style.size), .border = fixed(paint.border), .slanted = style.italic});
    const Affine scaled = place * Affine{1 / resolution, 0, 0, 1 / resolution, paint.shiftX, paint.shiftY};
    // At rest each pixel of a letter is one of the target: nothing must be blurred.
    const auto isOne = [](double number) { return std::abs(number - 1) < 1e-4; };
    const bool atRest = isOne(scaled.a) && isOne(scaled.d) && scaled.b == 0 && scaled.c == 0;
    platform::Brush white = brush;
    white.smooth = !atRest;
    for (size_t row = 0; row < lines.size(); ++row) {
        const size_t end = row + 1 < lines.size() ? lines[row + 1].first : letters.size();
        const double y = std::round((double(row) * lineHeight + baseLine) * resolution);
        for (size_t i = lines[row].first; i < end; ++i) {
            const platform::Glyph& glyph = glyphs[letters[i].character];
            if (!glyph.page) continue;
            const double x = std::round((lines[row].x + letters[i].x) * resolution);
            Affine corner = scaled * Affine{1, 0, 0, 1, x + glyph.left, y + glyph.top};
            if (atRest) corner = {1, 0, 0, 1, std::round(corner.tx), std::round(corner.ty)};
            white.texture = glyph.page;
            list.draw(white, {float(glyph.x), float(glyph.y), float(glyph.width), float(glyph.height)}, corner,
                      paint.tint);
        }
    }
}
