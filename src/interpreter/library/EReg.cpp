// Wraps a compiled PCRE2 expression together with the state of its last search. search() fills
// `text` and `groups`, and the matched methods read them, so they need a successful match first.
// split(), replace() and map() all go through eachMatch(), which searches once or, with the flag
// g, repeatedly. Offsets are bytes in here but UTF-16 units where scripts pass or receive them.
// The width has to be defined before pcre2.h is included; 8 selects the functions for byte
// strings.
#define PCRE2_CODE_UNIT_WIDTH 8
#include "core/Class.hpp"
#include "core/Utf16.hpp"
#include "interpreter/Budget.hpp"

#include <pcre2.h>

// A regular expression, and where it matched last.
class EReg : public Object {
public:
    ~EReg() override { pcre2_code_free(code); }

    void construct(const std::string& pattern = "", const std::string& flags = "") {
        // UCP lets classes such as \w cover letters beyond ASCII. MATCH_INVALID_UTF allows a
        // search in text with broken UTF-8, which would otherwise end in an error.
        uint32_t options = PCRE2_UTF | PCRE2_UCP | PCRE2_MATCH_INVALID_UTF;
        if (flags.find('i') != flags.npos) options |= PCRE2_CASELESS;
        if (flags.find('m') != flags.npos) options |= PCRE2_MULTILINE;
        if (flags.find('s') != flags.npos) options |= PCRE2_DOTALL;
        isGlobal = flags.find('g') != flags.npos;
        int problem = 0;
        size_t place = 0;
        // A second construct() replaces the expression, so the old one is released here; null is
        // fine for this function.
        pcre2_code_free(code);
        code = pcre2_compile(PCRE2_SPTR(pattern.data()), pattern.size(), options, &problem, &place, nullptr);
        if (code) return;
        char message[200] = "";
        pcre2_get_error_message(problem, reinterpret_cast<PCRE2_UCHAR*>(message), sizeof message);
        throw Error("The regular expression " + pattern + " is wrong: " + message);
    }

    bool match(const std::string& subject) { return search(subject, 0); }
    // The subject is cut at the end of the range, so that $ matches there and nothing is found
    // beyond it.
    bool matchSub(const std::string& subject, int from, Or<int, -1> length = {}) {
        const Utf16 units(subject);
        const auto start = size_t(std::max(from, 0));
        const size_t end = length < 0 ? subject.size() : units.offsetOf(start + size_t(int(length)));
        const bool found = search(subject.substr(0, end), units.offsetOf(start));
        // The whole subject is put back so that matchedRight() reaches its real end. The groups
        // stay right, as the cut text was its beginning.
        text = subject;
        return found;
    }
    Value matched(int group) const {
        needMatch();
        if (group < 0 || size_t(group) >= groups.size())
            throw Error("The expression has no group " + std::to_string(group));
        const auto [start, end] = groups[size_t(group)];
        // A group that took no part in the match gives null, not an empty text: (a)|(b) on "b" has
        // null for group 1.
        return start == PCRE2_UNSET ? Value() : Value(text.substr(start, end - start));
    }
    std::string matchedLeft() const { return needMatch(), text.substr(0, groups[0].first); }
    std::string matchedRight() const { return needMatch(), text.substr(groups[0].second); }
    Value matchedPos() const {
        needMatch();
        const Utf16 units(text);
        // For a match of "1" in "é1" the byte offset is 2, but the position given is 1.
        const int start = int(units.unitOf(groups[0].first)), end = int(units.unitOf(groups[0].second));
        return Ref(new Record{{"pos", start}, {"len", end - start}});
    }

