/*
 * Turns stack overflow by deep calls into an error, and return addresses into places in the
 * source. While the program starts, the limit for the main thread is worked out and stored in
 * `stackLimit`, with which checkStack() compares the current frame. placesOf() asks libbacktrace
 * for file, line and function.
 */
#include "core/Stack.hpp"

#include "core/Error.hpp"

#include <algorithm>
#include <backtrace.h>
#include <cxxabi.h>
#include <memory>
#include <pthread.h>

namespace {
std::string readable(const char* symbol) {
    const std::unique_ptr<char, decltype(&std::free)> name(abi::__cxa_demangle(symbol, nullptr, nullptr, nullptr),
                                                           std::free);
    return name ? name.get() : symbol;
}

void ignore(void*, const char*, int) {}

const char* limitOfThisStack() {
    constexpr size_t reserve = 1 << 20; // for what the game calls from there
    pthread_attr_t attributes;
    void* start = nullptr;
    size_t size = 0;
    if (pthread_getattr_np(pthread_self(), &attributes)) return nullptr;
    pthread_attr_getstack(&attributes, &start, &size);
    pthread_attr_destroy(&attributes);
    // The stack grows down towards `start`: of 8 MiB the lowest 1 MiB stays in reserve, of 1 MiB
    // the lower half.
    return static_cast<const char*>(start) + std::min(reserve, size / 2);
}
} // namespace

constinit thread_local const char* stackLimit = nullptr;
// Sets the limit just for the thread that initialises statics; elsewhere it stays null, and no
// address is below that.
[[maybe_unused]] static const bool isSet = (stackLimit = limitOfThisStack());

void throwTooDeep() { throw Error("Nested too deeply"); }

std::vector<StackPlace> placesOf(const std::vector<void*>& stack) {
    static backtrace_state* const state = backtrace_create_state(nullptr, false, ignore, nullptr);
    std::vector<StackPlace> places;
    const auto add = [](void* list, uintptr_t, const char* file, int line, const char* function) {
        static_cast<std::vector<StackPlace>*>(list)->push_back(
            {file ? file : "", line, function ? readable(function) : ""});
        return 0;
    };
    // A frame holds where it goes on; the call is just before.
    for (void* frame : stack) backtrace_pcinfo(state, uintptr_t(frame) - 1, add, ignore, &places);
    return places;
}
