#pragma once

#include "core/Convert.hpp"

class FlxMath {
public:
    // Both ends belong to the range.
    static int wrap(int value, int min, int max);
    static double bound(double value, Maybe<double> min = {}, Maybe<double> max = {});
    static double remapToRange(double value, double from1, double to1, double from2, double to2) {
        return from2 + (value - from1) * (to2 - from2) / (to1 - from1);
    }
    static double lerp(double from, double to, double ratio) { return from + (to - from) * ratio; }
    // Halves go up.
    static double roundDecimal(double value, int precision);
};
