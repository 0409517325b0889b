/*
 * Wraps, limits and rounds numbers, and registers these helpers together with the inline ones.
 */
#include "engine/values/FlxMath.hpp"

#include "core/Class.hpp"

#include <cmath>

int FlxMath::wrap(int value, int min, int max) {
    // In 64 bits, as the full int range has 2^32 values.
    const int64_t range = int64_t(max) - min + 1;
    if (range <= 0) return min;
    const int64_t rest = (int64_t(value) - min) % range;
    // The remainder keeps the sign: wrap(-1, 0, 4) has rest -1, and adding 5 gives 4.
    return int(min + (rest < 0 ? rest + range : rest));
}

double FlxMath::bound(double value, Maybe<double> min, Maybe<double> max) {
    if (min && value < *min) return *min;
    if (max && value > *max) return *max;
    return value;
}

double FlxMath::roundDecimal(double value, int precision) {
    const double scale = std::pow(10, precision);
    const double rounded = std::floor(value * scale + 0.5) / scale;
    // An extreme precision makes the scale infinite or zero; the value then stays as it was.
    return std::isfinite(rounded) ? rounded : value;
}

CLASS(FlxMath, "flixel.math.FlxMath") {
    STATICS(wrap, bound, inBounds, remapToRange, lerp, roundDecimal, equal, signOf, isEven, isOdd, fastSin, fastCos);
}
