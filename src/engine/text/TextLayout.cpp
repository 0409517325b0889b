/*
 * Breaks a text into lines of placed letters and draws them. arrange feeds the characters to a
 * Writer, which appends to letters and lines; a line knows only the index of its first letter and
 * reaches up to the first one of the next line. arrange must come before the rest, since it sets
 * the font and makes the first line. align then shifts whole lines, and placeOf, letterAt and draw
 * add that shift to the letters' own x.
 */
#include "engine/text/TextLayout.hpp"

#include "core/Utf16.hpp"

#include <cmath>

using platform::Affine;

namespace {
constexpr int tabStops = 4; // in blanks

// Scripts without blanks between their words may be broken anywhere.
bool endsWord(char32_t character) { return character == ' ' || character == '-' || character >= 0x2E80; }

// What of a letter's box, and of its picture, lies inside of the clip. False when nothing does.
bool cut(platform::Rect& box, platform::Rect& source, const platform::Rect& clip, double resolution) {
    // Edges are rounded to whole target pixels, as the letters are, so a letter is cut between
    // pixels. A box at 5 of width 10 and a clip from 8 to 12, at resolution 1, give left 3 and
    // right 7: the box becomes 8 with width 4.
    const auto edge = [&](float place) { return float(std::round(place * resolution)); };
    const float left = std::max(0.0f, edge(clip.x) - box.x), top = std::max(0.0f, edge(clip.y) - box.y);
    const float right = std::min(box.width, edge(clip.x + clip.width) - box.x);
    const float bottom = std::min(box.height, edge(clip.y + clip.height) - box.y);
    box = {box.x + left, box.y + top, right - left, bottom - top};
    // This works because one pixel of the picture covers one of the box; width and height are the
    // cut ones already.
    source = {source.x + left, source.y + top, box.width, box.height};
    return box.width > 0 && box.height > 0;
}

// Soft hyphens, marks of direction, joiners and variants of emoji: most fonts have a box for them.
bool isInvisible(char32_t character) {
    // Newline and tab lie below the blank too, but arrange deals with them before it asks.
    return character < ' ' || character == 0xAD || (character >= 0x200B && character <= 0x200F) ||
           character == 0x2060 || (character >= 0xFE00 && character <= 0xFE0F) || character == 0xFEFF;
}
} // namespace

// Puts letter after letter and remembers where the line may be broken.
struct TextLayout::Writer {
    TextLayout& layout;
    double wrapWidth;
    size_t offset = 0;     // of the character at hand
    double x = 0;          // of the pen
    double visible = 0;    // where the last letter that isn't blank ends
    size_t breakAt = 0;    // the first letter behind the last possible break
    double breakWidth = 0; // of the line if it's broken there

    void endLine(size_t next, double width, size_t end, size_t nextOffset) {
        layout.lines.back().width = width;
        layout.lines.back().end = end;
        layout.textWidth = std::max(layout.textWidth, width);
        layout.lines.push_back({.first = next, .width = 0, .offset = nextOffset});
    }

    void newLine() {
        // The newline itself is no letter: the line ends at its byte and the next one begins one
        // byte behind it.
        endLine(layout.letters.size(), visible, offset, offset + 1);
        x = visible = breakWidth = 0;
        breakAt = layout.letters.size();
    }

    // Moves everything behind the last break to a new line. With a width of 50 and letters of 10,
    // "ab cdef" wraps at e: breakAt is 3, the line keeps the width 20 without its blank, c and d
    // go from 30 and 40 to 0 and 10, and the pen from 50 to 20.
    void wrap() {
        auto& letters = layout.letters;
        const size_t start = layout.lines.back().first;
        if (breakAt == start) { // a single word fills the line
            breakAt = letters.size();
            breakWidth = visible;
        }
        const size_t cut = breakAt < letters.size() ? letters[breakAt].offset : offset;
        endLine(breakAt, breakWidth, cut, cut);
        const double moved = breakAt < letters.size() ? letters[breakAt].x : x;
        for (size_t i = breakAt; i < letters.size(); ++i) letters[i].x -= float(moved);
        x -= moved;
        // The difference is below 0 when only a blank stood behind the visible part: the pen moved
        // on, visible didn't.
        visible = std::max(0.0, visible - moved);
    }

