#pragma once

#include <string>
#include <vector>

// A place in the source from which something was called.
struct StackPlace {
    std::string file; // empty where the program doesn't know
    int line = 0;
    std::string function;
};

// How far calls may fill the stack of the main thread, with room left for what ends them; null on other threads.
extern constinit thread_local const char* stackLimit;
[[noreturn]] void throwTooDeep();

// An error instead of a crash where calls within calls would fill the stack.
inline void checkStack() {
    if (static_cast<const char*>(__builtin_frame_address(0)) < stackLimit) [[unlikely]]
        throwTooDeep();
}

// The innermost first. Calls that the compiler has built into others are listed, too.
std::vector<StackPlace> placesOf(const std::vector<void*>& stack);
