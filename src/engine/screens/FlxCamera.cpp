/*
 * Moves a camera from update to update: it follows a target, keeps the scroll within its bounds
 * and advances flash, fade and shake. Following comes first, in two steps: aim works out where the
 * view should be, and approach goes a share of the way there. Then updateView limits the scroll
 * and hands filters and position to flashSprite, where the drawing picks them up. Flash and fade
 * leave behind only a colour and a strength, which render turns into covers over the picture.
 */
#include "engine/screens/FlxCamera.hpp"

#include "engine/FlxG.hpp"
#include "engine/objects/FlxSprite.hpp"

#include <random>

void FlxCamera::construct(int atX, int atY, int newWidth, int newHeight, Or<double, 1.0> newZoom) {
    x = atX;
    y = atY;
    // A size of zero or less stands for that of the game.
    width = newWidth > 0 ? newWidth : FlxG::width;
    height = newHeight > 0 ? newHeight : FlxG::height;
    set_zoom(newZoom);
    followLerp = 60.0 / FlxG::updateFramerate;
    updateFlashSpritePosition();
    if (const auto before = FlxG::cameras ? FlxG::cameras->list.back() : nullptr) bgColor = before->bgColor;
}

void FlxCamera::destroy() {
    target = nullptr;
    filters = flashSprite->filters = List<Ref<BitmapFilter>>(Null());
    flashing = fading = {};
    shakeDone = nullptr;
    shaking = 0;
    picture = otherPicture = nullptr;
    FlxBasic::destroy();
}

void FlxCamera::update(double elapsed) {
    if (target) updateFollow();
    updateView(elapsed);
}

void FlxCamera::updateView(double elapsed) {
    updateScroll();
    updateFlash(elapsed);
    updateFade(elapsed);
    flashSprite->filters = filtersEnabled ? filters : List<Ref<BitmapFilter>>(Null());
    // Puts the sprite back to the camera's place before updateShake moves it, so that the swings
    // of several updates don't add up.
    updateFlashSpritePosition();
    updateShake(elapsed);
}

void FlxCamera::follow(const Ref<FlxObject>& newTarget, int newStyle, const Maybe<double>& lerp) {
    target = newTarget;
    style = newStyle;
    // This replaces any zone set before, so a zone of one's own has to be set after the call.
    // Without one, aim centres the target.
    deadzone = style == SCREEN_BY_SCREEN ? make<FlxRect>(0, 0, width, height) : nullptr;
    _lastTargetPosition = nullptr;
    // The styles with a zone move on from the last aim, so it has to start at the present scroll.
    _scrollTarget->copyFrom(scroll);
    if (lerp) set_followLerp(*lerp);
}

double FlxCamera::set_followLerp(double value) {
    return followLerp = std::clamp(value, 0.0, 60.0 / FlxG::updateFramerate);
}

// The rate is meant for 60 updates a second: 0.04 at 120 updates gives a share of 0.02. At 30
// updates the rate may be as high as 2, which would give 4, so the limit of 1 keeps the view from
// overshooting.
void FlxCamera::updateFollow() { approach(std::min(1.0, followLerp * 60 / FlxG::updateFramerate)); }

void FlxCamera::approach(double share) {
    aim();
    scroll->set(scroll->x + (_scrollTarget->x - scroll->x) * share, scroll->y + (_scrollTarget->y - scroll->y) * share);
}

void FlxCamera::snapToTarget() {
    if (!target) return;
    aim();
    scroll->copyFrom(_scrollTarget);
}

void FlxCamera::focusOn(const Ref<FlxPoint>& point) { scroll->set(point->x - width * 0.5, point->y - height * 0.5); }

