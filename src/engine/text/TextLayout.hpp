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
        double border = 0, shiftX = 0, shiftY = 0;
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
    bool empty() const { return letters.empty(); }

private:
    struct Letter {
        char32_t character;
        float x;
    };
    struct Line {
        size_t first; // of its letters
        double width;
        double x = 0;
    };
    struct Writer;

    Style style;
    std::vector<Letter> letters;
    std::vector<Line> lines;
    double textWidth = 0, lineHeight = 0, baseLine = 0;
};
