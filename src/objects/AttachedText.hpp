#pragma once

#include "objects/Alphabet.hpp"

namespace objects {

// A text that stays beside a sprite.
class AttachedText : public Alphabet {
public:
    void construct(const std::string& text = "", double offsetX = 0, double offsetY = 0, bool bold = false,
                   Or<double, 1.0> scale = {});
    void update(double elapsed) override;
    void destroy() override;

    double offsetX = 0, offsetY = 0;
    Ref<FlxSprite> sprTracker;
    bool copyVisible = true, copyAlpha = false;
};

// A sprite that stays beside another one.
class AttachedSprite : public FlxSprite {
public:
    // With an animation the file is an atlas.
    void construct(const std::string& file = "", const Maybe<std::string>& anim = {}, const std::string& library = "",
                   bool loop = false);
    void update(double elapsed) override;
    void destroy() override;

    Ref<FlxSprite> sprTracker;
    double xAdd = 0, yAdd = 0, angleAdd = 0, alphaMult = 1;
    bool copyAngle = true, copyAlpha = true, copyVisible = false;
};

} // namespace objects
