/*
 * Turns JSON text into values and values into JSON text. A Reader moves one index, `at`, through
 * its text: value() looks at the next character and hands over to the method for that kind, and
 * record() and list() come back to value() for what they hold. The `lenient` flag loosens these
 * same methods. A Printer goes the other way and appends to one string, `out`. Both limit nesting
 * and report trouble by throwing an Error, after which the object is given up.
 */
#include "core/Json.hpp"

#include "core/Class.hpp"
#include "core/Utf16.hpp"

#include <charconv>
#include <cmath>
#include <fmt/format.h>

namespace {
constexpr int deepest = 500; // nesting that no file needs, and that the stack bears

class Reader {
public:
    Reader(std::string_view text, bool lenient)
        : text(text)
        , lenient(lenient) {
        constexpr std::string_view byteOrderMark = "\xEF\xBB\xBF";
        if (text.starts_with(byteOrderMark)) at = byteOrderMark.size();
    }

    Value document() {
        skipBlanks();
        // Lenient text of nothing but blanks and comments ends here as an empty value, while
        // strict text of blanks alone fails in peek().
        if (lenient && atEnd()) return {};
        Value result = value(0);
        skipBlanks();
        if (!lenient && !atEnd()) fail("text behind the end");
        return result;
    }

private:
    // Expects `at` on the first character of the value, blanks already skipped. The outermost
    // value has depth 0 and each bracket around a value adds one, so that deep input ends in an
    // error.
    Value value(int depth) {
        if (depth > deepest) fail("too many levels");
        const char first = peek();
        if (first == '{') return record(depth);
        if (first == '[') return list(depth);
        if (isQuote(first)) return string();
        if (first == '-' || isDigit(first) || (lenient && (first == '+' || first == '.'))) return number();
        return word();
    }

    Value record(int depth) {
        const Ref<Record> fields(new Record);
        entries('}', [&] {
            const std::string name = isQuote(peek()) ? string() : bareKey();
            skipBlanks();
            expect(':');
            skipBlanks();
            fields->set(name, value(depth + 1));
        });
        return fields;
    }

    Value list(int depth) {
        const Ref<ListData> items(new ListData);
        entries(']', [&] { items->items.push_back(value(depth + 1)); });
        return items;
    }

    // What stands between two brackets, one `entry` at a time.
    template <class Entry> void entries(char closing, Entry entry) {
        // `at` stands on the opening bracket. The closing one is looked for before the comma, so
        // strict [1,] still wants an entry behind its comma and fails in word(), while lenient [,1
        // 2,] skips the commas and gives 1 and 2. An entry takes at least one character or throws,
        // which ends the loop on bad input.
        ++at;
        for (bool first = true;; first = false) {
            skipBlanks();
            while (lenient && take(',')) skipBlanks();
            if (take(closing)) return;
            if (!first && !lenient) {
                expect(',');
                skipBlanks();
            }
            entry();
        }
    }

    std::string string() {
        const char quote = text[at++];
        std::string result;
        for (;;) {
            // Copies the plain run up to the next backslash or closing quote; the other kind of
            // quote is ordinary text. Without either, `end` is the text's end and the check below
            // throws.
            const size_t end = std::min(text.find_first_of(quote == '"' ? "\"\\" : "'\\", at), text.size());
            result += text.substr(at, end - at);
            at = end;
            if (atEnd()) fail("a string without its end");
            if (text[at++] == quote) return result;
            escape(result);
        }
    }

    void escape(std::string& out) {
        // The two lists match by position: n is third in `names` and gives the third of
        // `meanings`, a line feed.
        constexpr std::string_view names = "bfnrt", meanings = "\b\f\n\r\t";
        const char code = peek();
        ++at;
        if (code == 'u') return Utf16::append(out, codePoint());
        const size_t known = names.find(code);
        if (known != names.npos) out += meanings[known];
        else if (code == '"' || code == '\\' || code == '/' || lenient) out += code;
        else fail("an unknown escape");
    }

    // Behind \u; characters beyond 16 bits come as two escapes.
    uint32_t codePoint() {
        const uint32_t high = hexadecimal();
        if (high < 0xD800 || high > 0xDBFF || text.substr(at, 2) != "\\u") return high;
        const size_t before = at;
        at += 2;
        const uint32_t low = hexadecimal();
        if (low >= 0xDC00 && low <= 0xDFFF) return 0x10000 + ((high - 0xD800) << 10) + (low - 0xDC00);
        // The second escape is no low half, so string() gets to read it on its own and the first
        // is returned alone.
        at = before;
        return high;
    }

