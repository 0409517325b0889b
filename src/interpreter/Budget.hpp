#pragma once

#include <atomic>

namespace interpreter {

// What a call that the game makes into a script may take, with all that it leads to in other scripts of either
// language. A second thread watches it, because one step of a script may last long: sorting, or joining texts.
class Budget {
    // While one lives, a script runs, or else the game.
    class Turn {
    public:
        explicit Turn(bool ofScript)
            : before(turn.load(std::memory_order_relaxed)) {
            change(ofScript);
        }
        ~Turn() { change(before & 1); }
        Turn(const Turn&) = delete;

    private:
        static void change(bool ofScript) {
            const unsigned next = (turn.load(std::memory_order_relaxed) & ~1u) + 2;
            turn.store(next | unsigned(ofScript), std::memory_order_relaxed);
        }
        const unsigned before;
    };

public:
    // While one lives, a script runs.
    class Call {
    public:
        Call() {
            if (calls++ == 0) begin();
        }
        ~Call() {
            if (--calls == 0) running.store(0, std::memory_order_relaxed);
        }

    private:
        const Turn turn{true};
    };
    // While one lives, the game works for the script. It may be loading something, so half a second of it counts.
    class Service {
        const Turn turn{false};
    };

    // Why no script may go on in this call; null while all is well. It changes between any two instructions.
    static const char* problem() { return verdict.load(std::memory_order_relaxed); }
    static int depth() { return calls; } // of calls within each other
    // Many short calls have taken what one may: every frame starts more scripts or timers. No call goes on until
    // somebody asks for it here, and then ends them.
    static bool wasExhausted() { return exhausted.load(std::memory_order_relaxed) && exhausted.exchange(false); }
    // Hears of a problem at once, on the scripts' own thread. It may do no more than a signal handler.
    static inline void (*onProblem)() = nullptr;

private:
    static void begin();
    static void watch();
    static void judge(int signal);

    static inline int calls = 0;
    static inline std::atomic<unsigned> running = 0; // the number of the outermost call, 0 when there is none
    static inline std::atomic<unsigned> turn = 0;    // a new number for each turn, odd for scripts
    static inline std::atomic<const char*> verdict = nullptr;
    static inline std::atomic<bool> exhausted = false;
    static inline std::atomic<unsigned> accused = 0; // the call that took too much
    static inline std::atomic<const char*> charge = nullptr;
};

} // namespace interpreter
