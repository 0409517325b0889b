/*
 * Searches, cuts and converts text held as UTF-8 bytes. positionOf() carries much of the rest:
 * lastPositionOf() and split() search with it, replaceAll() joins what split() cuts, and linesOf()
 * and withoutEntities() build on these. trim() and split() return views into the caller's text,
 * valid as long as that is.
 */
#include "core/TextTools.hpp"

#include "core/Utf16.hpp"

#include <algorithm>
#include <charconv>
#include <cstring>
#include <cwctype>
#include <limits>
#include <locale.h>
#include <span>

std::string_view trim(std::string_view text) {
    const auto visible = [](char c) { return uint8_t(c) > ' '; };
    const auto first = std::ranges::find_if(text, visible);
    // The search from the back stops at `first`, so that blank text gives an empty view.
    const auto last = std::find_if(text.rbegin(), std::make_reverse_iterator(first), visible).base();
    return {first, last};
}

size_t positionOf(std::string_view wanted, std::string_view text, size_t from) {
    // Past the end, the length below would wrap round.
    if (from > text.size()) return text.npos;
    const void* const found = memmem(text.data() + from, text.size() - from, wanted.data(), wanted.size());
    return found ? size_t(static_cast<const char*>(found) - text.data()) : text.npos;
}

size_t lastPositionOf(std::string_view wanted, std::string_view text, size_t to) {
    if (wanted.size() > text.size()) return text.npos;
    text = text.substr(0, std::min(to, text.size() - wanted.size()) + wanted.size());
    // With both texts turned round, the first match is the last one: "ab" in "abcab" is found at 0
    // of "bacba", which gives 5 - 2 - 0 = 3.
    const std::string backwards(text.rbegin(), text.rend());
    const size_t found = positionOf(std::string(wanted.rbegin(), wanted.rend()), backwards);
    return found == text.npos ? found : text.size() - wanted.size() - found;
}

// The separator must not be empty, or the loop doesn't move on. There is at least one part: "a,,b"
// gives three, the middle one empty, and an empty text gives a single empty one.
std::vector<std::string_view> split(std::string_view text, std::string_view separator) {
    std::vector<std::string_view> parts;
    size_t start = 0;
    for (size_t end; (end = positionOf(separator, text, start)) != text.npos; start = end + separator.size())
        parts.push_back(text.substr(start, end - start));
    parts.push_back(text.substr(start));
    return parts;
}

std::string replaceAll(std::string text, std::string_view from, std::string_view to) {
    const std::vector<std::string_view> parts = split(text, from);
    if (parts.size() == 1) return text;
    std::string changed(parts[0]);
    for (const std::string_view part : std::span(parts).subspan(1)) changed.append(to).append(part);
    return changed;
}

namespace {
std::string changeCase(std::string_view text, wint_t (*change)(wint_t, locale_t)) {
    static const locale_t unicode = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
    std::string result;
    result.reserve(text.size());
    while (!text.empty()) {
        const char32_t character = Utf16::take(text);
        // If the locale couldn't be made, characters pass unchanged.
        Utf16::append(result, unicode ? char32_t(change(wint_t(character), unicode)) : character);
    }
    return result;
}
} // namespace

std::string toLower(std::string_view text) { return changeCase(text, towlower_l); }

std::string toUpper(std::string_view text) { return changeCase(text, towupper_l); }

std::vector<std::string> linesOf(std::string_view text) {
    std::vector<std::string> lines;
    // Trimming each line also removes the carriage return of Windows line ends.
    for (const std::string_view line : split(trim(text), "\n")) lines.emplace_back(trim(line));
    return lines;
}

std::optional<int> parseInt(std::string_view text) {
    text = trim(text);
    const bool negative = text.starts_with('-');
    if (negative || text.starts_with('+')) text.remove_prefix(1);
    const bool hexadecimal = text.starts_with("0x") || text.starts_with("0X");
    if (hexadecimal) text.remove_prefix(2);
    uint64_t number = 0;
    const auto read = std::from_chars(text.begin(), text.end(), number, hexadecimal ? 16 : 10);
    if (read.ec != std::errc()) return {};
    // Keeps the low 32 bits, so 0xFFFFFFFF becomes -1. A number beyond 64 bits has already failed
    // above.
    return int(uint32_t(negative ? -number : number));
}

double parseFloat(std::string_view text) {
    text = trim(text);
    if (text.starts_with('+')) text.remove_prefix(1);
    const size_t digit = text.find_first_not_of("-.");
    // Stays NaN where no digit follows the signs and points, and also where the number is out of
    // range, such as 1e999, for then from_chars sets nothing.
    double number = std::numeric_limits<double>::quiet_NaN();
    if (digit < text.size() && text[digit] >= '0' && text[digit] <= '9') // not "inf"
        std::from_chars(text.begin(), text.end(), number);
    return number;
}

std::string withoutEntities(std::string text) {
    constexpr std::pair<const char*, const char*> entities[] = {{"&lt;", "<"},   {"&gt;", ">"},   {"&quot;", "\""},
                                                                {"&#34;", "\""}, {"&apos;", "'"}, {"&#39;", "'"},
                                                                {"&#039;", "'"}, {"&amp;", "&"}};
    if (text.find('&') == text.npos) return text;
    // The ampersand comes last, so that &amp;lt; becomes &lt; and isn't decoded a second time.
    for (const auto& [entity, sign] : entities) text = replaceAll(std::move(text), entity, sign);
    return text;
}

std::vector<std::string> charactersOf(std::string_view text) {
    std::vector<std::string> characters;
    // A byte of the form 10xxxxxx continues a character and joins the last one; at the very start
    // of the text it opens an entry itself.
    for (const char byte : text)
        if (characters.empty() || (byte & 0xC0) != 0x80) characters.emplace_back(1, byte);
        else characters.back() += byte;
    return characters;
}
