#pragma once

#include "engine/objects/FlxSprite.hpp"

namespace objects {

// The box beside an option that is on or off.
class CheckboxThingie : public FlxSprite {
public:
    void construct(double x = 0, double y = 0, bool checked = false);
    void update(double elapsed) override;
    void destroy() override;
    bool set_daValue(bool value);
    void animationFinished(const std::string& name);

    Ref<FlxSprite> sprTracker;
    Watched<bool, CheckboxThingie> daValue{false};
    bool copyAlpha = true;
    double offsetX = 0, offsetY = 0;

private:
    void show(const char* name);
};

} // namespace objects
