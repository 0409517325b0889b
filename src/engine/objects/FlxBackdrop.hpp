#pragma once

#include "engine/objects/FlxSprite.hpp"

// A picture that repeats itself across the whole view, in one direction or in both.
class FlxBackdrop : public FlxSprite {
public:
    void construct(const Value& graphic = {}, Or<FlxAxes, FlxAxes::XY> repeatAxes = {}, double spacingX = 0,
                   double spacingY = 0);

    FlxAxes repeatAxes = FlxAxes::XY;
    Always<FlxPoint> spacing = make<FlxPoint>(); // between two pictures

protected:
    void drawOn(FlxCamera& camera) override;
};
