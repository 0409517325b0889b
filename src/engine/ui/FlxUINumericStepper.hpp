#pragma once

#include "engine/ui/FlxUIInputText.hpp"

// A number to type, or to change step by step.
class FlxUINumericStepper : public Widget {
public:
    void construct(double x = 0, double y = 0, Or<double, 1.0> stepSize = {}, double defaultValue = 0,
                   const Maybe<double>& min = {}, const Maybe<double>& max = {}, int decimals = 0);
    void update(double elapsed) override;

    double set_value(double value); // kept from `min` to `max`
    Maybe<double> set_min(const Maybe<double>& value);
    Maybe<double> set_max(const Maybe<double>& value);
    int set_decimals(int value);

    Watched<double, FlxUINumericStepper> value{0};
    Watched<Maybe<double>, FlxUINumericStepper> min, max;
    Watched<int, FlxUINumericStepper> decimals{0}; // shown at most
    double stepSize = 1;
    Watched<Ref<FlxUIInputText>, FlxUINumericStepper> textField;

    void press(double x, double y, bool shift) override;

protected:
    void paint(Painter& painter) override;

private:
    class Digits;
    double within(double number) const;
    void show();
    void change(double number); // by the player
    void step();

    int pressed = 0; // -1 or 1
    double untilRepeat = 0;
};
