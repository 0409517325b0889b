/*
 * Draws repeatable numbers: next moves a 64-bit state on and mixes it, and int_ and float_ fit the
 * bits to a range. Picks, signs, shuffles and weighted choices build on those two. The same seed
 * gives the same results only if the same draws are made in the same order.
 */
#include "engine/values/FlxRandom.hpp"

#include <cmath>
#include <set>

int FlxRandom::set_seed(int value) {
    // Starts the sequence over, even when the seed is the same as before.
    state = uint32_t(value);
    return seed = value;
}

// SplitMix64: small, fast and even.
uint64_t FlxRandom::next() {
    // The state moves on before it is mixed, so a seed of 0 doesn't yield 0.
    uint64_t bits = state += 0x9E3779B97F4A7C15u;
    bits = (bits ^ bits >> 30) * 0xBF58476D1CE4E5B9u;
    bits = (bits ^ bits >> 27) * 0x94D049BB133111EBu;
    return bits ^ bits >> 31;
}

int FlxRandom::int_(int min, Or<int, 2147483647> max, const List<int>& excludes) {
    const int64_t low = std::min<int64_t>(min, max), high = std::max<int64_t>(min, max);
    std::set<int64_t> gaps;
    if (excludes)
        for (const int gap : excludes)
            if (gap >= low && gap <= high) gaps.insert(gap);
    // The set has no duplicates and nothing outside the range, so its size shows whether every
    // number is excluded.
    if (int64_t(gaps.size()) > high - low) gaps.clear();
    const uint64_t possible = uint64_t(high - low + 1 - int64_t(gaps.size()));
    // Scales 32 random bits to 0..possible - 1. The product fits in 64 bits, as possible is at
    // most 2^32.
    int64_t drawn = low + int64_t((next() >> 32) * possible >> 32);
    // Steps over the gaps in rising order: in 1..5 without 2 and 4, a 3 becomes 4 at the first gap
    // and 5 at the second.
    for (const int64_t gap : gaps) drawn += gap <= drawn;
    return int(drawn);
}

double FlxRandom::float_(double min, Or<double, 1.0> max, const List<double>& excludes) {
    const double low = std::min<double>(min, max), high = std::max<double>(min, max);
    const auto draw = [&] {
        const double drawn = low + double(next() >> 11) * 0x1p-53 * (high - low);
        // Rounding can reach the upper end, which is left out unless both ends are equal.
        return drawn < high ? drawn : std::max(low, std::nextafter(high, low));
    };
    constexpr int tries = 100; // a range of a few numbers may be excluded as a whole
    double drawn = draw();
    for (int i = 0; excludes && excludes.contains(drawn) && i < tries; ++i) drawn = draw();
    return drawn;
}

Value FlxRandom::getObject(const List<Value>& list) {
    // A null or empty list gives null and uses up no draw.
    return list && !list.empty() ? list[size_t(int_(0, int(list.size()) - 1))] : Value();
}

CLASS(FlxRandom, "flixel.math.FlxRandom", Object) {
    MEMBERS(seed);
    METHOD(int, [](FlxRandom& self, int min = 0, Or<int, 2147483647> max = {},
                   const List<int>& excludes = List<int>(Null())) { return self.int_(min, max, excludes); })
    METHOD(float, [](FlxRandom& self, double min = 0, Or<double, 1.0> max = {},
                     const List<double>& excludes = List<double>(Null())) { return self.float_(min, max, excludes); })
    METHOD(bool, [](FlxRandom& self, Or<double, 50.0> chance = {}) { return self.bool_(chance); })
    MEMBERS(getObject);
    METHOD(sign, [](FlxRandom& self, Or<double, 50.0> chance = {}) { return self.bool_(chance) ? 1 : -1; });
    METHOD(shuffle, [](FlxRandom& self, const List<Value>& list) {
        // Swaps each place, from the last down, with a random one at or before it, in the list
        // itself.
        for (size_t i = list.size(); i-- > 1;)
            std::swap(list.data->items[i], list.data->items[size_t(self.int_(0, int(i)))]);
    });
    METHOD(weightedPick, [](FlxRandom& self, const List<double>& weights) {
        double all = 0;
        for (const double weight : weights) all += weight;
        // Weights are taken off until the number falls below zero: with 1, 2 and 3, a draw of 2.5
        // leaves 1.5, then -0.5, which picks place 1. An empty list gives 0.
        double drawn = self.float_(0, all);
        int place = 0;
        while (place + 1 < int(weights.size()) && (drawn -= weights[size_t(place)]) >= 0) ++place;
        return place;
    });
}