namespace {
// One axis of a view that turns over like a page when the target leaves it.
double page(double aim, double from, double size, double scroll, double length, double margin) {
    // The target has to be wholly outside before the page turns, and a page is the visible part
    // only. At length 1280 and zoom 2 the margin is 320: with the scroll at 0, a target starting
    // at 960 moves the aim on by 640.
    if (from >= scroll + length - margin) return aim + length - 2 * margin;
    if (from + size < scroll + margin) return aim - (length - 2 * margin);
    return aim;
}

// One axis of a view that the target pushes along by the edges of a zone.
double push(double aim, double from, double size, double zone, double zoneSize) {
    // For a zone from 400 to 600 and a target 50 wide at 700, the aim may lie from 150 to 300: 0
    // becomes 150, while 200 stays. When the target is wider than the zone, its far edge decides.
    return std::max(std::min(aim, from - zone), from + size - zone - zoneSize);
}
} // namespace

void FlxCamera::aim() {
    // The same point as `_scrollTarget`, not a copy: setting it is the result of this method.
    const Ref<FlxPoint> aimed = _scrollTarget;
    if (!deadzone) {
        _point->copyFrom(target->getMidpoint());
        _point->set(_point->x + targetOffset->x, _point->y + targetOffset->y);
        aimed->set(_point->x - width * 0.5, _point->y - height * 0.5);
        return;
    }
    const double left = target->x + targetOffset->x, top = target->y + targetOffset->y;
    if (style == SCREEN_BY_SCREEN) {
        aimed->set(page(aimed->x, left, target->get_width(), scroll->x, width, get_viewMarginX()),
                   page(aimed->y, top, target->get_height(), scroll->y, height, get_viewMarginY()));
        bindScrollPos(aimed);
    } else
        aimed->set(push(aimed->x, left, target->get_width(), deadzone->x, deadzone->width),
                   push(aimed->y, top, target->get_height(), deadzone->y, deadzone->height));
    if (!target.as<FlxSprite>()) return;
    // The first time the last position equals the present one, so the lead adds nothing. Later a
    // step of 3 pixels with a lead of 2 shifts the aim by 6.
    if (!_lastTargetPosition) _lastTargetPosition = make<FlxPoint>(target->x, target->y);
    aimed->set(aimed->x + (target->x - _lastTargetPosition->x) * followLead->x,
               aimed->y + (target->y - _lastTargetPosition->y) * followLead->y);
    _lastTargetPosition->set(target->x, target->y);
}

void FlxCamera::updateScroll() { bindScrollPos(scroll); }

Ref<FlxPoint> FlxCamera::bindScrollPos(const Ref<FlxPoint>& point) const {
    if (!scrollBounds) return point;
    // The margin makes the visible part, not the unzoomed view, stop at the bounds. For bounds
    // from 0 to 2000, length 1280 and margin 320, the scroll runs from -320 to 1040. When the
    // bounds are smaller than what is visible, the far edge wins, as the minimum is taken last.
    const auto bound = [](double value, double from, double size, double length, double margin) {
        return std::min(std::max(value, from - margin), from + size - length + margin);
    };
    return point->set(bound(point->x, scrollBounds->x, scrollBounds->width, width, get_viewMarginX()),
                      bound(point->y, scrollBounds->y, scrollBounds->height, height, get_viewMarginY()));
}

void FlxCamera::Effect::start(int newColor, double newDuration, bool newVanishes, const Function& newOnComplete) {
    color = newColor;
    duration = newDuration;
    vanishes = newVanishes;
    strength = vanishes ? 1 : 0;
    running = true;
    onComplete = newOnComplete;
}

void FlxCamera::Effect::update(double elapsed) {
    if (!running) return;
    // Without a duration the effect is complete at the next update.
    const double step = duration > 0 ? elapsed / duration : 1;
    strength = vanishes ? std::max(0.0, strength - step) : std::min(1.0, strength + step);
    // The comparison can be exact because the limits above yield just 0 or 1 at the end. A cover
    // that grew keeps its strength of 1 and stays on the picture until another effect or stopFX
    // replaces it.
    if (strength != (vanishes ? 0 : 1)) return;
    running = false;
    // Ended and emptied before the call, so that the function can start the same effect again,
    // even without force, and its new function isn't lost.
    if (const Function done = std::exchange(onComplete, nullptr)) done();
}

