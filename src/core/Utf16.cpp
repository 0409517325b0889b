/*
 * Turns positions counted in UTF-16 units into byte offsets of UTF-8 text and back, and converts
 * UTF-16 files to UTF-8. The position methods walk from the start with take, which cuts one
 * character off a view, and count two units from U+10000 on; pure ASCII skips the walk because
 * bytes and units then agree. decode builds its text through append, the reverse of take.
 */
#include "core/Utf16.hpp"

#include <algorithm>

namespace {
constexpr char32_t broken = 0xFFFD, firstOfTwoUnits = 0x10000;
} // namespace

bool Utf16::isAscii(std::string_view text) {
    char all = 0;
    for (const char c : text) all |= c;
    return !(all & 0x80);
}

// The text must not be empty. A sequence that is cut short or has a wrong following byte costs one
// byte only, so reading resumes at the next.
char32_t Utf16::take(std::string_view& text) {
    const auto byte = [&](size_t i) { return uint8_t(text[i]); };
    const uint8_t lead = byte(0);
    // Bytes 0x80 to 0xBF only continue a character and those from 0xF8 start none, so size 0 marks
    // them broken.
    const size_t size = lead < 0x80 ? 1 : lead < 0xC0 ? 0 : lead < 0xE0 ? 2 : lead < 0xF0 ? 3 : lead < 0xF8 ? 4 : 0;
    char32_t character = size == 1 ? lead : lead & (0x7F >> size);
    bool whole = size && size <= text.size();
    for (size_t i = 1; whole && i < size; ++i) {
        whole = (byte(i) & 0xC0) == 0x80;
        character = character << 6 | (byte(i) & 0x3F);
    }
    text.remove_prefix(whole ? size : 1);
    return whole ? character : broken;
}

void Utf16::append(std::string& text, char32_t character) {
    if (character < 0x80) {
        text += char(character);
        return;
    }
    if (character > 0x10FFFF) character = broken;
    const int more = character < 0x800 ? 1 : character < firstOfTwoUnits ? 2 : 3;
    // 0xE9 has one more byte: the lead is 0xC0 | 3 = 0xC3, then comes 0x80 | 0x29 = 0xA9.
    text += char(~(0x7F >> more) | int(character >> 6 * more));
    for (int i = more - 1; i >= 0; --i) text += char(0x80 | (character >> 6 * i & 0x3F));
}

std::string Utf16::decode(std::string file) {
    if (file.starts_with("\xEF\xBB\xBF")) return file.substr(3);
    const bool littleEndian = file.starts_with("\xFF\xFE");
    if (!littleEndian && !file.starts_with("\xFE\xFF")) return file;
    std::string text;
    char32_t first = 0; // what the first of two units gives
    for (size_t at = 2; at + 1 < file.size(); at += 2) {
        const uint32_t unit = uint8_t(file[at + littleEndian]) << 8 | uint8_t(file[at + !littleEndian]);
        const bool isFirst = unit >> 10 == 0xD800 >> 10, isSecond = unit >> 10 == 0xDC00 >> 10;
        // For D83D DE00 the first unit leaves 0x1F400 and the second adds 0x200, which makes
        // U+1F600.
        if (!isFirst) append(text, !isSecond ? unit : first ? first + (unit & 0x3FF) : broken);
        first = isFirst ? firstOfTwoUnits + ((unit & 0x3FF) << 10) : 0;
    }
    return text;
}

size_t Utf16::offsetOf(size_t unit) const {
    if (ascii) return std::min(unit, text.size());
    std::string_view rest = text;
    // A unit inside a pair gives the offset behind the character: in a text of one emoji both 1
    // and 2 give 4.
    for (size_t passed = 0; passed < unit && !rest.empty();) passed += take(rest) < firstOfTwoUnits ? 1 : 2;
    return text.size() - rest.size();
}

size_t Utf16::unitOf(size_t offset) const {
    if (ascii) return offset;
    size_t units = 0;
    for (std::string_view rest = text.substr(0, offset); !rest.empty();) units += take(rest) < firstOfTwoUnits ? 1 : 2;
    return units;
}

int Utf16::unitAt(size_t unit) const {
    if (ascii) return unit < text.size() ? text[unit] : -1;
    std::string_view rest = text;
    for (size_t passed = 0; !rest.empty(); ++passed) {
        const char32_t character = take(rest);
        if (character < firstOfTwoUnits) {
            if (passed == unit) return int(character);
        } else {
            if (passed == unit) return int(0xD800 + ((character - firstOfTwoUnits) >> 10));
            if (++passed == unit) return int(0xDC00 + (character & 0x3FF));
        }
    }
    return -1;
}

std::string_view Utf16::slice(size_t from, size_t to) const {
    if (to <= from) return {};
    const size_t start = offsetOf(from);
    return text.substr(start, offsetOf(to) - start);
}
