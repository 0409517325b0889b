/*
 * Captures the thrown value, its text and up to 64 stack addresses.
 */
#include "core/Error.hpp"

#include <execinfo.h>

Error::Error(Value value)
    : thrown(std::move(value))
    , message(thrown.toString())
    , stack(64) {
    stack.resize(size_t(backtrace(stack.data(), int(stack.size()))));
}
