/*
 * Keeps a short history of a sprite's looks, at most one moment for each member of the group.
 */
#pragma once

#include "engine/objects/FlxSpriteGroup.hpp"

#include <deque>

// Fading copies of a sprite at the places where it was.
class FlxTrail : public FlxSpriteGroup {
public:
    void construct(const Ref<FlxSprite>& target = {}, const Value& graphic = {}, Or<int, 4> length = {},
                   Or<int, 24> delay = {}, Or<double, 0.3> alpha = {}, Or<double, 0.069> diff = {});
    void update(double elapsed) override;
    void destroy() override;

private:
    // Holds the frame itself, so a copy can show it after the target has moved on to another.
    struct Moment {
        double x, y, angle, scaleX, scaleY, offsetX, offsetY, originX, originY;
        bool flipX, flipY;
        Ref<FlxFramesCollection> frames;
        Ref<FlxFrame> frame;
    };
    void show(const Moment& moment, FlxSprite& copy) const;

    Ref<FlxSprite> target;
    std::deque<Moment> moments; // the latest first
    // `updates` counts from the last moment taken.
    int delay = 24, updates = 0;
    // False when a graphic was given, which the copies then keep.
    bool copiesFrames = true;
};
