#pragma once

#include "engine/objects/FlxSpriteGroup.hpp"

namespace objects {

// Two colours in a frame that meet where a value lies between its bounds.
class Bar : public FlxSpriteGroup {
public:
    void construct(double x = 0, double y = 0, const std::string& image = "", const Function& value = {},
                   double min = 0, Or<double, 1.0> max = {});
    void update(double elapsed) override;

    void setBounds(double min, double max);
    void setColors(const Maybe<int>& left, const Maybe<int>& right = {}); // none leaves a side as it is
    void updateBar();
    void regenerateClips();
    double set_percent(double value);
    bool set_leftToRight(bool value);
    int set_barWidth(int value);
    int set_barHeight(int value);

    Ref<FlxSprite> leftBar, rightBar, bg;
    Function valueFunction;
    Watched<double, Bar> percent{0};
    Ref<Record> bounds{new Record{{"min", 0.0}, {"max", 1.0}}};
    Watched<bool, Bar> leftToRight{true};
    double barCenter = 0; // where the colours meet
    Watched<int, Bar> barWidth{1}, barHeight{1};
    Ref<FlxPoint> barOffset = make<FlxPoint>(3, 3);
    bool enabled = true; // reads its value
};

} // namespace objects
