#pragma once

#include <algorithm>

// Where the game's logical picture lies in the window: as large as fits, in the middle.
struct Fit {
    double scale = 1, x = 0, y = 0;

    Fit() = default;
    Fit(double width, double height, double windowWidth, double windowHeight)
        : scale(std::min(windowWidth / width, windowHeight / height))
        , x((windowWidth - width * scale) / 2)
        , y((windowHeight - height * scale) / 2) {
        if (!(scale > 0)) *this = {}; // a window may report no size at all
    }
};
