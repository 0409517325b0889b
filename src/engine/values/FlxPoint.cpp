#include "engine/values/FlxPoint.hpp"

#include <fmt/format.h>

void FlxPoint::construct(double newX, double newY) {
    x = newX;
    y = newY;
}

Ref<FlxPoint> FlxPoint::set(double newX, double newY) {
    set_x(newX);
    set_y(newY);
    return this;
}

std::string FlxPoint::toString() const { return fmt::format("(x: {} | y: {})", numberText(x), numberText(y)); }

Ref<FlxRect> FlxRect::set(double newX, double newY, double newWidth, double newHeight) {
    x = newX;
    y = newY;
    width = newWidth;
    height = newHeight;
    return this;
}

std::string FlxRect::toString() const {
    return fmt::format("(x: {} | y: {} | w: {} | h: {})", numberText(x), numberText(y), numberText(width),
                       numberText(height));
}

CLASS(FlxPoint, "flixel.math.FlxPoint", Object) {
    MEMBERS(x, y, set, copyFrom, put);
    STATICS(get);
}

CLASS(FlxRect, "flixel.math.FlxRect", Object) { MEMBERS(x, y, width, height, set); }
