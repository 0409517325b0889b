/*
 * Offers number helpers that keep no state. inBounds asks bound whether the value would change, so
 * both ends count as inside and a missing limit leaves its side open.
 */
#pragma once

#include "core/Convert.hpp"

#include <cmath>

class FlxMath {
public:
    // Both ends belong to the range.
    static int wrap(int value, int min, int max);
    static double bound(double value, Maybe<double> min = {}, Maybe<double> max = {});
    // Doesn't stop at the ends: 15 taken from 0..10 to 0..100 gives 150. from1 and to1 must
    // differ, since their distance is the divisor.
    static double remapToRange(double value, double from1, double to1, double from2, double to2) {
        return from2 + (value - from1) * (to2 - from2) / (to1 - from1);
    }
    static double lerp(double from, double to, double ratio) { return from + (to - from) * ratio; }
    static bool inBounds(double value, const Maybe<double>& min, const Maybe<double>& max) {
        return bound(value, min, max) == value;
    }
    static bool equal(double a, double b, Or<double, 0.0000001> difference = {}) {
        return std::abs(a - b) <= difference;
    }
    // Zero counts as positive.
    static int signOf(double value) { return value < 0 ? -1 : 1; }
    static bool isEven(double value) { return std::fmod(value, 2) == 0; }
    // Whatever isn't even is odd, fractions such as 2.5 included.
    static bool isOdd(double value) { return !isEven(value); }
    static double fastSin(double angle) { return std::sin(angle); }
    static double fastCos(double angle) { return std::cos(angle); }
    // Halves go up.
    static double roundDecimal(double value, int precision);
};