    void put(char32_t character, double advance) {
        const bool blank = character == ' ';
        // A blank doesn't wrap, it may hang over the edge. A line needs at least one letter before
        // it breaks, so a width smaller than a letter still gets one on each line.
        if (!blank && wrapWidth > 0 && x + advance > wrapWidth && layout.letters.size() > layout.lines.back().first)
            wrap();
        layout.letters.push_back({character, float(x), float(advance), uint32_t(offset)});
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
    lines.assign(1, {});
    textWidth = 0;
    lineHeight = std::ceil(style.font->height() * style.size);
    baseLine = std::round(style.font->ascent() * style.size);
    const auto advance = [&](char32_t character) {
        return std::max(1.0, std::round(style.font->advance(character) * style.size));
    };
    Writer writer{*this, wrapWidth};
    std::string_view rest = text;
    while (!rest.empty()) {
        writer.offset = text.size() - rest.size();
        const char32_t character = Utf16::take(rest);
        if (character == '\n') writer.newLine();
        else if (character == '\t') {
            const double stop = (hasTabStops ? tabStops : 1) * advance(' ');
            // With tab stops a tab reaches to the next multiple: blanks of 3 give stops of 12, so
            // a pen at 20 gets a blank of 4 and lands on 24.
            if (hasTabStops || writer.x > 0) writer.put(' ', stop - std::fmod(writer.x, stop));
        } else if (!isInvisible(character)) writer.put(character, advance(character));
    }
    lines.back().width = writer.visible;
    lines.back().end = text.size();
    textWidth = std::max(textWidth, writer.visible);
}

void TextLayout::align(const std::string& alignment, double boxWidth) {
    const double share = alignment == "center" ? 0.5 : alignment == "right" ? 1 : 0;
    for (Line& line : lines) line.x = std::floor((boxWidth - line.width) * share);
}

TextLayout::Place TextLayout::placeOf(size_t offset) const {
    size_t row = lines.size() - 1;
    while (row > 0 && lines[row].offset > offset) --row;
    const size_t end = row + 1 < lines.size() ? lines[row + 1].first : letters.size();
    double x = 0;
    for (size_t i = lines[row].first; i < end; ++i) {
        // Not just equal, because the byte may belong to a character that got no letter, such as a
        // soft hyphen: then the next letter's place is taken.
        if (letters[i].offset >= offset) return {lines[row].x + letters[i].x, double(row) * lineHeight};
        x = letters[i].x + letters[i].advance;
    }
    return {lines[row].x + x, double(row) * lineHeight};
}

size_t TextLayout::letterAt(double x, double y) const {
    const size_t row = size_t(std::clamp(y / lineHeight, 0.0, double(lines.size() - 1)));
    const size_t end = row + 1 < lines.size() ? lines[row + 1].first : letters.size();
    for (size_t i = lines[row].first; i < end; ++i)
        if (x < lines[row].x + letters[i].x + letters[i].advance) return letters[i].offset;
    return lines[row].end;
}

void TextLayout::draw(platform::DrawList& list, const platform::Brush& brush, const Affine& place, double resolution,
                      const Paint& paint) const {
    const auto fixed = [&](double pixels) { return int(std::lround(pixels * resolution * 64)); };
    platform::Glyphs& glyphs =
        style.font->glyphs({.size = fixed(style.size), .border = fixed(paint.border), .slanted = style.italic});
    // The boxes below are in target pixels, as the glyphs are made for that size, so the
    // resolution is taken out of place again. At resolution 2 under a scale of 2, scaled has the
    // scale 1.
    const Affine scaled = place * Affine{1 / resolution, 0, 0, 1 / resolution, 0, 0};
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
            platform::Rect box{float(x + glyph.left), float(y + glyph.top), float(glyph.width), float(glyph.height)};
            platform::Rect source{float(glyph.x), float(glyph.y), box.width, box.height};
            if (paint.clip && !cut(box, source, *paint.clip, resolution)) continue;
            Affine corner = scaled * Affine{1, 0, 0, 1, box.x, box.y};
            if (atRest) corner = {1, 0, 0, 1, std::round(corner.tx), std::round(corner.ty)};
            white.texture = glyph.page;
            list.draw(white, source, corner, paint.tint);
        }
    }
}
