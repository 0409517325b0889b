/*
 * Moves objects through the world and relates them to what a camera shows. An update first turns
 * the object, then lets the acceleration change its speed and the speed its place. Places are
 * written through set_x and set_y, so a subclass that overrides these carries along what hangs on
 * them. Places on screen come from getScreenPosition, on which the tests for a point and for being
 * on screen build.
 */
#include "engine/objects/FlxObject.hpp"

#include "engine/FlxG.hpp"

#include <cmath>

void FlxObject::construct(double newX, double newY, double newWidth, double newHeight) {
    x = newX;
    y = newY;
    width = newWidth;
    height = newHeight;
}

namespace {
// The way covered while the speed changes evenly.
double travel(double& speed, double acceleration, double elapsed) {
    // The mean of the speeds before and after, which is exact for an even acceleration at any
    // frame rate. Speed 100 with acceleration 50 over 0.5 seconds becomes 125 and covers 112.5 *
    // 0.5 = 56.25. The caller's speed is changed as well.
    const double before = speed;
    speed += acceleration * elapsed;
    return (before + speed) / 2 * elapsed;
}
} // namespace

void FlxObject::update(double elapsed) {
    if (!moves) return;
    // Comes before the return for objects at rest, so one can spin without moving.
    if (angularVelocity != 0) set_angle(angle + angularVelocity * elapsed);
    double speedX = velocity->x, speedY = velocity->y;
    const double accelerationX = acceleration->x, accelerationY = acceleration->y;
    if (speedX == 0 && speedY == 0 && accelerationX == 0 && accelerationY == 0) return;
    const double byX = travel(speedX, accelerationX, elapsed), byY = travel(speedY, accelerationY, elapsed);
    velocity->set(speedX, speedY);
    setPosition(x + byX, y + byY);
}

void FlxObject::setPosition(double newX, double newY) {
    set_x(newX);
    set_y(newY);
}

Ref<FlxObject> FlxObject::screenCenter(FlxAxes axes) {
    if (axes != FlxAxes::Y) set_x((FlxG::width - get_width()) / 2);
    if (axes != FlxAxes::X) set_y((FlxG::height - get_height()) / 2);
    return this;
}

Ref<FlxPoint> FlxObject::getMidpoint() const { return make<FlxPoint>(x + get_width() / 2, y + get_height() / 2); }

Ref<FlxPoint> FlxObject::getScreenPosition(const Ref<FlxCamera>& camera) const {
    const Ref<FlxCamera> view = camera ? camera : FlxG::get_camera();
    double left = x, top = y;
    if (pixelPerfectPosition) left = std::floor(left), top = std::floor(top);
    return make<FlxPoint>(left - view->scroll->x * scrollFactor->x, top - view->scroll->y * scrollFactor->y);
}

// The point lies in the world of the camera, which the object may see moved by its scroll factor.
bool FlxObject::overlapsPoint(const Ref<FlxPoint>& point, const Ref<FlxCamera>& camera) const {
    // The point is shifted by the full scroll, the corner by the scroll times the factor. With a
    // scroll of 100 and a factor of 0, an object at 10 is hit by a point at 115: 115 - 100 - 10 =
    // 5.
    const Ref<FlxCamera> view = camera ? camera : FlxG::get_camera();
    const Ref<FlxPoint> corner = getScreenPosition(view);
    const double atX = point->x - view->scroll->x - corner->x, atY = point->y - view->scroll->y - corner->y;
    return atX >= 0 && atY >= 0 && atX < width && atY < height;
}

ENUM(FlxAxes, "flixel.util.FlxAxes", X, Y, XY)

CLASS(FlxObject, "flixel.FlxObject", FlxBasic) {
    MEMBERS(x, y, width, height, angle, angularVelocity, velocity, acceleration, moves, scrollFactor,
            pixelPerfectPosition, setPosition, screenCenter, getMidpoint, getScreenPosition, overlapsPoint);
    METHOD(getPosition, [](FlxObject& self) { return make<FlxPoint>(self.x, self.y); });
    METHOD(getHitbox,
           [](FlxObject& self) { return make<FlxRect>(self.x, self.y, self.get_width(), self.get_height()); });
    METHOD(setSize, [](FlxObject& self, double width, double height) {
        self.set_width(width);
        self.set_height(height);
    });
    METHOD(overlaps, [](FlxObject& self, const Value& other) { return FlxG::overlap(Ref(&self), other); });
    // The margins cut the view on both sides, and an object that merely touches the edge of what
    // is left doesn't count as on screen.
    METHOD(isOnScreen, [](FlxObject& self, const Ref<FlxCamera>& camera = {}) {
        const FlxCamera& view = camera ? *camera : *FlxG::get_camera();
        const auto place = self.getScreenPosition(camera);
        const double marginX = view.get_viewMarginX(), marginY = view.get_viewMarginY();
        return place->x + self.get_width() > marginX && place->x < view.width - marginX &&
               place->y + self.get_height() > marginY && place->y < view.height - marginY;
    });
    // Acceleration isn't touched here, so an object that has some picks up speed again with its
    // next update.
    METHOD(reset, [](FlxObject& self, double x, double y) {
        self.revive();
        self.setPosition(x, y);
        self.velocity->set();
    });
}
