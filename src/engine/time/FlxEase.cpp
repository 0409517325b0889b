/*
 * Computes the In curves as plain functions of t, without state, and registers the three curves of
 * each family by name. A result may leave the range from 0 to 1 on the way.
 */
#include "engine/time/FlxEase.hpp"

#include "core/Class.hpp"

#include <cmath>
#include <numbers>

using std::numbers::pi;

double FlxEase::quadIn(double t) { return t * t; }
double FlxEase::cubeIn(double t) { return t * t * t; }
double FlxEase::quartIn(double t) { return t * t * t * t; }
double FlxEase::quintIn(double t) { return t * t * t * t * t; }
double FlxEase::sineIn(double t) { return 1 - std::cos(pi * t / 2); }
double FlxEase::circIn(double t) { return 1 - std::sqrt(1 - t * t); }
// Starts at 1/1024, not at 0, so its Out ends at 1023/1024.
double FlxEase::expoIn(double t) { return std::exp2(10 * (t - 1)); }
// Swings back first: 0.5 gives about -0.088.
double FlxEase::backIn(double t) { return t * t * (2.70158 * t - 1.70158); }
double FlxEase::elasticIn(double t) { return -std::exp2(10 * (t - 1)) * std::sin(5 * pi * (0.9 - t)); }
double FlxEase::smoothStepIn(double t) { return t * t * (3 - t) / 2; }
double FlxEase::smootherStepIn(double t) { return t * t * t * (3 * t * t - 15 * t + 20) / 8; }

// Looks for the arc from the other end: at 0.5, 1 - t lies in the second bounce, 1/22 before its
// middle, so the result is 1 - (1/64 + 0.75) = 0.234375.
double FlxEase::bounceIn(double t) {
    static constexpr struct {
        double end, middle, height;
    } bounces[] = {
        {4 / 11.0, 0, 0}, {8 / 11.0, 6 / 11.0, 0.75}, {10 / 11.0, 9 / 11.0, 0.9375}, {2, 21 / 22.0, 0.984375}};
    const auto* bounce = bounces;
    while (1 - t >= bounce->end && bounce != std::end(bounces) - 1) ++bounce;
    const double distance = 1 - t - bounce->middle;
    return 1 - (7.5625 * distance * distance + bounce->height);
}

#define FAMILY(name) name##In, name##Out, name##InOut
CLASS(FlxEase, "flixel.tweens.FlxEase") {
    STATICS(linear, FAMILY(quad), FAMILY(cube), FAMILY(quart), FAMILY(quint), FAMILY(sine), FAMILY(circ), FAMILY(expo),
            FAMILY(back), FAMILY(elastic), FAMILY(smoothStep), FAMILY(smootherStep), FAMILY(bounce));
}
