#pragma once

#include "core/Class.hpp"

// lime.system.System
class System {
public:
    // Ends the program as if its window had been closed.
    [[noreturn]] static void exit(int code);
    static double get_totalMemory(); // in bytes
    static void gc();                // nothing waits to be collected, but the graphics driver gives back what it keeps
    // Applies what the command line says of the window: --window-NAME=VALUE
    static void __parseArguments(const Ref<Record>& attributes);
    static void __registerEntryPoint(const std::string& /*name*/, const Function& /*create*/) {}

    static inline std::vector<std::string> arguments; // of the process
};
