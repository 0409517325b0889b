#pragma once

#include "engine/animation/FlxAnimate.hpp"

namespace vexillua {

// What sprites made by scripts have in addition: a drawing offset for each animation, taken when it is played.
template <class Sprite> class ModchartOf : public Sprite {
public:
    void playAnim(const std::string& name, bool forced = false, bool reverse = false, int startFrame = 0) {
        if constexpr (std::is_base_of_v<FlxAnimate, Sprite>) this->anim->play(name, forced, reverse, startFrame);
        else this->animation->play(name, forced, reverse, startFrame);
        if (!animOffsets.has(name)) return;
        const List<double> at = animOffsets.get(name);
        this->offset->set(at[0], at[1]);
    }
    void addOffset(const std::string& name, double x = 0, double y = 0) { animOffsets.set(name, {x, y}); }

    Map<List<double>> animOffsets;
};

class ModchartSprite : public ModchartOf<FlxSprite> {
public:
    void construct(double x = 0, double y = 0);
};

class ModchartAnimateSprite : public ModchartOf<FlxAnimate> {
public:
    void construct(double x = 0, double y = 0, const Maybe<std::string>& path = {}, const Value& settings = {});
};

} // namespace vexillua
