/*
 * Searches text for Lua patterns and leaves the result on the Lua stack. searchPattern reads the
 * arguments and tries one starting place after another; Search does the matching from a given
 * place. Inside it, matchItems walks along simple items in a loop and calls match anew wherever
 * there is a choice or a capture, so a failed attempt can go back. Captures are written on the way
 * and undone on failure, so that after a success they hold just what belongs to the match.
 */
#include "vexillua/LuaPatterns.hpp"

#include "core/Error.hpp"
#include "core/TextTools.hpp"
#include "interpreter/Budget.hpp"

#include <algorithm>
#include <cctype>
#include <lua.hpp>

namespace vexillua {

namespace {
class Search {
public:
    static constexpr size_t none = std::string_view::npos;

    // Where the rest of the pattern ends when it begins at that place of the text, or `none`.
    size_t match(size_t at, size_t item) {
        // Captures and repetitions nest one match in another, and the limit keeps them from using
        // up the stack. Plain items don't count, since the loop in matchItems handles them. After
        // a throw the depth stays raised, which is why a Search isn't used again.
        if (++depth > deepest) throw Error("pattern too complex");
        const size_t end = matchItems(at, item);
        --depth;
        return end;
    }

    std::string_view text, pattern;
    struct Capture {
        size_t from, to; // `open` until its end is found, `place` for a mere position
    } captures[LUA_MAXCAPTURES];
    // The two highest values of size_t, which no real position in a text reaches, so they can
    // share a field with true ends.
    static constexpr size_t open = none, place = none - 1;
    int count = 0;

private:
    static constexpr int deepest = 200, stepsBetweenChecks = 1 << 16;

    size_t matchItems(size_t at, size_t item) {
        for (;;) {
            // Some patterns try very many ways on a short text. The steps of all nested calls add
            // up, and every 65536 of them the budget is asked, so that such a search can be
            // stopped.
            if (++steps % stepsBetweenChecks == 0 && interpreter::Budget::problem())
                throw Error(interpreter::Budget::problem());
            if (item == pattern.size()) return at;
            const char sign = pattern[item], next = item + 1 < pattern.size() ? pattern[item + 1] : '\0';
            // An empty pair "()" notes only the position and skips both signs; any other "(" opens
            // a capture that a later ")" ends.
            if (sign == '(') return next == ')' ? capture(at, item + 2, place) : capture(at, item + 1, open);
            if (sign == ')') return closeCapture(at, item + 1);
            // Only as the last sign does "$" mean the end of the text; elsewhere it falls through
            // and stands for itself.
            if (sign == '$' && item + 1 == pattern.size()) return at == text.size() ? at : none;
            if (sign == '%' && next == 'b') at = balanced(at, item + 2), item += 4;
            else if (sign == '%' && next == 'f') {
                const size_t end = itemEnd(item += 2);
                const auto letter = [&](size_t i) { return i < text.size() ? text[i] : '\0'; };
                // The letter before must be outside the set and the one here inside it. Both edges
                // of the text count as '\0', so "%f[%a]" fits at the start of "cat". No letter is
                // used up.
                if (fits(at ? letter(at - 1) : '\0', item, end) || !fits(letter(at), item, end)) return none;
                item = end;
            } else if (sign == '%' && std::isdigit(uint8_t(next))) at = repeated(at, next - '1'), item += 2;
            else {
                const size_t end = itemEnd(item);
                const char how = end < pattern.size() ? pattern[end] : '\0';
                if (how == '*' || how == '+') return longest(at, item, end, how == '+');
                if (how == '-') return shortest(at, item, end);
                const bool fit = at < text.size() && fits(text[at], item, end);
                // Tries with the letter first; if the rest fails, the loop goes on behind the "?"
                // without having taken it.
                if (how == '?' && fit)
                    if (const size_t found = match(at + 1, end + 1); found != none) return found;
                item = how == '?' ? end + 1 : end;
                if (how != '?') at = fit ? at + 1 : none;
            }
            if (at == none) return none;
        }
    }

