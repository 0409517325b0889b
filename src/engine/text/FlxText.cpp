/*
 * Lays out a text, fits the sprite's box around it and draws the letters with their border.
 * Setters that move letters go through arrange, which also drops the picture in flat; border
 * setters drop only the picture. drawOn sends the letters straight to the camera's list or, where
 * mustBeFlat says so, has flatten draw the whole text into a texture, which it keeps and draws as
 * one piece. get_pixels makes its picture with flatten too.
 */
#include "engine/text/FlxText.hpp"

#include "engine/FlxG.hpp"
#include "engine/screens/FlxCamera.hpp"
#include "platform/Gpu.hpp"

#include <cmath>

using platform::Affine;
using platform::Tint;

namespace {
constexpr double margin = 2; // around the text in its box, on each side
constexpr int largest = 512;
constexpr int smallest = 10; // that can be read in the built-in font

std::shared_ptr<platform::Font> find(const Maybe<std::string>& name) {
    return platform::Font::orBuiltIn(name ? *name : "");
}
} // namespace

void FlxText::construct(double atX, double atY, double width, const std::string& newText, Or<int, 8> newSize, bool) {
    FlxSprite::construct(atX, atY);
    typeface = find({});
    // The fields are filled without their setters, so the layout is made once, by set_text.
    fieldWidth = width;
    size = std::clamp<int>(newSize, 1, largest);
    set_text(newText);
}

void FlxText::destroy() {
    flat = {};
    FlxSprite::destroy();
}

void FlxText::arrange() {
    // Lines wrap inside the margins: a field of 100 leaves 96 for words. A very narrow field still
    // gives 1, because 0 stands for no wrapping.
    const double wrapWidth = fieldWidth > 0 ? std::max(1.0, fieldWidth - 2 * margin) : 0;
    const bool isBuiltIn = typeface == platform::Font::find("");
    // In the built-in font a size of 8 is laid out at 10, while size itself still says 8.
    layout.arrange(text, {typeface, isBuiltIn ? std::max(smallest, *size) : *size, italic}, wrapWidth,
                   alignment == "left");
    // A height of 0 means the box was never measured, so it is sized once even without autoSize.
    if (autoSize || frameHeight == 0) {
        const double width = fieldWidth > 0 ? *fieldWidth : layout.width() + 2 * margin;
        const double height = fieldHeight > 0 ? *fieldHeight : layout.height() + 2 * margin;
        setFrameSize(toInt(std::ceil(width)), toInt(std::ceil(height)));
    }
    // Comes after the box has its size, since the lines are aligned within its width.
    layout.align(alignment, frameWidth - 2 * margin);
    flat = {};
}

std::string FlxText::set_text(const std::string& value) {
    // Without the look at the height, a first text equal to the starting value would never be laid
    // out.
    if (value == *text && frameHeight > 0) return value;
    text = value;
    arrange();
    return value;
}

int FlxText::set_size(int value) {
    size = std::clamp(value, 1, largest);
    arrange();
    return size;
}

Maybe<std::string> FlxText::set_font(const Maybe<std::string>& value) {
    font = value;
    typeface = find(value);
    arrange();
    return value;
}

bool FlxText::set_italic(bool value) {
    italic = value;
    arrange();
    return value;
}

double FlxText::set_fieldWidth(double value) {
    fieldWidth = value;
    // Without autoSize, arrange leaves a measured box alone, so it is resized here. A value of 0
    // keeps the present width.
    if (!autoSize && value > 0) setFrameSize(toInt(std::ceil(value)), frameHeight);
    arrange();
    return value;
}

double FlxText::set_fieldHeight(double value) {
    fieldHeight = value;
    if (!autoSize && value > 0) setFrameSize(frameWidth, toInt(std::ceil(value)));
    arrange();
    return value;
}

bool FlxText::set_autoSize(bool value) {
    autoSize = value;
    arrange();
    return value;
}

std::string FlxText::set_alignment(const std::string& value) {
    alignment = value;
    arrange();
    return value;
}

