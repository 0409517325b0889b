/*
 * Pairs a format with a sprite that keeps its text laid out between frames. A new text or format
 * goes through a setter that renews the layout.
 */
#pragma once

#include "engine/text/TextLayout.hpp"
#include "engine/window/Sprite.hpp"

class TextFormat : public Object {
public:
    void construct(const Maybe<std::string>& newFont = {}, Or<int, 8> newSize = {},
                   Or<int, int(0xFF000000)> newColor = {});

    Maybe<std::string> font;
    int size = 8, color = int(0xFF000000);
};

// A text above the game.
class TextField : public Sprite {
public:
    std::string set_text(const std::string& value);
    // Needs no new layout, since draw reads the colour each time as a tint.
    int set_textColor(int value) { return textColor = value; }
    Ref<TextFormat> set_defaultTextFormat(const Ref<TextFormat>& value);

    Watched<std::string, TextField> text;
    Watched<int, TextField> textColor{int(0xFF000000)};
    Watched<Ref<TextFormat>, TextField> defaultTextFormat{make<TextFormat>()};
    std::string autoSize = "none";
    bool selectable = true, multiline = false;

protected:
    void draw(const platform::Affine& place) override;

private:
    // Has to run after a change of the text or of the format's font or size; draw shows whatever
    // layout it left.
    void arrange();
    TextLayout layout;
};
