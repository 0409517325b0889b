/*
 * Gives each positioned object points of its own for scale, offset and origin.
 */
#pragma once

#include "engine/FlxObject.hpp"

// An object with a picture.
class FlxSprite : public FlxObject {
public:
    void construct(double x = 0, double y = 0, const Value& graphic = {});

    Ref<FlxPoint> scale = make<FlxPoint>(1, 1);
    Ref<FlxPoint> offset = make<FlxPoint>(), origin = make<FlxPoint>();
};
