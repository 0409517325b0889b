#pragma once

#include "engine/objects/FlxSprite.hpp"

namespace objects {

// A piece of scenery: a still picture, or one that moves to the beat.
class BGSprite : public FlxSprite {
public:
    void construct(const std::string& image = "", double x = 0, double y = 0, Or<double, 1.0> scrollX = {},
                   Or<double, 1.0> scrollY = {}, const List<std::string>& animations = List<std::string>(Null()),
                   bool looped = false);
    virtual void dance(bool force = false);

    Maybe<std::string> idleAnim;
    bool endless = false; // beyond its left and right edge it goes on as its mirror image

protected:
    void drawOn(FlxCamera& camera) override;
};

} // namespace objects
