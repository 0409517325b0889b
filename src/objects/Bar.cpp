#include "objects/Bar.hpp"

namespace objects {

void Bar::construct(double x, double y, const Maybe<std::string>&, const Function& value, double min,
                    Or<double, 1.0> max) {
    FlxSpriteGroup::construct(x, y);
    valueFunction = value;
    setBounds(min, max);
}

void Bar::update(double elapsed) { FlxSpriteGroup::update(elapsed); }

void Bar::setBounds(double min, double max) {
    bounds->set("min", min);
    bounds->set("max", max);
}

void Bar::setColors(const Maybe<int>&, const Maybe<int>&) {}
void Bar::updateBar() {}
void Bar::regenerateClips() {}
double Bar::set_percent(double value) { return percent = value; }
bool Bar::set_leftToRight(bool value) { return leftToRight = value; }
int Bar::set_barWidth(int value) { return barWidth = value; }
int Bar::set_barHeight(int value) { return barHeight = value; }

} // namespace objects

CLASS(objects::Bar, "objects.Bar", FlxSpriteGroup) {
    MEMBERS(leftBar, rightBar, bg, valueFunction, percent, bounds, leftToRight, barCenter, barWidth, barHeight,
            barOffset, enabled, update, setBounds, setColors, updateBar, regenerateClips, set_percent, set_leftToRight,
            set_barWidth, set_barHeight);
}
