#pragma once

#include "engine/objects/FlxGroup.hpp"
#include "engine/objects/FlxSprite.hpp"

// A group that is a sprite itself: members take part in its place, alpha, scroll factor, scale, tint and blend mode,
// and each turns and flips in its own place with it.
class FlxTypedSpriteGroup : public GroupOf<FlxSprite> {
public:
    void construct(double x = 0, double y = 0);
    bool overlapsPoint(const Ref<FlxPoint>& point, const Ref<FlxCamera>& camera = {}) const override;

    double set_x(double value) override;
    double set_y(double value) override;
    double set_alpha(double value) override;
    int set_color(int value) override;
    BlendMode set_blend(BlendMode value) override;
    double set_angle(double value) override;
    bool set_flipX(bool value) override;
    bool set_flipY(bool value) override;
    // They span all members and can't be set.
    double get_width() const override;
    double get_height() const override;
    double set_width(double) override { return get_width(); }
    double set_height(double) override { return get_height(); }

    // In C++, too, `group->width` is the present one.
    struct Span {
        const FlxTypedSpriteGroup* group;
        double (FlxTypedSpriteGroup::*measure)() const;
        operator double() const { return (group->*measure)(); }
    };
    const Span width{this, &FlxTypedSpriteGroup::get_width}, height{this, &FlxTypedSpriteGroup::get_height};

protected:
    void joined(FlxSprite& member) override;
    void left(FlxSprite& member) override;
};

class FlxSpriteGroup : public FlxTypedSpriteGroup {};