    // Takes as many letters as fit, then gives them back one by one until the rest matches. For
    // "%d+3" on "123" it takes 3, fails, and succeeds with 2, ending at 3. With least = 1 it stops
    // before trying 0.
    size_t longest(size_t at, size_t item, size_t end, size_t least) {
        size_t fit = 0;
        while (at + fit < text.size() && fits(text[at + fit], item, end)) ++fit;
        for (; fit + 1 > least; --fit) {
            if (const size_t found = match(at + fit, end + 1); found != none) return found;
            if (fit == 0) break;
        }
        return none;
    }

    // Tries the rest before taking each further letter, so the first success is the shortest one.
    size_t shortest(size_t at, size_t item, size_t end) {
        for (;; ++at) {
            if (const size_t found = match(at, end + 1); found != none) return found;
            if (at == text.size() || !fits(text[at], item, end)) return none;
        }
    }

    // The count goes up before the rest is matched, since the rest may refer to this capture, and
    // goes back down when the rest fails.
    size_t capture(size_t at, size_t item, size_t to) {
        if (count == LUA_MAXCAPTURES) throw Error("too many captures");
        captures[count++] = {at, to};
        const size_t found = match(at, item);
        if (found == none) --count;
        return found;
    }

    // Closes the capture opened last among those still open: in "(a(b))" the first ")" ends the
    // inner one. On failure it is opened again, so another attempt can end it elsewhere.
    size_t closeCapture(size_t at, size_t item) {
        int last = count - 1;
        while (last >= 0 && captures[last].to != open) --last;
        if (last < 0) throw Error("invalid pattern capture");
        captures[last].to = at;
        const size_t found = match(at, item);
        if (found == none) captures[last].to = open;
        return found;
    }

    // %bxy: from an x to the y that belongs to it.
    size_t balanced(size_t at, size_t item) const {
        if (item + 1 >= pattern.size()) throw Error("unbalanced pattern");
        if (at == text.size() || text[at] != pattern[item]) return none;
        // For "%b()" on "(a(b)c)" the level goes 1, 2, 1, 0 and the result is 7, just past the
        // last bracket. The closing sign is tested first, so with two equal signs the next one
        // closes.
        for (int level = 1; ++at < text.size();)
            if (text[at] == pattern[item + 1]) {
                if (--level == 0) return at + 1;
            } else if (text[at] == pattern[item]) ++level;
        return none;
    }

    // %1: what a capture holds, once more.
    size_t repeated(size_t at, int index) const {
        // "%0" arrives as -1 and is refused, like a capture that doesn't exist yet or is still
        // open.
        if (index < 0 || index >= count || captures[index].to == open) throw Error("invalid capture index");
        const auto& [from, to] = captures[index];
        if (to == place) return none;
        return text.substr(at).starts_with(text.substr(from, to - from)) ? at + to - from : none;
    }

    // Gives the place just behind one item, where a repetition sign may stand: 2 for "%d+" and 5
    // for "[a-z]*", both from 0.
    size_t itemEnd(size_t item) const {
        if (item == pattern.size()) throw Error("malformed pattern (missing '[' after '%f')");
        const char sign = pattern[item++];
        if (sign == '%' && item == pattern.size()) throw Error("malformed pattern (ends with '%')");
        if (sign == '%') return item + 1;
        if (sign != '[') return item;
        if (item < pattern.size() && pattern[item] == '^') ++item;
        do { // a bracket that comes first belongs to the set
            // After "%" the next sign is skipped too, so the first "]" in "[%]]" doesn't end the
            // set.
            if (item < pattern.size() && pattern[item++] == '%') ++item;
            if (item >= pattern.size()) throw Error("malformed pattern (missing ']')");
        } while (pattern[item] != ']');
        return item + 1;
    }

