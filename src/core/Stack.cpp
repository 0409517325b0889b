#include "core/Stack.hpp"

#include <backtrace.h>
#include <cxxabi.h>
#include <memory>

namespace {
std::string readable(const char* symbol) {
    const std::unique_ptr<char, decltype(&std::free)> name(abi::__cxa_demangle(symbol, nullptr, nullptr, nullptr),
                                                           std::free);
    return name ? name.get() : symbol;
}

void ignore(void*, const char*, int) {}
} // namespace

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
