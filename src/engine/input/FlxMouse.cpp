/*
 * Keeps the pointer's place, buttons and wheel from input events and converts the place into a
 * camera's view or world. take stores logical pixels; getScreenPosition undoes the camera's
 * position and zoom, and inWorld adds its scroll. endFrame has to run after the frame's code has
 * read the mouse, since it clears the changes and remembers the place that the next deltas are
 * measured from.
 */
#include "engine/input/FlxMouse.hpp"

#include "engine/FlxG.hpp"

Ref<FlxPoint> FlxMouse::getScreenPosition(const Ref<FlxCamera>& camera) const {
    const Ref<FlxCamera> view = camera ? camera : FlxG::get_camera();
    const double zoom = view->zoom, width = view->width, height = view->height;
    // Zoom works around the middle of the view, so the middle is taken off before dividing and put
    // back after. With the camera at 0, a width of 800 and a zoom of 2, screenX 600 gives (600 -
    // 400) / 2 + 400 = 500.
    return make<FlxPoint>((screenX - view->x - width / 2) / zoom + width / 2,
                          (screenY - view->y - height / 2) / zoom + height / 2);
}

Ref<FlxPoint> FlxMouse::inWorld(const Ref<FlxCamera>& camera) const {
    // Resolved once here, so that the place and the scroll come from the same camera.
    const Ref<FlxCamera> view = camera ? camera : FlxG::get_camera();
    const Ref<FlxPoint> point = getScreenPosition(view);
    return point->set(point->x + view->scroll->x, point->y + view->scroll->y);
}

bool FlxMouse::set_visible(bool value) {
    platform::Input::showPointer(value);
    return visible = value;
}

// Searches groups to any depth and stops at the first hit. Members that don't exist are skipped,
// but the object first asked about isn't checked for that.
static bool covers(const Ref<FlxBasic>& object, const Ref<FlxPoint>& point, const Ref<FlxCamera>& camera) {
    if (const auto group = object.as<FlxTypedGroup>()) {
        for (const auto& member : group->members)
            if (member && member->exists && covers(member, point, camera)) return true;
        return false;
    }
    // Something that is neither a group nor a FlxObject has no area to hit.
    const auto solid = object.as<FlxObject>();
    return solid && solid->overlapsPoint(point, camera);
}

bool FlxMouse::overlaps(const Ref<FlxBasic>& object, const Ref<FlxCamera>& camera) const {
    return covers(object, inWorld(camera), camera);
}

void FlxMouse::take(const platform::InputEvent& event) {
    using enum platform::InputEvent::Kind;
    switch (event.kind) {
    case PointerDown:
        buttons->press(event.code);
        break;
    case PointerUp:
        buttons->release(event.code);
        break;
    case PointerMove:
        break;
    case Wheel:
        // Added up, as several wheel events may come before endFrame sets it back to 0. Returning
        // here leaves the pointer's place as it was.
        wheel = wheel + int(event.y);
        return;
    default:
        return;
    }
    // Presses and releases bring a place too, so a click counts where it happened even without a
    // move before it.
    screenX = event.x;
    screenY = event.y;
}

void FlxMouse::endFrame() {
    forgetChanges();
    wheel = 0;
    // Taken with the camera as it is now. If the camera scrolls afterwards, deltaX and deltaY
    // change although the pointer rests.
    const auto place = inWorld({});
    lastX = place->x;
    lastY = place->y;
    lastScreenX = screenX;
    lastScreenY = screenY;
}

CLASS(FlxMouse, "flixel.input.mouse.FlxMouse", Object) {
    MEMBERS(x, y, screenX, screenY, deltaX, deltaY, deltaScreenX, deltaScreenY, moved);
    MEMBERS(pressed, justPressed, justReleased, pressedMiddle, justPressedMiddle, justReleasedMiddle, pressedRight,
            justPressedRight, justReleasedRight);
    MEMBERS(wheel, visible, getScreenPosition, overlaps);
    GETTER(released, [](FlxMouse& self) { return !self.get_pressed(); });
    METHOD(getPosition, [](FlxMouse& self) { return make<FlxPoint>(self.get_x(), self.get_y()); });
    METHOD(getWorldPosition, [](FlxMouse& self, const Ref<FlxCamera>& camera = {}) {
        const Ref<FlxCamera> view = camera ? camera : FlxG::get_camera();
        const auto place = self.getScreenPosition(view);
        return place->set(place->x + view->scroll->x, place->y + view->scroll->y);
    });
}