void FlxCamera::flash(int color, double duration, const Function& onComplete, bool force) {
    if (force || !flashing.running) flashing.start(color, duration, true, onComplete);
}

void FlxCamera::fade(int color, double duration, bool fadeIn, const Function& onComplete, bool force) {
    // Fading in means that the cover vanishes, from strength 1 to 0.
    if (force || !fading.running) fading.start(color, duration, fadeIn, onComplete);
}

void FlxCamera::stopFX() {
    // This also takes away the cover that a finished fade left. The functions that wait for an end
    // aren't called.
    flashing = fading = {};
    shaking = 0;
}

void FlxCamera::updateFlash(double elapsed) { flashing.update(elapsed); }

void FlxCamera::updateFade(double elapsed) { fading.update(elapsed); }

void FlxCamera::shake(double intensity, double duration, const Function& onComplete, Or<bool, true> force,
                      Or<FlxAxes, FlxAxes::XY> axes) {
    if (!force && shaking > 0) return;
    shakeIntensity = intensity;
    shaking = duration;
    shakeDone = onComplete;
    shakeAxes = axes;
}

void FlxCamera::updateFlashSpritePosition() {
    flashSprite->x = x;
    flashSprite->y = y;
}

void FlxCamera::updateShake(double elapsed) {
    if (shaking <= 0) return;
    shaking -= elapsed;
    if (shaking <= 0) {
        // The sprite is already back in its place here, and the function may start the next shake.
        if (const Function done = std::exchange(shakeDone, nullptr)) done();
        return;
    }
    static std::minstd_rand random; // not the game's: a shaking screen mustn't change what chance brings
    const auto swing = [&](int size) {
        // An intensity of 0.05 at width 1280 and zoom 1 swings by up to 64 pixels either way,
        // drawn anew at each update.
        return std::uniform_real_distribution(-1.0, 1.0)(random) * shakeIntensity * size * zoom;
    };
    if (shakeAxes != FlxAxes::Y) flashSprite->x += swing(width);
    if (shakeAxes != FlxAxes::X) flashSprite->y += swing(height);
}

CLASS(FlxCamera, "flixel.FlxCamera", FlxBasic) {
    MEMBERS(x, y, width, height, scroll, zoom, angle, alpha, bgColor, target, targetOffset, followLead, deadzone, style,
            scrollBounds, followLerp, viewMarginX, viewMarginY, filters, filtersEnabled, setFilters, _scrollTarget,
            _point, _lastTargetPosition, follow, snapToTarget, focusOn, flash, fade, shake, stopFX, updateFollow,
            updateScroll, updateFlash, updateFade, updateFlashSpritePosition, updateShake, bindScrollPos);
    GETTER(flashSprite, [](FlxCamera& self) { return self.flashSprite; }); // not to be replaced
    // These four tell the visible part of the world: at width 1280, zoom 2 and scroll 0 it begins
    // at 320 and is 640 wide.
    GETTER(viewX, [](FlxCamera& self) { return self.scroll->x + self.get_viewMarginX(); });
    GETTER(viewY, [](FlxCamera& self) { return self.scroll->y + self.get_viewMarginY(); });
    GETTER(viewWidth, [](FlxCamera& self) { return self.width / self.zoom; });
    GETTER(viewHeight, [](FlxCamera& self) { return self.height / self.zoom; });
    METHOD(setPosition, [](FlxCamera& self, double x = 0, double y = 0) {
        self.x = x;
        self.y = y;
    });
    METHOD(setSize, [](FlxCamera& self, int width, int height) {
        self.width = width;
        self.height = height;
    });
    METHOD(setScrollBoundsRect, [](FlxCamera& self, double x = 0, double y = 0, double width = 0, double height = 0) {
        self.scrollBounds = make<FlxRect>(x, y, width, height);
    });
    STATICS(LOCKON, SCREEN_BY_SCREEN);
}
