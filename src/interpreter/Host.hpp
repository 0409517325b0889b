#pragma once

#include <cstddef>
#include <functional>
#include <string>

namespace interpreter {

// What scripts need from the program around them. The game puts its own here: clocks that the robot can run faster, and
// the place where players see errors.
struct Host {
    std::function<double()> seconds; // never backwards
    std::function<double()> date;    // seconds since 1970
    std::function<double()> random;  // from 0 to below 1
    // Hears of errors in functions that the game calls back without a script that could catch them.
    std::function<void(const std::string& error)> report;

    // A call that the game makes into a script is stopped when it takes more.
    double longestCall = 5;              // seconds
    size_t mostMemory = size_t(1) << 29; // bytes
};
extern Host host;

} // namespace interpreter
