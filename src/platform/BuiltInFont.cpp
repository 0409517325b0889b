/*
 * Embeds the font file named by BUILT_IN_FONT in the read-only data while assembling, and returns
 * its bytes as a span.
 */
#include "platform/BuiltInFont.hpp"

asm(R"(
    .section .rodata
builtInFontBegin:
    .incbin ")" BUILT_IN_FONT R"("
builtInFontEnd:
    .previous
)");

extern const unsigned char begin[] asm("builtInFontBegin");
extern const unsigned char end[] asm("builtInFontEnd");

namespace platform {
std::span<const unsigned char> builtInFont() { return {begin, end}; }
} // namespace platform
