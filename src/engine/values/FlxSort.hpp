#pragma once

#include "core/Ref.hpp"

class FlxObject;

// Comparisons for the `sort` of groups.
class FlxSort {
public:
    static constexpr int ASCENDING = -1, DESCENDING = 1;
    static int byY(int order, const Ref<FlxObject>& a, const Ref<FlxObject>& b);
    // What a comparison answers for these two numbers.
    static int byValues(int order, double a, double b) { return a < b ? order : a > b ? -order : 0; }
};