FlxTextBorderStyle FlxText::set_borderStyle(FlxTextBorderStyle value) {
    // A border doesn't move the letters, so only the picture is out of date.
    flat = {};
    return borderStyle = value;
}

double FlxText::set_borderSize(double value) {
    flat = {};
    return borderSize = std::clamp(value, 0.0, double(largest));
}

int FlxText::set_borderColor(int value) {
    flat = {};
    return borderColor = value;
}

Ref<FlxText> FlxText::setFormat(const Maybe<std::string>& newFont, Or<int, 8> newSize, Or<int, -1> newColor,
                                const Maybe<std::string>& newAlignment, const Maybe<FlxTextBorderStyle>& newStyle,
                                int newBorderColor) {
    // Font and alignment go straight into their fields, because set_size below arranges the text
    // with all of them at once.
    font = newFont;
    typeface = find(newFont);
    if (newAlignment) alignment = *newAlignment;
    set_size(newSize);
    set_color(newColor);
    if (newStyle) set_borderStyle(*newStyle);
    // 0 is also what an omitted colour gives, so without a style it leaves the old colour.
    if (newStyle || newBorderColor) set_borderColor(newBorderColor);
    return this;
}

// The layout counts from inside the margin, callers from the corner of the box; letterAt goes the
// other way.
TextLayout::Place FlxText::placeOf(size_t offset) const {
    const auto [left, top] = layout.placeOf(offset);
    return {left + margin, top + margin};
}

size_t FlxText::letterAt(double left, double top) const { return layout.letterAt(left - margin, top - margin); }

void FlxText::drawLetters(platform::DrawList& list, const platform::Brush& brush, const Affine& place,
                          double resolution, const Tint& letters) const {
    const Affine inside = place * Affine{1, 0, 0, 1, margin, margin};
    // The top byte of the colour is its alpha, so the default borderColor of 0 shows no border
    // whatever the style.
    if (borderStyle != FlxTextBorderStyle::NONE && borderSize > 0 && uint32_t(borderColor) >> 24) {
        // The border fades with the letters: a colour alpha of 128 and letters at 0.5 give about
        // 0.25.
        const Tint color = Tint::of(borderColor, letters.alpha * (uint32_t(borderColor) >> 24) / 255.0);
        Tint border = letters;
        border.red = color.red, border.green = color.green, border.blue = color.blue, border.alpha = color.alpha;
        // A shadow is the text once more, shifted right and down by borderSize; both outline
        // styles stay in place and widen the letters instead. Either is drawn first, to lie under
        // the letters.
        const bool shadow = borderStyle == FlxTextBorderStyle::SHADOW;
        const double shift = shadow ? *borderSize : 0;
        layout.draw(list, brush, inside * Affine{1, 0, 0, 1, shift, shift}, resolution,
                    {.tint = border, .border = shadow ? 0 : *borderSize});
    }
    // clipRect counts from the box and the layout from inside the margin, so an x of 10 becomes 8.
    platform::Rect clip;
    if (const auto& rect = *clipRect)
        clip = {float(rect->x - margin), float(rect->y - margin), float(rect->width), float(rect->height)};
    layout.draw(list, brush, inside, resolution, {.tint = letters, .clip = clipRect ? &clip : nullptr});
}

// Letters and border would show through each other, and a shader concerns the text as a whole.
bool FlxText::mustBeFlat() const {
    if (shader) return true;
    const bool whole = colorTransform->alphaMultiplier < 1 || blend != BlendMode::NORMAL || clipRect;
    // Without a border, fading, blending and clipping can be done letter by letter.
    return borderStyle != FlxTextBorderStyle::NONE && whole;
}

void FlxText::draw() {
    if (!layout.empty() && isShown() && platform::Gpu::current()) drawOnCameras();
}

