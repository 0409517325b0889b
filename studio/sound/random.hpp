// A generator of our own: those of the standard library differ from one to the next, and a score must always sound the
// same.
#pragma once
#include <cstdint>

struct Random {
    uint64_t state;
    explicit Random(uint64_t seed)
        : state(seed * 0x9E3779B97F4A7C15ull + 1) {}
    double unit() { // 0 to 1
        state = state * 6364136223846793005ull + 1442695040888963407ull;
        return ((uint32_t(state >> 33) ^ uint32_t(state >> 47)) & 0xffffff) / double(0x1000000);
    }
    double around() { return unit() * 2 - 1; }
    double near(double value, double spread) { return value * (1 + spread * around()); }
};
