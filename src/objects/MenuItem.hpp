#pragma once

#include "engine/objects/FlxSprite.hpp"

namespace objects {

// The title of a week in the story menu: glides to its place and flashes when it is chosen.
class MenuItem : public FlxSprite {
public:
    void construct(double x = 0, double y = 0, const std::string& weekName = "");
    void update(double elapsed) override;
    bool set_isFlashing(Or<bool, true> value);

    double targetY = 0; // its distance from the chosen one
    Watched<bool, MenuItem> isFlashing{false};
    double _flashingElapsed = 0;
    int _flashColor = int(0xFF33FFFF), flashes_ps = 6;
};

} // namespace objects
