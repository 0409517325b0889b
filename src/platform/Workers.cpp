/*
 * Starts detached threads that share one queue under one mutex; each takes the job with the lowest
 * turn and runs it with the lock released.
 */
#include "platform/Workers.hpp"

#include <thread>

namespace platform {

Workers::Workers(int count) {
    for (; count > 0; --count) std::thread([this] { run(); }).detach();
}

void Workers::add(std::function<void()> job, int64_t turn) {
    {
        const std::lock_guard lock(mutex);
        waiting.emplace(turn, std::move(job));
    }
    arrived.notify_one();
}

void Workers::run() {
    for (;;) {
        std::unique_lock lock(mutex);
        arrived.wait(lock, [this] { return !waiting.empty(); });
        // Among equal turns the job added first comes first.
        const auto job = waiting.extract(waiting.begin());
        lock.unlock();
        job.mapped()();
    }
}

} // namespace platform
