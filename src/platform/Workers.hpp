#pragma once

#include <condition_variable>
#include <cstdint>
#include <functional>
#include <map>
#include <mutex>

namespace platform {

// Threads that do jobs in the background, those with the lowest turn first. They run until the process ends, so an
// object of this class must never be destroyed.
class Workers {
public:
    explicit Workers(int count);
    void add(std::function<void()> job, int64_t turn = 0);

private:
    [[noreturn]] void run();

    std::mutex mutex;
    std::condition_variable arrived;
    std::multimap<int64_t, std::function<void()>> waiting;
};

} // namespace platform
