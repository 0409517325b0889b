/*
 * Shows a text in a single format. Setting text or format arranges the layout once, and every draw
 * reuses it, above whatever shapes the base class draws.
 */
#include "engine/window/TextField.hpp"

#include "platform/Gpu.hpp"

void TextFormat::construct(const Maybe<std::string>& newFont, Or<int, 8> newSize, Or<int, int(0xFF000000)> newColor) {
    font = newFont;
    size = newSize;
    color = newColor;
}

std::string TextField::set_text(const std::string& value) {
    // An unchanged text keeps its layout, so setting it in every frame costs little.
    if (value == *text) return value;
    text = value;
    arrange();
    return value;
}

Ref<TextFormat> TextField::set_defaultTextFormat(const Ref<TextFormat>& value) {
    defaultTextFormat = value ? value : make<TextFormat>();
    // The format's colour replaces the one set before. It is copied, so a later change within the
    // format object doesn't reach the text.
    textColor = defaultTextFormat->color;
    arrange();
    return value;
}

void TextField::arrange() {
    const auto font = platform::Font::orBuiltIn(defaultTextFormat->font ? *defaultTextFormat->font : "");
    // Sizes outside the range are pulled to its ends: 0 becomes 1.
    layout.arrange(text, {font, std::clamp(defaultTextFormat->size, 1, 512)}, 0);
}

void TextField::draw(const platform::Affine& place) {
    Sprite::draw(place);
    if (layout.empty()) return;
    platform::DrawList list;
    layout.draw(list, {}, place, 1, {.tint = platform::Tint::of(textColor)});
    platform::Gpu::current()->submit(list);
}

CLASS(TextFormat, "openfl.text.TextFormat", Object) { MEMBERS(font, size, color); }
CLASS(TextField, "openfl.text.TextField", Sprite) {
    MEMBERS(text, textColor, defaultTextFormat, autoSize, selectable, multiline);
}
