/*
 * Stops runaway recursion with an Error before the native stack is used up. The limit is worked
 * out once, on the first call.
 */
#include "interpreter/Source.hpp"

#include <pthread.h>

namespace interpreter {

void checkStack() {
    static const char* const lowest = [] {
        constexpr size_t reserve = 1 << 20; // for what the game calls from here
        pthread_attr_t attributes;
        void* start = nullptr;
        size_t size = 0;
        if (pthread_getattr_np(pthread_self(), &attributes)) return static_cast<const char*>(nullptr);
        pthread_attr_getstack(&attributes, &start, &size);
        pthread_attr_destroy(&attributes);
        // The stack grows down towards `start`: of 8 MiB the last 1 MiB stays free, of 1 MiB the
        // last half.
        return static_cast<const char*>(start) + std::min(reserve, size / 2);
    }();
    if (static_cast<const char*>(__builtin_frame_address(0)) < lowest) throw Error("Nested too deeply");
}

} // namespace interpreter
