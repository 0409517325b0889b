#pragma once
#include <span>

namespace platform {
// A font file inside of the program: there is always something to write with.
std::span<const unsigned char> builtInFont();
} // namespace platform
