/*
 * Holds a number within optional bounds and changes it by typing or by two keys. Edits in the
 * inner field go to change(), which stores the clamped number and tells the screen but leaves the
 * text alone. Key steps take the same path and then rewrite the text, while the program's setters
 * rewrite it without telling the screen. The field must exist before show() runs, since that
 * writes into it.
 */
#include "engine/ui/FlxUINumericStepper.hpp"

#include "core/TextTools.hpp"
#include "engine/values/FlxMath.hpp"

#include <cmath>

namespace {
constexpr int fieldWidth = 34, minusX = 33, plusX = 45, keyWidth = 13, tall = 16; // neighbours share a line
constexpr double firstRepeat = 0.4, nextRepeat = 1.0 / 12;                        // seconds

int keyAt(double x) { return x < plusX ? -1 : 1; }
} // namespace

// The field of a stepper: its edits are those of the number.
class FlxUINumericStepper::Digits : public FlxUIInputText {
public:
    void construct(FlxUINumericStepper* owner) {
        stepper = owner;
        corners = paint::Left;
        FlxUIInputText::construct(0, 0, fieldWidth);
    }
    // With a maximum of 10, a typed "50" stores 10 but still reads "50" until Enter, a step or
    // this call rewrites it.
    void leave() override {
        if (const auto owner = stepper.get()) owner->show();
        FlxUIInputText::leave();
    }

protected:
    std::string accepted(const std::string& typed) const override {
        std::string digits;
        // The cast matters: isdigit() is undefined for the negative values a plain char can have.
        std::ranges::copy_if(typed, std::back_inserter(digits), [](char letter) {
            return std::isdigit(uint8_t(letter)) || letter == '.' || letter == '-';
        });
        return digits;
    }
    void edited(const std::string& action) override {
        const auto owner = stepper.get();
        const double number = parseFloat(*text);
        // Text that yields no number leaves the last one in force. The owner is held weakly, so it
        // may be gone.
        if (!owner || std::isnan(number)) return;
        owner->change(number);
        if (action == "enter") owner->show();
    }

private:
    Weak<FlxUINumericStepper> stepper;
};

void FlxUINumericStepper::construct(double atX, double atY, Or<double, 1.0> newStep, double defaultValue,
                                    const Maybe<double>& newMin, const Maybe<double>& newMax, int newDecimals) {
    Widget::construct(atX, atY, plusX + keyWidth, tall);
    stepSize = newStep;
    min = newMin;
    max = newMax;
    decimals = newDecimals;
    value = within(defaultValue);
    textField = make<Digits>(this);
    add(*textField);
    show();
}

double FlxUINumericStepper::within(double number) const {
    // The lower bound is applied last, so it wins where the two contradict each other.
    if (*max) number = std::min(number, **max);
    return *min ? std::max(number, **min) : number;
}

// Typed text and the caret stay as they are while the number does.
double FlxUINumericStepper::set_value(double newValue) {
    const double number = within(newValue);
    if (number == value) return value;
    value = number;
    show();
    return value;
}

Maybe<double> FlxUINumericStepper::set_min(const Maybe<double>& newMin) {
    min = newMin;
    // Clamps the present number again. If it already fits, set_value() returns early and the text
    // is not touched.
    set_value(value);
    return newMin;
}

Maybe<double> FlxUINumericStepper::set_max(const Maybe<double>& newMax) {
    max = newMax;
    set_value(value);
    return newMax;
}

int FlxUINumericStepper::set_decimals(int newDecimals) {
    decimals = newDecimals;
    show();
    return newDecimals;
}

void FlxUINumericStepper::show() {
    // Only the text is rounded; `value` keeps its full precision.
    textField->set_text(numberText(FlxMath::roundDecimal(value, decimals) + 0.0)); // not -0
}

void FlxUINumericStepper::change(double number) {
    number = within(number);
    if (number == value) return;
    value = number;
    tellScreen("change_numeric_stepper", value);
}

void FlxUINumericStepper::step() {
    constexpr int clean = 10; // sums of tenths must not end in ...0001
    // With a step of 0.1, 0.2 would become 0.30000000000000004; rounding makes it 0.3.
    change(FlxMath::roundDecimal(value + pressed * stepSize, clean));
    // Needed even at a bound, where change() returns early: it replaces whatever was typed but not
    // taken over.
    show();
}

void FlxUINumericStepper::press(double place, double, bool) {
    pressed = keyAt(place);
    untilRepeat = firstRepeat;
    step();
}

void FlxUINumericStepper::update(double elapsed) {
    Widget::update(elapsed);
    if (state() != paint::State::Down || keyAt(pointer().x) != pressed) return;
    // Adding to the remainder keeps the rate steady on slow frames. If 0.5 s pass right after a
    // press, 0.4 falls to -0.1: one step, then -0.017: another, then 0.067 is left to wait.
    for (untilRepeat -= elapsed; untilRepeat <= 0; untilRepeat += nextRepeat) step();
}

void FlxUINumericStepper::paint(Painter& painter) {
    if (textField->get_hasFocus()) painter.ring(painter.at(0, 0, get_width(), tall), 3);
    // 0 equals neither sign, so at rest both keys look idle.
    const int under = state() == paint::State::Rest ? 0 : keyAt(pointer().x);
    for (const int sign : {-1, 1}) {
        const double left = sign < 0 ? minusX : plusX;
        const auto look = under == sign ? state() : paint::State::Rest;
        painter.key(painter.at(left, 0, keyWidth, tall), look, paint::KEY, sign < 0 ? paint::None : paint::Right);
        painter.sign(left + 6.5, look == paint::State::Down ? 8 : 7, sign > 0, paint::WHITE);
    }
}

CLASS(FlxUINumericStepper, "flixel.addons.ui.FlxUINumericStepper", FlxSpriteGroup) {
    MEMBERS(name, value, stepSize, min, max, decimals, textField);
}
