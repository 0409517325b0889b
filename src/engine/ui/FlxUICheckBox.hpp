#pragma once

#include "engine/text/FlxText.hpp"
#include "engine/ui/Widget.hpp"

class FlxUICheckBox : public Widget {
public:
    // Of the pictures there is only the usual one.
    void construct(double x = 0, double y = 0, const Value& box = {}, const Value& check = {},
                   const std::string& label = "", Or<int, 100> labelWidth = {});
    void destroy() override;
    void click(double x, double y) override;
    bool set_checked(bool value) { return checked = value; }

    Watched<bool, FlxUICheckBox> checked{false};
    Watched<Ref<FlxText>, FlxUICheckBox> label;
    Function callback; // after the box has changed

protected:
    void paint(Painter& painter) override;
    bool covers(double x, double y) const override;
};
