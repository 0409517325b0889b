/*
 * Lets a group of sprites act as one sprite by passing its changes on to the members. Members hold
 * places in the world, not relative to the group, so joining adds the group's place, leaving
 * subtracts it and moving shifts them by the difference. Setters that work with a difference or
 * ratio need the group's old value. Scale and scroll factor are points that can change on their
 * own, so the group has special ones that forward each change.
 */
#include "engine/objects/FlxSpriteGroup.hpp"

#include <limits>

namespace {
// A group's scale or scroll factor: each change reaches the same point of every member.
class SharedPoint : public FlxPoint {
public:
    double set_x(double value) override {
        each([=](FlxPoint& point) { point.set_x(value); });
        return FlxPoint::set_x(value);
    }
    double set_y(double value) override {
        each([=](FlxPoint& point) { point.set_y(value); });
        return FlxPoint::set_y(value);
    }

    List<Ref<FlxSprite>> members{Null()};
    Always<FlxPoint> FlxSprite::*which = nullptr;

private:
    void each(const auto& change) const {
        // There is no list yet while construct gives the point its first value.
        if (!members) return;
        for (const auto& member : members)
            if (member) change(*((*member).*which));
    }
};
} // namespace

void FlxTypedSpriteGroup::construct(double atX, double atY) {
    FlxSprite::construct(atX, atY);
    const auto shared = [&](Always<FlxPoint> FlxSprite::*which) {
        const auto point = make<SharedPoint>();
        point->set(1, 1);
        point->members = members;
        point->which = which;
        // Replaces the ordinary point that the sprite was made with.
        this->*which = point;
    };
    shared(&FlxSprite::scale);
    shared(&FlxSprite::scrollFactor);
}

void FlxTypedSpriteGroup::joined(FlxSprite& member) {
    // A member at 10 that joins a group at 100 moves to 110. Scale, colour, angle and flips aren't
    // applied here; they arrive with the group's next change.
    member.setPosition(member.x + x, member.y + y);
    member.set_alpha(member.alpha * alpha);
    member.scrollFactor->copyFrom(scrollFactor);
    if (blend != BlendMode::NORMAL) member.set_blend(blend);
}

// Only the place is turned back; alpha, scroll factor and blend mode stay as the group left them.
void FlxTypedSpriteGroup::left(FlxSprite& member) { member.setPosition(member.x - x, member.y - y); }

// One axis alone: with both, each group in a group would double the work.
double FlxTypedSpriteGroup::set_x(double value) {
    // The group's own x must change last, because the difference is taken from the old one. From
    // 100 to 130, a member at 110 goes to 140.
    for (const auto& member : members)
        if (member) member->set_x(member->x + (value - x));
    return FlxSprite::set_x(value);
}

double FlxTypedSpriteGroup::set_y(double value) {
    for (const auto& member : members)
        if (member) member->set_y(member->y + (value - y));
    return FlxSprite::set_y(value);
}

double FlxTypedSpriteGroup::set_alpha(double value) {
    const double before = alpha;
    FlxSprite::set_alpha(value);
    // Members keep their proportions: when the group goes from 0.8 to 0.4, a member at 0.6 goes to
    // 0.3. From 0 there is no ratio, so they all take the group's alpha.
    for (const auto& member : members)
        if (member && alpha != before) member->set_alpha(before > 0 ? member->alpha * alpha / before : *alpha);
    return alpha;
}

int FlxTypedSpriteGroup::set_color(int value) {
    // The colour replaces that of each member and isn't mixed with it.
    for (const auto& member : members)
        if (member) member->set_color(value);
    return FlxSprite::set_color(value);
}

BlendMode FlxTypedSpriteGroup::set_blend(BlendMode value) {
    for (const auto& member : members)
        if (member) member->set_blend(value);
    return FlxSprite::set_blend(value);
}

double FlxTypedSpriteGroup::set_angle(double value) {
    for (const auto& member : members)
        if (member) member->set_angle(member->angle + (value - angle));
    return FlxSprite::set_angle(value);
}

bool FlxTypedSpriteGroup::set_flipX(bool value) {
    // Toggles only on a real change, so a member that was flipped the other way stays opposite to
    // the rest.
    for (const auto& member : members)
        if (member && value != flipX) member->set_flipX(!member->flipX);
    return FlxSprite::set_flipX(value);
}

bool FlxTypedSpriteGroup::set_flipY(bool value) {
    for (const auto& member : members)
        if (member && value != flipY) member->set_flipY(!member->flipY);
    return FlxSprite::set_flipY(value);
}

namespace {
double span(const List<Ref<FlxSprite>>& members, const auto& from, const auto& size) {
    // Members at 10 and 50 with widths 20 and 30 span 80 - 10 = 70. Without members the difference
    // is minus infinity, which the limit below turns into 0.
    double first = std::numeric_limits<double>::infinity(), last = -first;
    for (const auto& member : members) {
        if (!member) continue;
        first = std::min(first, from(*member));
        last = std::max(last, from(*member) + size(*member));
    }
    return std::max(0.0, last - first);
}
} // namespace

double FlxTypedSpriteGroup::get_width() const {
    return span(
        members, [](auto& member) -> double { return member.x; }, [](auto& member) { return member.get_width(); });
}

double FlxTypedSpriteGroup::get_height() const {
    return span(
        members, [](auto& member) -> double { return member.y; }, [](auto& member) { return member.get_height(); });
}

// Gaps between members don't count as hit, though they lie within the group's width and height.
bool FlxTypedSpriteGroup::overlapsPoint(const Ref<FlxPoint>& point, const Ref<FlxCamera>& camera) const {
    for (const auto& member : members)
        if (member && member->exists && member->overlapsPoint(point, camera)) return true;
    return false;
}

CLASS(FlxTypedSpriteGroup, "flixel.group.FlxTypedSpriteGroup", FlxSprite) {
    MEMBERS(members, length, add, insert, remove, replace, recycle, forEach, forEachAlive, forEachDead, countLiving,
            countDead, getFirstAlive, getFirstDead, getRandom, clear, sort);
}
CLASS(FlxSpriteGroup, "flixel.group.FlxSpriteGroup", FlxTypedSpriteGroup) {}
