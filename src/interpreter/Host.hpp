#pragma once

#include <cstdint>
#include <functional>
#include <string>

namespace interpreter {

// What scripts need from the program around them. The game puts its own here: clocks that the robot can run faster, and
// the place where players see errors.
struct Host {
    std::function<double()> seconds; // never backwards
    std::function<double()> date;    // seconds since 1970
    std::function<double()> random;  // from 0 to below 1
    int64_t (*memory)();             // bytes in use, without what the game loads; asked on another thread
    // Hears of errors in functions that the game calls back without a script that could catch them.
    std::function<void(const std::string& error)> report;

    // A call that the game makes into a script is stopped when it takes more.
    double longestCall = 5;                // seconds
    int64_t mostMemory = int64_t(1) << 29; // bytes
};
extern Host host;

} // namespace interpreter
