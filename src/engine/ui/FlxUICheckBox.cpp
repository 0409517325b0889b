/*
 * Draws a box with words beside it, which a click ticks or clears before the screen and then the
 * callback are told.
 */
#include "engine/ui/FlxUICheckBox.hpp"

static constexpr int side = 13, top = 2, labelX = 15, margins = 4;

void FlxUICheckBox::construct(double atX, double atY, const Value&, const Value&, const std::string& text,
                              Or<int, 100> labelWidth) {
    Widget::construct(atX, atY, labelX + labelWidth + margins, top + side);
    label = make<FlxText>(labelX, 1, labelWidth + margins, text);
    add(*label);
    // A label that needs more height than the usual 15, as when it wraps, makes the widget taller.
    set_height(std::max<double>(top + side, label->get_height()));
}

void FlxUICheckBox::destroy() {
    callback = nullptr;
    Widget::destroy();
}

void FlxUICheckBox::click(double, double) {
    set_checked(!checked);
    tellScreen("click_check_box", checked);
    if (const Function call = callback) call();
}

// The box and its words: what lies beside them is for others.
bool FlxUICheckBox::covers(double atX, double atY) const {
    // With words 30 wide it ends at 15 + 30 + 4 = 49, though the widget is 119 wide by default.
    return Widget::covers(atX, atY) && atX < labelX + label->wordsWidth() + margins;
}

void FlxUICheckBox::paint(Painter& painter) {
    painter.paper(painter.at(0, top, side, side), state(), checked ? paint::GOLD : paint::PAPER);
    if (checked) painter.tick(3, top + 3, paint::INK);
}

CLASS(FlxUICheckBox, "flixel.addons.ui.FlxUICheckBox", FlxSpriteGroup) { MEMBERS(name, checked, label, callback); }
