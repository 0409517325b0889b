/*
 * Fills points and rectangles and registers what can be called on them by name. A point changes
 * through set and so through its virtual setters, which lets a subclass react, while a rectangle's
 * fields are written directly. The operations that change a point work in place and return it, so
 * calls can be chained.
 */
#include "engine/values/FlxPoint.hpp"

#include <cmath>
#include <fmt/format.h>

// Writes the fields without the setters, so an override doesn't run for the first values.
void FlxPoint::construct(double newX, double newY) {
    x = newX;
    y = newY;
}

// While set_x runs, y is still the old one.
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
    GETTER(length, [](FlxPoint& self) { return std::hypot(*self.x, *self.y); });
    METHOD(add, [](FlxPoint& self, double x = 0, double y = 0) { return self.set(self.x + x, self.y + y); });
    METHOD(subtract, [](FlxPoint& self, double x = 0, double y = 0) { return self.set(self.x - x, self.y - y); });
    // Without y, x scales both: (2, 3) scaled by 2 is (4, 6).
    METHOD(scale, [](FlxPoint& self, double x, const Maybe<double>& y = {}) {
        return self.set(self.x * x, self.y * y.value_or(x));
    });
    // Returns the point that was written to, not this one.
    METHOD(copyTo, [](FlxPoint& self, const Ref<FlxPoint>& point) { return point->set(self.x, self.y); });
    METHOD(distanceTo,
           [](FlxPoint& self, const Ref<FlxPoint>& point) { return std::hypot(self.x - point->x, self.y - point->y); });
    // Compares exactly, with no tolerance for rounding.
    METHOD(equals,
           [](FlxPoint& self, const Ref<FlxPoint>& point) { return self.x == *point->x && self.y == *point->y; });
    STATICS(get);
}

CLASS(FlxRect, "flixel.math.FlxRect", Object) {
    MEMBERS(x, y, width, height, set);
    GETTER(left, [](FlxRect& self) { return self.x; });
    GETTER(top, [](FlxRect& self) { return self.y; });
    GETTER(right, [](FlxRect& self) { return self.x + self.width; });
    GETTER(bottom, [](FlxRect& self) { return self.y + self.height; });
    METHOD(copyFrom, [](FlxRect& self, const Ref<FlxRect>& rect) {
        return self.set(rect->x, rect->y, rect->width, rect->height);
    });
    // The left and top edges belong to the rectangle, the right and bottom ones don't. With x 0
    // and width 10, 0 is inside and 10 is not, so neighbours never share a point.
    METHOD(containsPoint, [](FlxRect& self, const Ref<FlxPoint>& point) {
        return point->x >= self.x && point->x < self.x + self.width && point->y >= self.y &&
               point->y < self.y + self.height;
    });
    // Rectangles that only touch don't overlap: 0..10 and 10..20 fail at 10 < 10.
    METHOD(overlaps, [](FlxRect& self, const Ref<FlxRect>& rect) {
        return rect->x < self.x + self.width && self.x < rect->x + rect->width && rect->y < self.y + self.height &&
               self.y < rect->y + rect->height;
    });
    // Nothing to give back, since get makes a new rectangle each time.
    METHOD(put, [](FlxRect&) {});
    STATICS(get);
}
