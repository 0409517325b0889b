#pragma once

#include "engine/objects/FlxSprite.hpp"
#include "engine/sound/FlxSound.hpp"
#include "engine/text/TextLayout.hpp"

enum class FlxTextBorderStyle { NONE, SHADOW, OUTLINE, OUTLINE_FAST };

// A sprite that shows text. `color` is that of the letters.
class FlxText : public FlxSprite {
public:
    // A width of 0 fits the text.
    void construct(double x = 0, double y = 0, double fieldWidth = 0, const std::string& text = "",
                   Or<int, 8> size = {}, bool embedded = true);
    void draw() override;
    void destroy() override;

    virtual std::string set_text(const std::string& value);
    int set_size(int value);
    Maybe<std::string> set_font(const Maybe<std::string>& value);
    bool set_italic(bool value);
    double get_fieldWidth() const { return fieldWidth > 0 ? *fieldWidth : frameWidth; }
    double set_fieldWidth(double value);
    double get_fieldHeight() const { return fieldHeight > 0 ? *fieldHeight : frameHeight; }
    double set_fieldHeight(double value);
    double wordsWidth() const { return layout.width(); } // of the longest line, whatever the field's is
    bool set_autoSize(bool value);
    std::string set_alignment(const std::string& value);
    FlxTextBorderStyle set_borderStyle(FlxTextBorderStyle value);
    double set_borderSize(double value);
    int set_borderColor(int value);
    // The corner of the letter that begins at that byte of the text, from the text's own corner, and the other way
    // round. Past the last letter it is where the next one would stand.
    TextLayout::Place placeOf(size_t offset) const;
    size_t letterAt(double x, double y) const;
    // What it looks like now, as a picture of its own.
    Ref<BitmapData> get_pixels() const;
    // Without alignment or style these stay as they are.
    Ref<FlxText> setFormat(const Maybe<std::string>& font = {}, Or<int, 8> size = {}, Or<int, -1> color = {},
                           const Maybe<std::string>& alignment = {}, const Maybe<FlxTextBorderStyle>& borderStyle = {},
                           int borderColor = 0);

    Watched<std::string, FlxText> text;
    Watched<int, FlxText> size{8};
    Watched<Maybe<std::string>, FlxText> font; // null is the built-in one
    Watched<bool, FlxText> italic{false};
    Watched<double, FlxText> fieldWidth{0}, fieldHeight{0};
    Watched<bool, FlxText> autoSize{true}; // the text changes the box
    Watched<std::string, FlxText> alignment{"left"};
    Watched<FlxTextBorderStyle, FlxText> borderStyle{FlxTextBorderStyle::NONE};
    Watched<double, FlxText> borderSize{1};
    Watched<int, FlxText> borderColor{0};

protected:
    void drawOn(FlxCamera& camera) override;

private:
    void arrange();
    void drawLetters(platform::DrawList& list, const platform::Brush& brush, const platform::Affine& place,
                     double resolution, const platform::Tint& letters) const;
    bool mustBeFlat() const;
    Ref<FlxFrame> flatten(double resolution, const platform::Tint& letters) const;

    std::shared_ptr<platform::Font> typeface;
    TextLayout layout;

    // The whole text as one picture, for what can't be done letter by letter.
    struct Flat {
        Ref<FlxFrame> frame;
        double resolution = 0;
        platform::Tint letters;
    };
    Flat flat;
};

// A text that appears letter by letter.
class FlxTypeText : public FlxText {
public:
    void construct(double x, double y, int width, const std::string& text = "", Or<int, 8> size = {});
    void update(double elapsed) override;
    void destroy() override;

    void resetText(const std::string& text); // shows nothing until it is started
    void start(Or<double, 0.04> delay = {}, bool forceRestart = false);
    void skip() { skipping = true; }

    MaybeList<Ref<FlxSound>> sounds; // one of them at each letter
    Function onComplete;

private:
    void show(size_t letters);

    std::string whole;
    size_t shown = 0; // letters
    double delay = 0.04, passed = 0;
    bool typing = false, skipping = false;
};

class FlxUIText : public FlxText {};
class FlxTextFormat : public Object {};
