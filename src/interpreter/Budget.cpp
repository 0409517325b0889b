/*
 * Stops scripts that take too much processor time or memory. Each outermost call gets a number,
 * and a second thread samples its use every 20 ms. When a limit is passed, that thread notes the
 * charge and the accused call and signals the scripts' thread, where the handler turns the charge
 * into the verdict that running scripts ask for.
 */
#include "interpreter/Budget.hpp"

#include "interpreter/Host.hpp"

#include <chrono>
#include <csignal>
#include <pthread.h>
#include <thread>
#include <utility>

namespace interpreter {

namespace {
constexpr const char* tooMuchMemory = "This script was stopped because it takes too much memory";
pthread_t scripts; // the thread that runs them

// Its processor time: on a busy machine scripts take no more of it.
double secondsUsed() {
    clockid_t clock;
    timespec time{};
    // If the clock can't be had, the time stays 0 and no call is stopped for its duration.
    if (pthread_getcpuclockid(scripts, &clock) == 0) clock_gettime(clock, &time);
    return double(time.tv_sec) + double(time.tv_nsec) / 1e9;
}
} // namespace

void Budget::begin() {
    static const bool watched = [] {
        // The thread of the first call is the one measured and signalled from then on. It must be
        // known before the watcher starts, which reads it at once.
        scripts = pthread_self();
        struct sigaction action = {};
        action.sa_handler = judge;
        action.sa_flags = SA_RESTART;
        sigaction(SIGURG, &action, nullptr);
        std::thread(watch).detach();
        return true;
    }();
    static unsigned last = 0;
    // While `exhausted` is set, a new call begins with the verdict already spoken.
    verdict.store(exhausted ? tooMuchMemory : nullptr, std::memory_order_relaxed);
    running.store(last += watched, std::memory_order_relaxed);
}

void Budget::watch() {
    constexpr double longestService = 0.5;
    double now = secondsUsed(), spent = 0, service = 0;
    int64_t memory = host.memory(), inCall = 0, inAll = 0; // taken in this call, and in all of the last time
    for (unsigned call = 0, place = 0;;) {
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
        const double before = std::exchange(now, secondsUsed());
        const int64_t more = -std::exchange(memory, host.memory()) + memory;
        const unsigned old = std::exchange(call, running), last = std::exchange(place, turn);
        if (call || place != last) inAll += more;
        inAll = std::max<int64_t>(0, inAll - host.mostMemory / 2000); // all of it in 40 s: songs grow a little, too
        if (!call) continue;
        // This sample covers parts of two calls, so none of it is charged to the new one, whose
        // counts start with the next.
        if (call != old) {
            spent = inCall = 0;
            if (inAll > host.mostMemory) exhausted = true;
            continue;
        }
        inCall += more;
        // Grows only while the same turn of the game lasts from sample to sample; an odd or new
        // number resets it. Work for a script thus counts until it reaches half a second, and the
        // rest of a long load is free.
        service = last == place && !(place & 1) ? service + now - before : 0;
        if (service < longestService) spent += now - before;
        charge = spent > host.longestCall   ? "This script was stopped because it doesn't end"
                 : inCall > host.mostMemory ? tooMuchMemory
                                            : nullptr;
        // Stored after the charge, so that judge finds the matching charge once it sees this
        // number.
        accused = call;
        if (!charge) continue;
        inAll = 0;
        pthread_kill(scripts, SIGURG);
    }
}

void Budget::judge(int) {
    // A signal may arrive late, and the next call mustn't be condemned for the one before.
    if (calls == 0 || accused != running) return; // it ended meanwhile
    verdict = charge.load();
    if (verdict && onProblem) onProblem();
}

} // namespace interpreter
