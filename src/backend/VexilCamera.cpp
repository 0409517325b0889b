#include "backend/VexilCamera.hpp"

#include "engine/FlxSprite.hpp"

#include <cmath>

namespace backend {

void VexilCamera::update(double elapsed) {
    if (target) updateFollowDelta(elapsed);
    updateScroll();
    updateFlash(elapsed);
    updateFade(elapsed);
    flashSprite->filters = filtersEnabled ? filters : List<Ref<BitmapFilter>>(Null());
    updateFlashSpritePosition();
    updateShake(elapsed);
}

double VexilCamera::set_followLerp(double value) { return followLerp = value; }

void VexilCamera::updateFollowDelta(double elapsed) {
    if (deadzone) aimWithDeadzone();
    else {
        _point->copyFrom(target->getMidpoint());
        _point->set(_point->x + targetOffset->x, _point->y + targetOffset->y);
        _scrollTarget->set(_point->x - width * 0.5, _point->y - height * 0.5);
    }
    const double share = 1 - std::exp(-elapsed * followLerp);
    scroll->set(scroll->x + (_scrollTarget->x - scroll->x) * share,
                scroll->y + (_scrollTarget->y - scroll->y) * share);
}

namespace {
// One axis of a view that turns over like a page.
double pageTo(double aim, double from, double size, double scroll, double length, double margin) {
    const double start = scroll + margin, end = scroll + length - margin;
    if (from >= end) return aim + length - 2 * margin;
    if (from + size < start) return aim - (length - 2 * margin);
    return aim;
}

// One axis of a view that is pushed along by the edges of a zone.
double pushTo(double aim, double from, double size, double zone, double zoneSize) {
    aim = std::min(aim, from - zone);
    return std::max(aim, from + size - zone - zoneSize);
}
} // namespace

void VexilCamera::aimWithDeadzone() {
    const double x = target->x + targetOffset->x, y = target->y + targetOffset->y;
    const Ref<FlxPoint> aim = _scrollTarget;
    if (style == SCREEN_BY_SCREEN) {
        aim->set(pageTo(aim->x, x, target->width, scroll->x, width, get_viewMarginX()),
                 pageTo(aim->y, y, target->height, scroll->y, height, get_viewMarginY()));
        bindScrollPos(aim);
        return;
    }
    aim->set(pushTo(aim->x, x, target->width, deadzone->x, deadzone->width),
             pushTo(aim->y, y, target->height, deadzone->y, deadzone->height));
    if (!target.as<FlxSprite>()) return;
    if (!_lastTargetPosition) _lastTargetPosition = make<FlxPoint>(target->x, target->y);
    aim->set(aim->x + (target->x - _lastTargetPosition->x) * followLead->x,
             aim->y + (target->y - _lastTargetPosition->y) * followLead->y);
    _lastTargetPosition->set(target->x, target->y);
}

} // namespace backend

CLASS(backend::VexilCamera, "backend.VexilCamera", FlxCamera) { MEMBERS(update, updateFollowDelta, set_followLerp); }
