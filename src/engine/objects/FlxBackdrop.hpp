#pragma once

#include "engine/objects/FlxSprite.hpp"

// A picture that repeats itself across the whole view, in one direction or in both.
class FlxBackdrop : public FlxSprite {
public:
    void construct(const Value& graphic = {}, Or<FlxAxes, FlxAxes::XY> repeatAxes = {}, double spacingX = 0,
                   double spacingY = 0);

protected:
    void drawOn(FlxCamera& camera) override;

private:
    FlxAxes repeated = FlxAxes::XY;
    double gapX = 0, gapY = 0;
};
