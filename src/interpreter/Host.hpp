#pragma once

#include <functional>

namespace interpreter {

// What scripts ask of the computer. The game puts its own clocks here, which the robot can run faster.
struct Host {
    std::function<double()> seconds; // never backwards
    std::function<double()> date;    // seconds since 1970
    std::function<double()> random;  // from 0 to below 1
};
extern Host host;

} // namespace interpreter
