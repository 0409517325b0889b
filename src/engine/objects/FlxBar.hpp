/*
 * Declares a sprite that shows a parent's named value as a share of a range.
 */
#pragma once

#include "engine/objects/FlxSprite.hpp"

// A bar that fills from the left as a named value grows.
class FlxBar : public FlxSprite {
public:
    void construct(double x = 0, double y = 0, int width = 100, int height = 10, const Value& parent = {},
                   const std::string& variable = "", double min = 0, Or<double, 1.0> max = {});
    void update(double elapsed) override;
    void destroy() override;

    void setParent(const Value& parent, const std::string& variable);
    void setRange(double min, double max);
    Ref<FlxBar> createFilledBar(int empty, int filled);
    void updateBar();

    // Worked back from share, so it is limited to the range and rounded to the divisions. The test
    // avoids 0 times infinity, which would be NaN for an endless range.
    double get_value() const { return share > 0 ? min + share * (max - min) : min; }
    double get_percent() const { return share * 100; }

    int numDivisions = 0; // the steps it fills in, 0 smoothly

protected:
    void drawOn(FlxCamera& camera) override;

private:
    Value parent;
    std::string variable;
    // updateBar alone writes share, so a new numDivisions shows after its next call.
    double min = 0, max = 1, share = 0;
    int barWidth = 0, barHeight = 0, filledColor = 0;
};