    List<std::string> split(const std::string& subject) {
        List<std::string> parts;
        // Each visit adds what lies between two matches, and the rest follows below. A comma
        // splits "a,b,c" into three parts with the flag g, into "a" and "b,c" without it. If
        // nothing matches, the whole subject is the only part.
        const size_t last =
            eachMatch(subject, [&](size_t from) { parts.push(subject.substr(from, groups[0].first - from)); });
        parts.push(subject.substr(last));
        return parts;
    }
    // In the new text $1 is the first group and $$ a dollar.
    std::string replace(const std::string& subject, const std::string& by) {
        return change(subject, [&] {
            std::string part;
            for (size_t i = 0; i < by.size(); ++i) {
                // Only one digit counts, so $12 is group 1 followed by a "2". A number without
                // such a group adds nothing, and a $ before anything else, or at the end, stays as
                // it is.
                const char next = i + 1 < by.size() ? by[i + 1] : '\0';
                if (by[i] != '$' || (next != '$' && !(next >= '0' && next <= '9'))) part += by[i];
                else if (++i, next == '$') part += '$';
                else if (const size_t group = size_t(next - '0'); group < groups.size())
                    part += matched(int(group)).to<std::string>();
            }
            return part;
        });
    }
    std::string map(const std::string& subject, const Function& by) {
        // The function gets this very expression, so it can ask matched() and the like about the
        // current match.
        const Ref<EReg> self(this);
        return change(subject, [&] { return by(self).to<std::string>(); });
    }
    // Puts a backslash before each character with a special meaning, so "a.b" becomes "a\.b" and
    // matches only itself.
    static std::string escape(const std::string& plain) {
        std::string escaped;
        for (const char c : plain) {
            if (std::string_view("\\^$.|?*+()[]{}-/").find(c) != std::string_view::npos) escaped += '\\';
            escaped += c;
        }
        return escaped;
    }

private:
    void needMatch() const {
        if (groups.empty()) throw Error("The regular expression hasn't matched anything");
    }

    bool search(const std::string& subject, size_t from) {
        text = subject;
        groups.clear();
        if (!code || from > text.size()) return false;
        pcre2_match_data* data = pcre2_match_data_create_from_pattern(code, nullptr);
        const int count = pcre2_match(code, PCRE2_SPTR(text.data()), text.size(), from, 0, data, nullptr);
        const size_t* places = pcre2_get_ovector_pointer(data);
        // This goes through all groups of the pattern, not just up to `count`, so that matched()
        // can tell a group without a match from one that doesn't exist. No match and errors give a
        // count below 1 and leave `groups` empty.
        for (uint32_t i = 0; count > 0 && i < pcre2_get_ovector_count(data); ++i)
            groups.emplace_back(places[2 * i], places[2 * i + 1]);
        pcre2_match_data_free(data);
        return !groups.empty();
    }

    // Each match, or only the first; the visitor hears where the one before ended. Returns where the last one did.
    template <class Visit> size_t eachMatch(const std::string& subject, Visit visit) {
        const interpreter::Budget::Call counted; // each match looks through the whole text
        size_t last = 0, from = 0;
        while (search(subject, from)) {
            if (interpreter::Budget::problem()) throw Error(interpreter::Budget::problem());
            // These are copies, because the visitor may run script code that searches with this
            // expression again and so replaces `groups`.
            const auto [start, end] = groups[0];
            visit(last);
            last = end;
            from = end;
            // Searching again from the same place would find the same empty match forever. Going
            // on by a whole character keeps `from` out of the middle of a UTF-8 sequence. With the
            // flag g, replacing x* by "-" turns "ab" into "-a-b-".
            if (start == end) { // an empty match: go on behind the next character
                std::string_view rest = std::string_view(subject).substr(end);
                if (rest.empty()) break;
                Utf16::take(rest);
                from = subject.size() - rest.size();
            }
            if (!isGlobal) break;
        }
        return last;
    }

    // Copies the text between matches and lets `make` write what stands in for each one. The
    // copying comes first, since `make` may change `groups`.
    template <class Make> std::string change(const std::string& subject, Make make) {
        std::string changed;
        const size_t last = eachMatch(subject, [&](size_t from) {
            changed.append(subject, from, groups[0].first - from);
            changed += make();
            ::Text::checked(changed.size());
        });
        return changed.append(subject, last);
    }

    pcre2_code* code = nullptr;
    bool isGlobal = false;
    std::string text;
    std::vector<std::pair<size_t, size_t>> groups;
};

CLASS(EReg, "EReg", Object) {
    MEMBERS(match, matchSub, matched, matchedLeft, matchedRight, matchedPos, split, replace, map);
    STATICS(escape);
}
