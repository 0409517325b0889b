#pragma once

#include "core/Value.hpp"

// A UTF-8 text whose positions count UTF-16 units, as scripts count. A character of two units belongs to the first of
// them: so pieces cut anywhere join to the same text again.
class Utf16 {
public:
    Utf16(const Text& text)
        : text(text.chars)
        , ascii(text.isAscii()) {}
    Utf16(std::string_view text)
        : text(text)
        , ascii(isAscii(text)) {}

    size_t length() const { return unitOf(text.size()); }
    size_t offsetOf(size_t unit) const;                   // in bytes; the text's end for what lies beyond
    size_t unitOf(size_t offset) const;                   // the other way round
    int unitAt(size_t unit) const;                        // -1 past the end
    std::string_view slice(size_t from, size_t to) const; // the units from `from` to before `to`

    static bool isAscii(std::string_view text);
    static char32_t take(std::string_view& text); // the first character, cut off; U+FFFD for a broken byte
    static void append(std::string& text, char32_t character);
    // A file as UTF-8 without the mark that some programs put in front; the same mark tells files in UTF-16.
    static std::string decode(std::string file);

private:
    std::string_view text;
    bool ascii;
};
