#pragma once

#include "engine/text/FlxText.hpp"
#include "engine/ui/Widget.hpp"

// A named value on a scale. It follows the value when that changes elsewhere.
class FlxUISlider : public Widget {
public:
    // The height changes nothing.
    void construct(const Value& object = {}, const std::string& variable = "", double x = 0, double y = 0,
                   double min = 0, Or<double, 1.0> max = {}, Or<int, 100> width = {}, Or<int, 20> height = {},
                   Or<int, 5> thickness = {}, Or<int, -1> color = {}, Or<int, int(0xFF000000)> handleColor = {});
    void update(double elapsed) override;
    void destroy() override;

    double set_value(double value);

    Watched<double, FlxUISlider> value{0};
    int decimals = 0; // of the number it shows
    Watched<Ref<FlxText>, FlxUISlider> nameLabel;
    Function callback; // with the value, once the variable has it

    void press(double x, double y, bool) override { drag(x, y); }
    void drag(double x, double y) override;

protected:
    void paint(Painter& painter) override;

private:
    Value object;
    std::string variable;
    double min = 0, max = 1;
    int thickness = 5, barColor = -1, handleColor = 0;
};
