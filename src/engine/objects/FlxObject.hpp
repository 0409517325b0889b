/*
 * Declares a box that has a place, a size and a motion. The fields hold the values, while the
 * virtual setters and getters let subclasses add to a change or work out a size of their own.
 */
#pragma once

#include "engine/objects/FlxBasic.hpp"
#include "engine/values/FlxPoint.hpp"

enum class FlxAxes { X, Y, XY };

// Something with a place and a hit box in the world.
class FlxObject : public FlxBasic {
public:
    void construct(double x = 0, double y = 0, double width = 0, double height = 0);
    void update(double elapsed) override;

    virtual double set_x(double value) { return x = value; }
    virtual double set_y(double value) { return y = value; }
    // Code that must also suit groups asks here and not the field, as a group measures its
    // members.
    virtual double get_width() const { return width; }
    virtual double get_height() const { return height; }
    virtual double set_width(double value) { return width = value; }
    virtual double set_height(double value) { return height = value; }
    virtual double set_angle(double value) { return angle = value; }

    void setPosition(double x = 0, double y = 0);
    Ref<FlxObject> screenCenter(FlxAxes axes = FlxAxes::XY);
    Ref<FlxPoint> getMidpoint() const;
    Ref<FlxPoint> getScreenPosition(const Ref<FlxCamera>& camera = {}) const;
    virtual bool overlapsPoint(const Ref<FlxPoint>& point, const Ref<FlxCamera>& camera = {}) const;

    Watched<double, FlxObject> x{0}, y{0}, width{0}, height{0};
    double angle = 0, angularVelocity = 0; // degrees, and degrees a second
    Always<FlxPoint> velocity = make<FlxPoint>(), acceleration = make<FlxPoint>();
    // At 1 the object scrolls fully with the world, at 0 it stays fixed on the screen.
    Always<FlxPoint> scrollFactor = make<FlxPoint>(1, 1);
    // When false, update leaves place, angle and velocity alone; the setters still work.
    bool moves = true;
    bool pixelPerfectPosition = false;
};
