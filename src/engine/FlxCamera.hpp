#pragma once

#include "engine/FlxObject.hpp"

// A view into the world, drawn in the order of FlxG.cameras.list.
class FlxCamera : public FlxBasic {
public:
    void construct(int x = 0, int y = 0, int width = 0, int height = 0, Or<double, 1.0> zoom = {});
    // Covers the view with a colour, over what was drawn before.
    void fill(int color);

    double x = 0, y = 0;
    int width = 0, height = 0;
    Ref<FlxPoint> scroll = make<FlxPoint>();
    double zoom = 1;
    int bgColor = int(0xFF000000);
};
