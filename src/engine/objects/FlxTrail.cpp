/*
 * Takes down the place and look of a sprite at intervals and shows these moments on a row of ever
 * fainter copies. construct() makes the copies once, still hidden. update() then puts the newest
 * moment in front and drops the oldest, so a moment wanders from copy to copy, and show() writes
 * it onto one. Moments and members are read by the same index, so the order of both matters.
 */
#include "engine/objects/FlxTrail.hpp"

void FlxTrail::construct(const Ref<FlxSprite>& newTarget, const Value& graphic, Or<int, 4> length, Or<int, 24> newDelay,
                         Or<double, 0.3> firstAlpha, Or<double, 0.069> diff) {
    FlxSpriteGroup::construct();
    target = newTarget;
    delay = newDelay;
    copiesFrames = graphic.isNull();
    constexpr int most = 1000;
    // With the defaults the copies get the alphas 0.3, 0.231, 0.162 and 0.093.
    for (int i = 0; i < std::min<int>(length, most); ++i) {
        const auto copy = make<FlxSprite>(0, 0, graphic);
        copy->set_alpha(firstAlpha - i * diff);
        // Hidden until there is a moment with its index.
        copy->exists = false;
        add(copy);
    }
}

void FlxTrail::destroy() {
    moments.clear();
    target = nullptr;
    FlxSpriteGroup::destroy();
}

void FlxTrail::update(double elapsed) {
    FlxSpriteGroup::update(elapsed);
    if (!target || ++updates < delay) return;
    updates = 0;
    const FlxSprite& now = *target;
    const auto& playing = *now.animation->curAnim;
    // A flip of the sprite and one of its animation cancel each other out, so only their
    // difference is kept.
    moments.push_front({now.x, now.y, now.angle, now.scale->x, now.scale->y, now.offset->x, now.offset->y,
                        now.origin->x, now.origin->y, now.flipX != (playing && playing->flipX),
                        now.flipY != (playing && playing->flipY), *now.frames, *now.frame});
    if (moments.size() > members.size()) moments.pop_back();
    for (size_t i = 0; i < moments.size(); ++i)
        if (const auto copy = members[i]) show(moments[i], *copy);
}

void FlxTrail::show(const Moment& moment, FlxSprite& copy) const {
    if (copiesFrames) {
        if (*copy.frames != moment.frames) copy.set_frames(moment.frames);
        copy.set_frame(moment.frame);
    }
    copy.setPosition(x + moment.x, y + moment.y);
    copy.angle = moment.angle;
    copy.scale->set(moment.scaleX, moment.scaleY);
    copy.offset->set(moment.offsetX, moment.offsetY);
    copy.origin->set(moment.originX, moment.originY);
    copy.scrollFactor->copyFrom(target->scrollFactor);
    copy.flipX = moment.flipX;
    copy.flipY = moment.flipY;
    copy.antialiasing = target->antialiasing;
    copy.exists = true;
}

CLASS(FlxTrail, "flixel.addons.effects.FlxTrail", FlxSpriteGroup) {}