    bool fits(char letter, size_t item, size_t end) const {
        if (pattern[item] == '.') return true;
        if (pattern[item] == '%') return isOf(letter, pattern[item + 1]);
        if (pattern[item] != '[') return pattern[item] == letter;
        const bool others = pattern[item + 1] == '^';
        // Here end - 1 is the closing bracket. A "-" makes a range only with a sign after it
        // inside the set; in "[a-]" it stands for itself.
        for (size_t i = item + 1 + others; i < end - 1; ++i) {
            if (pattern[i] == '%') {
                if (isOf(letter, pattern[++i])) return !others;
            } else if (pattern[i + 1] == '-' && i + 2 < end - 1) {
                // Compared as unsigned, so that letters above 127 keep their order in a range.
                if (uint8_t(pattern[i]) <= uint8_t(letter) && uint8_t(letter) <= uint8_t(pattern[i + 2]))
                    return !others;
                i += 2;
            } else if (pattern[i] == letter) return !others;
        }
        return others;
    }

    static bool isOf(char letter, char kind) {
        constexpr std::pair<char, int (*)(int)> kinds[] = {{'a', std::isalpha},
                                                           {'c', std::iscntrl},
                                                           {'d', std::isdigit},
                                                           {'g', std::isgraph},
                                                           {'l', std::islower},
                                                           {'p', std::ispunct},
                                                           {'s', std::isspace},
                                                           {'u', std::isupper},
                                                           {'w', std::isalnum},
                                                           {'x', std::isxdigit},
                                                           {'z', [](int one) { return int(one == 0); }}};
        // A capital asks for the opposite: "%D" finds the test for 'd' and fits where it says no.
        // A sign that names no class, as in "%.", stands for itself.
        for (const auto& [name, test] : kinds)
            if (std::tolower(uint8_t(kind)) == name) return bool(test(uint8_t(letter))) == (kind == name);
        return kind == letter;
    }

    int depth = 0;
    unsigned steps = 0;
};

// The view points into Lua's own string, so it holds only while the argument stays on the stack.
std::string_view textAt(lua_State* lua, int index) {
    size_t length = 0;
    const char* const letters = luaL_checklstring(lua, index, &length);
    return {letters, length};
}
} // namespace

int searchPattern(lua_State* lua) {
    Search search;
    search.text = textAt(lua, 1);
    search.pattern = textAt(lua, 2);
    const auto length = ptrdiff_t(search.text.size());
    const ptrdiff_t from = luaL_optinteger(lua, 3, 1);
    const bool anchored = lua_toboolean(lua, 4) && search.pattern.starts_with('^');
    // Turns Lua's count from 1 into one from 0. In a text of 5 letters, 1 gives 0 and -2 gives 3;
    // what lies outside is moved to the nearest edge.
    size_t at = size_t(std::clamp<ptrdiff_t>(from < 0 ? from + length : from - 1, 0, length)), end = Search::none;
    // With the fifth argument set, the pattern is taken as mere text and no sign in it is special.
    if (lua_toboolean(lua, 5)) {
        at = positionOf(search.pattern, search.text, at);
        if (at == Search::none) return lua_pushnil(lua), 1;
        lua_pushinteger(lua, lua_Integer(at) + 1);
        lua_pushinteger(lua, lua_Integer(at + search.pattern.size()));
        return 2;
    }
    for (;; ++at) {
        search.count = 0;
        // The flag serves as the first item: 1 steps over the "^", 0 begins with the whole
        // pattern.
        end = search.match(at, anchored);
        if (end != Search::none) break;
        // The end of the text is tried as well before giving up, since a pattern may match nothing
        // at all there.
        if (anchored || at == search.text.size()) return lua_pushnil(lua), 1;
    }
    luaL_checkstack(lua, search.count + 2, "too many captures");
    lua_pushinteger(lua, lua_Integer(at) + 1);
    // The end behind the match, counted from 0, equals the last letter counted from 1: "l+" in
    // "hello" gives 3 and 4.
    lua_pushinteger(lua, lua_Integer(end));
    for (int i = 0; i < search.count; ++i) {
        const auto& [start, to] = search.captures[i];
        // A pattern like "(a" can match to its end with the capture still open, which shows only
        // here.
        if (to == Search::open) throw Error("unfinished capture");
        if (to == Search::place) lua_pushinteger(lua, lua_Integer(start) + 1);
        else lua_pushlstring(lua, search.text.data() + start, to - start);
    }
    return 2 + search.count;
}

} // namespace vexillua
