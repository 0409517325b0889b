/*
 * Gives scripts their conversions, type tests, text helpers and a buffer to build text in. Std and
 * StringTools are stateless; StringBuf owns the string it grows. Text is kept as std::string, but
 * lengths and positions that scripts see are counted in UTF-16 units, so code that measures goes
 * through Utf16 or calls the script string's own method by name. Byte sizes serve only for steps
 * inside a helper.
 */
#include "core/TextTools.hpp"
#include "core/Utf16.hpp"
#include "interpreter/Host.hpp"
#include "interpreter/Operations.hpp"

#include <fmt/format.h>

struct Std {
    static int int_(double number) { return toInt(number); }
    // Null text and text without a number both give null, so a script can tell them from 0.
    static Value parseInt(const Value& text) {
        const auto number = text.isNull() ? std::nullopt : ::parseInt(text.toString());
        return number ? Value(*number) : Value();
    }
    static double parseFloat(const std::string& text) { return ::parseFloat(text); }
    static std::string string(const Value& value) { return value.toString(); }
    static int random(int count) { return toInt(interpreter::host.random() * count); }
    static bool isOfType(const Value& value, const Value& type) {
        return interpreter::operations::isOfType(value, type);
    }
    static Value downcast(const Value& value, const Value& type) { return isOfType(value, type) ? value : Value(); }
};

CLASS(Std, "Std") {
    STATICS(parseInt, parseFloat, string, random, isOfType, downcast);
    // int is a C++ keyword, hence int_ behind the script's name. The name is bound by hand, like
    // the second name of isOfType below.
    CONSTANT("int", Function(Std::int_));
    CONSTANT("is", Function(Std::isOfType));
}

struct StringTools {
    using Text = std::string;
    static Text trim(const Text& text) { return Text(::trim(text)); }
    // The trimmed view points into the text, so the distance between the two starts is the number
    // of leading blanks: 2 for "  ab ", which leaves "ab ". The cap matters because substr throws
    // for a start past the end.
    static Text ltrim(const Text& text) {
        return text.substr(std::min(text.size(), size_t(::trim(text).data() - text.data())));
    }
    static Text rtrim(const Text& text) { return {text.data(), ::trim(text).end()}; }
    static bool startsWith(const Text& text, const Text& start) { return text.starts_with(start); }
    static bool endsWith(const Text& text, const Text& end) { return text.ends_with(end); }
    static bool contains(const Text& text, const Text& part) { return positionOf(part, text) != text.npos; }
    // Splits at each `from` and joins the pieces with `to`, so what is put in is not searched
    // again.
    static Text replace(const Text& text, const Text& from, const Text& to) {
        return Value(text).call("split", {from}).call("join", {to}).toString();
    }
    // Adds `with` whole, so the result can be longer than asked: "abc" padded with "xy" to 6 lacks
    // 3 units, gets "xyxy" and ends at 7. Text that is long enough gets nothing.
    static Text padding(const Text& text, const Text& with, int length) {
        // Keeps a huge length from a script from filling the memory.
        constexpr int most = 1 << 20;
        Text pad;
        const int missing = std::clamp(length, 0, most) - int(Utf16(text).length());
        // An empty `with` would never bring `done` any further, so the loop must not start.
        for (int done = 0; done < missing && !with.empty(); done += int(Utf16(with).length())) pad += with;
        return pad;
    }
    static Text lpad(const Text& text, const Text& with, int length) { return padding(text, with, length) + text; }
    static Text rpad(const Text& text, const Text& with, int length) { return text + padding(text, with, length); }
    static Text hex(int number, int digits = 0) {
        // The cast shows negative numbers as 32 bits: -1 gives FFFFFFFF. The digits are a minimum
        // filled with zeros, so 255 with 4 digits gives 00FF.
        return fmt::format("{:0{}X}", uint32_t(number), std::clamp(digits, 0, 64));
    }
    static bool isSpace(const Text& text, int at) {
        // A negative position has to be caught before the cast, which would turn it into a huge
        // one.
        const int unit = at < 0 ? -1 : Utf16(text).unitAt(size_t(at));
        return unit == ' ' || (unit >= 9 && unit <= 13);
    }
    static Value fastCodeAt(const Text& text, int at) { return Value(text).call("charCodeAt", {at}); }
    // Works byte by byte, so a character of several bytes becomes several codes: é in UTF-8 gives
    // %C3%A9. The casts to uint8_t matter, as isalnum must not get a negative char.
    static Text urlEncode(const Text& text) {
        Text out;
        for (const char c : text) {
            const bool plain = std::isalnum(uint8_t(c)) || std::string_view("-_.~").find(c) != std::string_view::npos;
            out += plain ? Text(1, c) : fmt::format("%{:02X}", uint8_t(c));
        }
        return out;
    }
    static Text urlDecode(const Text& text) {
        Text out;
        for (size_t i = 0; i < text.size(); ++i) {
            // A percent sign without two hex digits after it stays as it is, so "100%" comes
            // through unchanged.
            const bool coded = text[i] == '%' && i + 2 < text.size() && std::isxdigit(uint8_t(text[i + 1])) &&
                               std::isxdigit(uint8_t(text[i + 2]));
            // Two digits are skipped here and the sign by the loop: "%41" gives A.
            if (coded) out += char(std::stoi(text.substr(i + 1, 2), nullptr, 16)), i += 2;
            else out += text[i] == '+' ? ' ' : text[i];
        }
        return out;
    }
    // The ampersand has to be first. Escaping goes forwards, so the ampersands of later entities
    // aren't escaped again; unescaping goes backwards, so "&amp;lt;" becomes "&lt;" and not "<".
    // The quotes come last so that the first three can be used alone.
    static constexpr std::pair<const char*, const char*> entities[] = {
        {"&", "&amp;"}, {"<", "&lt;"}, {">", "&gt;"}, {"\"", "&quot;"}, {"'", "&#039;"}};
    static Text htmlEscape(const Text& text, bool quotes = false) {
        Text out = text;
        for (const auto& [plain, entity] : std::span(entities).first(quotes ? 5 : 3))
            out = replaceAll(out, plain, entity);
        return out;
    }
    static Text htmlUnescape(const Text& text) {
        Text out = text;
        for (size_t i = std::size(entities); i-- > 0;) out = replaceAll(out, entities[i].second, entities[i].first);
        return out;
    }
};

CLASS(StringTools, "StringTools") {
    STATICS(trim, ltrim, rtrim, startsWith, endsWith, contains, replace, lpad, rpad, hex, isSpace, fastCodeAt,
            urlEncode, urlDecode, htmlEscape, htmlUnescape);
}

class StringBuf : public Object {
public:
    void add(const Value& part) { text += part.toString(); }
    void addChar(int code) { Utf16::append(text, char32_t(code)); }
    // Without a count, INT_MAX asks for everything up to the end.
    void addSub(const std::string& part, int from, Or<int, INT_MAX> count = {}) {
        text += Value(part).call("substr", {from, int(count)}).toString();
    }
    int get_length() const { return int(Utf16(text).length()); }
    std::string toString() const override { return text; }

private:
    std::string text;
};

CLASS(StringBuf, "StringBuf", Object) { MEMBERS(add, addChar, addSub, length); }