void FlxText::drawOn(FlxCamera& camera) {
    const Affine place = placeOn(camera);
    if (!camera.sees(place, frameWidth, frameHeight)) return;
    // Letters are made at the scale of the game on the window. The upper limit bounds the texture
    // in flatten: a box of 200 by 50 takes at most 800 by 200 pixels without a border.
    const double resolution = std::clamp(FlxG::fit.scale, 0.5, 4.0);
    Tint letters = colorTransform->tint();
    if (!mustBeFlat()) return drawLetters(camera.list(), brushFor(nullptr), place, resolution, letters);

    Tint whole;
    // The letters are drawn opaque and the finished picture gets their alpha. So nothing shows
    // through, and a fade, which changes only whole, doesn't force a new picture.
    whole.alpha = std::exchange(letters.alpha, 1.0f);
    if (!flat.frame || flat.resolution != resolution || !(flat.letters == letters))
        flat = {flatten(resolution, letters), resolution, letters};
    if (!flat.frame) return;
    Ref<FlxRect> clip;
    if (const auto& rect = *clipRect)
        clip = make<FlxRect>(rect->x * resolution, rect->y * resolution, rect->width * resolution,
                             rect->height * resolution);
    platform::Brush brush = brushFor(flat.frame->bitmap->texture().get());
    brush.smooth = true;
    // Undoes the enlargement: at a resolution of 2, 400 pixels of the picture cover 200 units.
    flat.frame->draw(camera.list(), brush, place * Affine{1 / resolution, 0, 0, 1 / resolution, 0, 0}, whole,
                     clip.get());
}

// Larger than the text's box where a wide border leaves it. Null when it is too large to be drawn.
Ref<FlxFrame> FlxText::flatten(double resolution, const Tint& letters) const {
    platform::Gpu& gpu = *platform::Gpu::current();
    // The margin already has room for 2 of the border: a size of 5 adds 3 on each side, a size of
    // 2 adds nothing.
    const double edge = borderStyle == FlxTextBorderStyle::NONE ? 0 : std::max(0.0, std::ceil(borderSize) - margin);
    const int width = toInt(std::ceil((frameWidth + 2 * edge) * resolution));
    const int height = toInt(std::ceil((frameHeight + 2 * edge) * resolution));
    if (width > gpu.largestTexture() || height > gpu.largestTexture()) return nullptr;

    const auto target = make<RectangleTexture>(width, height);
    target->texture = std::make_shared<platform::Texture>(width, height);
    platform::DrawList list;
    // Moved in by the edge, or the border would be cut off at the left and top.
    drawLetters(list, {}, {resolution, 0, 0, resolution, edge * resolution, edge * resolution}, resolution, letters);
    gpu.setTarget(target->texture);
    gpu.clear();
    gpu.submit(list);
    gpu.setTarget(nullptr);

    const auto frame = make<FlxFrame>();
    frame->bitmap = BitmapData::fromTexture(target);
    frame->source = {0, 0, float(width), float(height)};
    // Takes that shift back, so that the corner of the box, not of the picture, lies at the text's
    // place.
    frame->left = frame->top = -edge * resolution;
    return frame;
}

Ref<BitmapData> FlxText::get_pixels() const {
    if (!platform::Gpu::current()) return nullptr;
    Tint letters = colorTransform->tint();
    letters.alpha = 1;
    // One pixel for each unit, and opaque, whatever the sprite's own alpha is.
    const auto frame = flatten(1, letters);
    return frame ? frame->bitmap : nullptr;
}

ENUM(FlxTextBorderStyle, "flixel.text.FlxTextBorderStyle", NONE, SHADOW, OUTLINE, OUTLINE_FAST)
CLASS(FlxText, "flixel.text.FlxText", FlxSprite) {
    // Returns the text itself, so that scripts can chain calls.
    METHOD(setBorderStyle, [](FlxText& self, FlxTextBorderStyle style, int color = 0, Or<double, 1.0> size = {}) {
        self.set_borderStyle(style);
        self.set_borderColor(color);
        self.set_borderSize(size);
        return Ref(&self);
    });
    MEMBERS(text, size, font, italic, fieldWidth, fieldHeight, autoSize, alignment, borderStyle, borderSize,
            borderColor, pixels, setFormat);
}
CLASS(FlxUIText, "flixel.addons.ui.FlxUIText", FlxText) {}
CLASS(FlxTextFormat, "flixel.text.FlxTextFormat", Object) {}
