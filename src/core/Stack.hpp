#pragma once

#include <string>
#include <vector>

// A place in the source from which something was called.
struct StackPlace {
    std::string file; // empty where the program doesn't know
    int line = 0;
    std::string function;
};

// The innermost first. Calls that the compiler has built into others are listed, too.
std::vector<StackPlace> placesOf(const std::vector<void*>& stack);
