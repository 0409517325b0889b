/*
 * Shows a number on a scale and ties it to a named variable of an object, if there is one. Each
 * update reads the variable, so changes made elsewhere appear by themselves; a drag goes the other
 * way, through set_value() into the variable, then to the screen and the callback. A press is
 * handled as a drag to the same place.
 */
#include "engine/ui/FlxUISlider.hpp"

#include "engine/values/FlxMath.hpp"

using paint::State;

namespace {
constexpr int groove = 20, knobWidth = 10, knobHeight = 17, knobTop = 15;
}

void FlxUISlider::construct(const Value& newObject, const std::string& newVariable, double atX, double atY,
                            double newMin, Or<double, 1.0> newMax, Or<int, 100> width, Or<int, 20>,
                            Or<int, 5> newThickness, Or<int, -1> color, Or<int, int(0xFF000000)> newHandleColor) {
    Widget::construct(atX, atY, width, knobTop + knobHeight);
    object = newObject;
    variable = newVariable;
    min = newMin;
    max = newMax;
    thickness = newThickness;
    barColor = color;
    handleColor = newHandleColor;
    nameLabel = make<FlxText>(-2, 0, 0, variable);
    add(*nameLabel);
    if (!object.isNull()) value = object.get(variable).to<double>();
}

// Once `object` is null, update() and set_value() no longer reach for the variable.
void FlxUISlider::destroy() {
    object = nullptr;
    callback = nullptr;
    Widget::destroy();
}

void FlxUISlider::update(double elapsed) {
    Widget::update(elapsed);
    // Not clamped here: a variable outside the scale shows its real number, while paint() stops
    // the knob at the end.
    if (!object.isNull()) value = object.get(variable).to<double>();
}

double FlxUISlider::set_value(double newValue) {
    value = FlxMath::bound(newValue, min, max);
    if (!object.isNull()) object.set(variable, value);
    return value;
}

void FlxUISlider::drag(double place, double) {
    // The knob's middle travels from 5 to width - 5. At a width of 100, place 50 gives 45 / 90 =
    // 0.5, so a scale from 0 to 10 is set to 5.
    const double share = (place - knobWidth / 2) / (get_width() - knobWidth), before = value;
    set_value(min + std::clamp(share, 0.0, 1.0) * (max - min));
    if (value == before) return;
    tellScreen("change_slider", value);
    // Calls a local copy, as the callback may replace or clear the member while it runs.
    if (const Function call = callback) call(value);
}

void FlxUISlider::paint(Painter& painter) {
    const int line = painter.line();
    // An empty or reversed range puts the knob at the left and avoids a division by zero.
    const double range = max - min, share = range > 0 ? std::clamp((value - min) / range, 0.0, 1.0) : 0;
    const double knob = knobWidth / 2 + std::round(share * (get_width() - knobWidth));
    const std::string shown = numberText(FlxMath::roundDecimal(value, decimals) + 0.0);
    painter.write(get_width() - Painter::widthOf(shown), 11, shown, paint::WHITE);

    const paint::Box bar = painter.at(0, groove, get_width(), thickness + 2);
    painter.round(bar, 3, paint::INK);
    painter.round(bar.in(line), 2, paint::STRIP);
    // The coloured part ends at the knob's middle; taking the edge from at() rounds it to screen
    // pixels as the other edges are.
    painter.round(paint::Box{bar.left, bar.top, painter.at(0, 0, knob, 0).right, bar.bottom}.in(line), 2, barColor,
                  paint::Left);
    painter.key(painter.at(knob - knobWidth / 2, knobTop, knobWidth, knobHeight), state());
    painter.fill(painter.at(knob - 1, knobTop + 4 + (state() == State::Down), 2, 7), handleColor);
}

CLASS(FlxUISlider, "flixel.addons.ui.FlxUISlider", FlxSpriteGroup) {
    MEMBERS(name, value, decimals, nameLabel, callback);
}
