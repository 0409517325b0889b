/*
 * Declares the point and the rectangle that are passed around by reference. A point has watched
 * fields and virtual setters; a rectangle is plain data.
 */
#pragma once

#include "core/Class.hpp"

// A pair of numbers that several objects may share.
class FlxPoint : public Object {
public:
    void construct(double x = 0, double y = 0);
    Ref<FlxPoint> set(double x = 0, double y = 0);
    // Goes through set, so overridden setters run here as well.
    Ref<FlxPoint> copyFrom(const Ref<FlxPoint>& point) { return set(point->x, point->y); }
    static Ref<FlxPoint> get(double x = 0, double y = 0) { return make<FlxPoint>(x, y); }
    // Does nothing, since get makes a new point each time.
    void put() {}
    std::string toString() const override;

    // Assigning here stores the number without calling the setter again. An override must store it
    // too, or the change is lost.
    virtual double set_x(double value) { return x = value; }
    virtual double set_y(double value) { return y = value; }

    Watched<double, FlxPoint> x{0}, y{0};
};

class FlxRect : public Object {
public:
    void construct(double x = 0, double y = 0, double width = 0, double height = 0) { set(x, y, width, height); }
    Ref<FlxRect> set(double x, double y, double width, double height);
    static Ref<FlxRect> get(double x = 0, double y = 0, double width = 0, double height = 0) {
        return make<FlxRect>(x, y, width, height);
    }
    std::string toString() const override;

    double x = 0, y = 0, width = 0, height = 0;
};
