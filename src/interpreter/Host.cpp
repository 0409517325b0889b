/*
 * Fills the global host with defaults that need no game around them: standard clocks, a seeded
 * random generator, the memory of this process and the trace.
 */
#include "interpreter/Host.hpp"

#include "core/Trace.hpp"

#include <chrono>
#include <fstream>
#include <random>
#include <unistd.h>

namespace interpreter {
namespace {
template <class Clock> double read() { return std::chrono::duration<double>(Clock::now().time_since_epoch()).count(); }

double draw() {
    static std::mt19937_64 chance{std::random_device()()};
    // The upper 53 bits fit a double exactly, so the largest result is 1 - 2^-53, still below 1.
    return double(chance() >> 11) * 0x1p-53;
}

int64_t used() {
    int64_t all = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> all >> resident;
    return resident * sysconf(_SC_PAGESIZE);
}
} // namespace

Host host{.seconds = read<std::chrono::steady_clock>,
          .date = read<std::chrono::system_clock>,
          .random = draw,
          .memory = used,
          .report = [](const std::string& error) { trace(error, "Script"); }};

} // namespace interpreter
