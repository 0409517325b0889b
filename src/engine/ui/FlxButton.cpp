/*
 * Draws a key with a caption, which `draw` places anew each time, and calls `onClick` when it is
 * clicked.
 */
#include "engine/ui/FlxButton.hpp"

#include <cmath>

static constexpr int usualWidth = 80, usualHeight = 20;

void FlxButton::construct(double atX, double atY, const std::string& text, const Function& newOnClick) {
    Widget::construct(atX, atY, usualWidth, usualHeight);
    scale = make<FlxPoint>(1, 1); // resizing it leaves the label as it is
    label = make<FlxText>(0, 0, usualWidth, text);
    label->set_alignment("center");
    add(label);
    for (int i = 0; i < 3; ++i) labelOffsets.push(make<FlxPoint>());
    onClick = newOnClick;
}

void FlxButton::destroy() {
    onClick = nullptr;
    Widget::destroy();
}

void FlxButton::click(double, double) {
    if (const Function call = onClick) call();
}

void FlxButton::draw() {
    const Ref<FlxPoint> moved = labelOffsets[size_t(state())];
    // Uses the present height, so the caption of a resized key stays centred: height 20 and a
    // caption 12 high leave 6, so it starts at 3 + 1 = 4, or at 5 while pressed. A position set on
    // the label itself is overwritten here; `labelOffsets` is the way to shift it.
    const double lip = 2, free = get_height() - lip - label->get_height();
    const double sunk = state() == paint::State::Down ? 1 : 0;
    label->setPosition(x + (moved ? *moved->x : 0), y + (moved ? *moved->y : 0) + std::floor(free / 2) + 1 + sunk);
    Widget::draw();
}

void FlxButton::paint(Painter& painter) {
    // White means undyed; the mask leaves the alpha byte out of the comparison.
    const int face = (color & 0xFFFFFF) == paint::WHITE ? paint::KEY : paint::mix(paint::KEY, color, 0.7);
    painter.key(painter.at(0, 0, get_width(), get_height()), state(), face);
}

CLASS(FlxButton, "flixel.ui.FlxButton", FlxSprite) { MEMBERS(name, label, labelOffsets, onClick); }
CLASS(FlxUIButton, "flixel.addons.ui.FlxUIButton", FlxButton) {}
