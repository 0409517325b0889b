#pragma once

#include "platform/DrawList.hpp"
#include "platform/Fonts.hpp"

// A text in lines: where each letter stands, in pixels from the top left corner of its box.
class TextLayout {
public:
    struct Style {
        std::shared_ptr<platform::Font> font;
        int size = 8;
        bool italic = false;
    };
    // How it is drawn: `resolution` is how many pixels of the target a pixel of the layout will cover at rest.
    struct Paint {
        platform::Tint tint;
        double border = 0;
        const platform::Rect* clip = nullptr; // nothing is drawn outside of it
    };

    // Lines are broken where they'd be wider than `wrapWidth`, unless that is 0. Without tab stops a tab is a blank,
    // and at the start of a line nothing: such lines stand in the middle of their box or at its right.
    void arrange(const std::string& text, const Style& style, double wrapWidth, bool hasTabStops = true);
    // Moves the lines inside of a box of that width.
    void align(const std::string& alignment, double boxWidth);
    void draw(platform::DrawList& list, const platform::Brush& brush, const platform::Affine& place, double resolution,
              const Paint& paint) const;

    double width() const { return textWidth; }
    double height() const { return double(lines.size()) * lineHeight; }
    double base() const { return baseLine; } // of the first line
    bool empty() const { return letters.empty(); }

    struct Place {
        double x, y;
    };
    // The upper left corner of the letter that begins at that byte of the text, or of what follows the last one.
    Place placeOf(size_t offset) const;
    // The byte at which the letter there begins. Behind the end of a line it is that of the line's end.
    size_t letterAt(double x, double y) const;

private:
    struct Letter {
        char32_t character;
        float x, advance;
        uint32_t offset; // in the text
    };
    struct Line {
        size_t first; // of its letters
        double width;
        double x = 0;
        size_t offset = 0, end = 0; // in the text
    };
    struct Writer;

    Style style;
    std::vector<Letter> letters;
    std::vector<Line> lines;
    double textWidth = 0, lineHeight = 0, baseLine = 0;
};