    uint32_t hexadecimal() {
        uint32_t code = 0;
        const char* begin = text.data() + at;
        const char* end = begin + std::min<size_t>(4, text.size() - at);
        // from_chars stops at the first character that is no hex digit, so fewer than four digits,
        // or a text that ends early, leave its pointer short of begin + 4.
        if (std::from_chars(begin, end, code, 16).ptr != begin + 4) fail("a broken \\u escape");
        at += 4;
        return code;
    }

    // Tries a 64-bit integer first and then a double. What neither reads to its end is an error in
    // strict mode; lenient mode goes back to `start`, plus sign included, and takes it as a bare
    // word.
    Value number() {
        const size_t start = at;
        if (peek() == '+') ++at;
        const char* begin = text.data() + at;
        while (!atEnd() && (isDigit(text[at]) || std::string_view("+-.eE").find(text[at]) != std::string_view::npos))
            ++at;
        const char* end = text.data() + at;
        if (lenient && !atEnd() && std::isalpha(uint8_t(text[at]))) { // 0xFF0000
            at = start;
            return word();
        }
        if (!lenient && !isStrictNumber({begin, end})) fail("a broken number");
        int64_t whole = 0;
        // An integer beyond 64 bits, such as 9223372036854775808, is read to its end but reports
        // an overflow, and so goes on to become a double.
        if (const auto read = std::from_chars(begin, end, whole); read.ptr == end && read.ec == std::errc())
            return whole;
        double real = 0;
        const auto read = std::from_chars(begin, end, real);
        // Out of range, from_chars sets no value, so strtod decides: infinity for 1e999, zero for
        // 1e-999. It needs the copy because the view has no terminating zero.
        if (read.ptr == end)
            return read.ec == std::errc() ? real : std::strtod(std::string(begin, end).c_str(), nullptr);
        if (!lenient) fail("a broken number");
        at = start; // 4:3 or 1-2
        return word();
    }

    // from_chars takes the rest as JSON does, but also "01", "1." and "-.5".
    static bool isStrictNumber(std::string_view number) {
        // Checks just what from_chars would let through. 1.5.2 passes here but fails in number(),
        // where reading stops at the second point.
        if (number.starts_with('-')) number.remove_prefix(1);
        if (number.empty() || !isDigit(number[0])) return false;
        if (number.size() > 1 && number[0] == '0' && isDigit(number[1])) return false;
        const size_t point = number.find('.');
        return point == number.npos || (point + 1 < number.size() && isDigit(number[point + 1]));
    }

    Value word() {
        const std::string_view name = bareWord(",]}:");
        if (name == "true") return true;
        if (name == "false") return false;
        if (name == "null") return nullptr;
        if (!lenient || name.empty()) fail("no value");
        return name;
    }

    std::string bareKey() {
        const std::string_view name = lenient ? bareWord(":,]}") : "";
        if (name.empty()) fail("no name");
        return std::string(name);
    }

    std::string_view bareWord(std::string_view ends) {
        // The result may be empty, which the callers reject. The unsigned cast keeps UTF-8 bytes
        // beyond ASCII in the word. Comment signs don't end it either: a//b is one word.
        const size_t start = at;
        while (!atEnd() && uint8_t(text[at]) > ' ' && ends.find(text[at]) == ends.npos) ++at;
        return text.substr(start, at - start);
    }

    void skipBlanks() {
        for (;; ++at) {
            while (!atEnd() && (text[at] == ' ' || text[at] == '\n' || text[at] == '\r' || text[at] == '\t')) ++at;
            const std::string_view next = lenient ? text.substr(at, 2) : "";
            // Both branches leave `at` on the comment's last character, or on the line break, for
            // the ++at of the loop to step over. A comment without an end stops at the last
            // character of the text, so that `at` becomes text.size() and no more.
            if (next == "//") at = std::min(text.find('\n', at), text.size() - 1);
            else if (next == "/*") at = std::min(text.find("*/", at + 2), text.size() - 2) + 1;
            else return;
        }
    }

