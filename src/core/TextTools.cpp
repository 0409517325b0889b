#include "core/TextTools.hpp"

#include "core/Utf16.hpp"

#include <algorithm>
#include <charconv>
#include <cwctype>
#include <limits>
#include <locale.h>

std::string_view trim(std::string_view text) {
    const auto visible = [](char c) { return uint8_t(c) > ' '; };
    const auto first = std::ranges::find_if(text, visible);
    const auto last = std::find_if(text.rbegin(), std::make_reverse_iterator(first), visible).base();
    return {first, last};
}

std::vector<std::string_view> split(std::string_view text, std::string_view separator) {
    std::vector<std::string_view> parts;
    size_t start = 0;
    for (size_t end; (end = text.find(separator, start)) != text.npos; start = end + separator.size())
        parts.push_back(text.substr(start, end - start));
    parts.push_back(text.substr(start));
    return parts;
}

std::string replaceAll(std::string text, std::string_view from, std::string_view to) {
    for (size_t at = 0; (at = text.find(from, at)) != text.npos; at += to.size()) text.replace(at, from.size(), to);
    return text;
}

namespace {
std::string changeCase(std::string_view text, wint_t (*change)(wint_t, locale_t)) {
    static const locale_t unicode = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
    std::string result;
    result.reserve(text.size());
    while (!text.empty()) {
        const char32_t character = Utf16::take(text);
        Utf16::append(result, unicode ? char32_t(change(wint_t(character), unicode)) : character);
    }
    return result;
}
} // namespace

std::string toLower(std::string_view text) { return changeCase(text, towlower_l); }

std::string toUpper(std::string_view text) { return changeCase(text, towupper_l); }

std::vector<std::string> linesOf(std::string_view text) {
    std::vector<std::string> lines;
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
    return int(uint32_t(negative ? -number : number));
}

double parseFloat(std::string_view text) {
    text = trim(text);
    if (text.starts_with('+')) text.remove_prefix(1);
    const size_t digit = text.find_first_not_of("-.");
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
    for (const auto& [entity, sign] : entities) text = replaceAll(std::move(text), entity, sign);
    return text;
}

std::vector<std::string> charactersOf(std::string_view text) {
    std::vector<std::string> characters;
    for (const char byte : text)
        if (characters.empty() || (byte & 0xC0) != 0x80) characters.emplace_back(1, byte);
        else characters.back() += byte;
    return characters;
}
