#pragma once

#include "core/Class.hpp"

// Draws numbers that follow from the seed alone. The bounds may stand in either order.
class FlxRandom : public Object {
public:
    // Both ends are possible. When nothing is left, the excluded ones don't count.
    int int_(int min = 0, Or<int, 2147483647> max = {}, const List<int>& excludes = List<int>(Null()));
    double float_(double min = 0, Or<double, 1.0> max = {}, const List<double>& excludes = List<double>(Null()));
    bool bool_(Or<double, 50.0> chance = {}) { return float_(0, 100) < chance; }
    Value getObject(const List<Value>& list);

    int set_seed(int value);

    Watched<int, FlxRandom> seed;

private:
    uint64_t next();
    uint64_t state = 0;
};