    bool take(char wanted) {
        if (peek() != wanted) return false;
        ++at;
        return true;
    }
    void expect(char wanted) {
        if (!take(wanted)) fail(fmt::format("no \"{}\"", wanted));
    }
    char peek() {
        // take() and expect() come through here, so text that ends too early throws there as well.
        if (atEnd()) fail("a sudden end");
        return text[at];
    }
    bool atEnd() const { return at >= text.size(); }
    bool isQuote(char c) const { return c == '"' || (lenient && c == '\''); }
    static bool isDigit(char c) { return c >= '0' && c <= '9'; }

    [[noreturn]] void fail(std::string_view what) const {
        const auto line = std::ranges::count(text.substr(0, at), '\n') + 1;
        throw Error(fmt::format("Invalid JSON: {} in line {}", what, line));
    }

    // A view, so the caller's text has to outlive the Reader.
    std::string_view text;
    size_t at = 0;
    bool lenient;
};

class Printer {
public:
    Printer(std::string_view indent, bool keepFloats)
        : indent(indent)
        , keepFloats(keepFloats) {}

    void print(const Value& value) {
        switch (value.kind()) {
        case Kind::Null:
        case Kind::Bool:
        case Kind::Int:
            out += value.toString();
            break;
        case Kind::Float:
            number(value.asFloat());
            break;
        case Kind::List:
            entries("[]", value.to<Ref<ListData>>()->items, [&](const Value& item) { print(item); });
            break;
        case Kind::Map:
            fields(value.to<Ref<MapData>>()->entries);
            break;
        case Kind::Record:
            fields(value.to<Ref<Record>>()->entries);
            break;
        default:
            // Strings, and kinds without a JSON form of their own, go out as quoted text.
            string(value.toString());
        }
    }

    std::string out;

private:
    void fields(const Dict& dict) {
        // Entries that are no longer live are dropped beforehand, for entries() sets its commas
        // and recognises an empty map by the items it is given.
        std::vector<const Dict::Entry*> live;
        for (const Dict::Entry& entry : dict.all())
            if (entry.live) live.push_back(&entry);
        entries("{}", live, [&](const Dict::Entry* entry) {
            string(entry->key.toString());
            out += indent.empty() ? ":" : ": ";
            print(entry->value);
        });
    }

    template <class Items, class Entry> void entries(const char* brackets, const Items& items, Entry entry) {
        // `depth` counts the open brackets and is also the level of indentation. A list that holds
        // itself would go on without end but for this limit.
        if (++depth > deepest) throw Error("Too many levels for JSON, or a value that holds itself");
        Text::checked(out.size());
        out += brackets[0];
        for (size_t i = 0; i < items.size(); ++i) {
            if (i) out += ',';
            newLine(depth);
            entry(items[i]);
        }
        --depth;
        if (!items.empty()) newLine(depth);
        out += brackets[1];
    }

    void newLine(int level) {
        if (indent.empty()) return;
        out += '\n';
        while (level-- > 0) out += indent;
    }

    // The shortest text that reads back as the same number; for people, the same as everywhere else.
    void number(double number) {
        if (!std::isfinite(number)) return void(out += "null");
        char buffer[32];
        if (!keepFloats && !indent.empty()) return void(out += Value(number).toString());
        const std::string_view text(buffer, std::to_chars(buffer, std::end(buffer), number).ptr);
        out += text;
        // to_chars writes 3.0 as 3, which would be read back as an integer; 1e+20 already shows
        // that it is a float.
        if (keepFloats && text.find_first_of(".e") == text.npos) out += ".0";
    }

    void string(std::string_view text) {
        constexpr std::string_view special = "\"\\\b\f\n\r\t", names = "\"\\bfnrt";
        out += '"';
        for (const char c : text) {
            const size_t known = special.find(c);
            if (known != special.npos) (out += '\\') += names[known];
            else if (uint8_t(c) < ' ') out += fmt::format("\\u{:04x}", c);
            else out += c;
        }
        out += '"';
    }

    std::string_view indent;
    bool keepFloats;
    int depth = 0;
};
} // namespace

Value json::parse(std::string_view text) { return Reader(text, false).document(); }

Value json::parseLenient(std::string_view text) { return Reader(text, true).document(); }

std::string json::print(const Value& value, std::string_view indent, bool keepFloats) {
    Printer printer(indent, keepFloats);
    printer.print(value);
    return printer.out;
}
