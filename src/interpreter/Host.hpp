#pragma once

#include <cstddef>
#include <functional>

namespace interpreter {

// What scripts ask of the computer. The game puts its own clocks here, which the robot can run faster.
struct Host {
    std::function<double()> seconds; // never backwards
    std::function<double()> date;    // seconds since 1970
    std::function<double()> random;  // from 0 to below 1

    // A call that the game makes into a script is stopped when it takes more.
    double longestCall = 5;              // seconds
    size_t mostMemory = size_t(1) << 29; // bytes
};
extern Host host;

} // namespace interpreter
