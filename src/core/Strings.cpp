// What scripts and property paths call on strings.
#include "core/TextTools.hpp"
#include "core/Utf16.hpp"

#include <climits>

namespace {
Value same(Text& text) { return Value(Kind::String, &text); }

List<Value> partsOf(const std::string& text, const std::string& separator) {
    constexpr size_t most = 1 << 22; // each takes a hundred bytes
    const auto check = [](size_t count) {
        if (count > most) throw Error("This text has too many parts");
    };
    const auto begins = [](char byte) { return (byte & 0xC0) != 0x80; }; // a character, in UTF-8
    // Counts before charactersOf() would build a string for each character. With a separator,
    // split() makes mere views, and the check in add() comes before these become values.
    if (separator.empty()) check(size_t(std::ranges::count_if(text, begins)));
    List<Value> parts;
    const auto add = [&](const auto& all) {
        check(all.size());
        for (const auto& part : all) parts.push(part);
    };
    // An empty separator must not reach split(), which would find it at the same place without
    // end.
    separator.empty() ? add(charactersOf(text)) : add(split(text, separator));
    return parts;
}
} // namespace

// Positions that scripts pass and get count UTF-16 units, while `chars` is searched by byte
// offsets: offsetOf() leads from unit to byte and unitOf() back. Mixing the two would go wrong
// behind the first character beyond ASCII.
CLASS(Text, "String") {
    GETTER(length, [](Text& self) { return int(Utf16(self).length()); });
    GETTER(code, [](Text& self) { return Utf16(self).unitAt(0); }); // of a text of one letter
    GETTER(message, [](Text& self) { return same(self); });         // most errors that scripts catch are texts
    METHOD(charAt, [](Text& self, int at) { return at < 0 ? "" : Utf16(self).slice(size_t(at), size_t(at) + 1); });
    METHOD(charCodeAt, [](Text& self, int at) {
        const int unit = at < 0 ? -1 : Utf16(self).unitAt(size_t(at));
        return unit < 0 ? Value() : Value(unit);
    });
    METHOD(indexOf, [](Text& self, const std::string& wanted, int from = 0) {
        const Utf16 units(self);
        const size_t at = positionOf(wanted, self.chars, units.offsetOf(size_t(std::max(from, 0))));
        return at == std::string::npos ? -1 : int(units.unitOf(at));
    });
    METHOD(lastIndexOf, [](Text& self, const std::string& wanted, Or<int, INT_MAX> from = {}) {
        const Utf16 units(self);
        // A negative start finds nothing here, while indexOf takes it as 0.
        const size_t at =
            from < 0 ? std::string::npos : lastPositionOf(wanted, self.chars, units.offsetOf(size_t(int(from))));
        return at == std::string::npos ? -1 : int(units.unitOf(at));
    });
    METHOD(split, [](Text& self, const std::string& separator) { return partsOf(self.chars, separator); });
    METHOD(substr, [](Text& self, int from, Or<int, INT_MAX> count = {}) {
        const Utf16 units(self);
        // A negative start counts from the end: -2 of 5 units gives 3, and -9 gives 0. The sum
        // below is made in size_t, where a count of INT_MAX can't overflow.
        if (from < 0) from = std::max(from + int(units.length()), 0);
        return units.slice(size_t(from), size_t(from) + size_t(std::max<int>(count, 0)));
    });
    METHOD(substring, [](Text& self, int from, Or<int, INT_MAX> to = {}) {
        // Bounds in the wrong order are swapped, so (4, 1) gives units 1 to 3. The braces matter:
        // for a list std::minmax returns copies, for two arguments references, here to temporaries
        // that would be gone.
        const auto [start, end] = std::minmax({std::max(from, 0), std::max<int>(to, 0)});
        return Utf16(self).slice(size_t(start), size_t(end));
    });
    METHOD(toLowerCase, [](Text& self) { return toLower(self.chars); });
    METHOD(toUpperCase, [](Text& self) { return toUpper(self.chars); });
    METHOD(toString, [](Text& self) { return same(self); });
    CONSTANT("fromCharCode", Function([](int code) {
                 std::string text;
                 Utf16::append(text, char32_t(code));
                 return text;
             }));
}
