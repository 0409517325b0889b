/*
 * Runs the script-side methods of strings, lists and maps by name, mostly from tables that pair a
 * call with the text its result must print. A table is built in full before check runs its rows
 * from top to bottom, so a receiver such as a copy or an iterator is made before any row changes
 * the original. Rows that name the same list or map share it, and each sees what the rows above it
 * did; reordering them changes the expected texts. The remaining tests bound the time, memory and
 * stability of searching, splitting and sorting.
 */
#include "core/TextTools.hpp"
#include "core/Utf16.hpp"

#include <doctest/doctest.h>
#include <sys/resource.h>

namespace {
struct Case {
    Value self;
    const char* method;
    std::vector<Value> arguments;
    // Compared with the printed result, so types blur: a null result and the text "null" look
    // alike here, as do 1 and "1".
    const char* result;
};

Value list(std::vector<Value> items) { return Ref(new ListData(std::move(items))); }

// Rows run in the order given, since many of them change a list or map that later rows read again.
void check(const std::vector<Case>& cases) {
    for (const Case& one : cases) {
        CAPTURE(one.self.toString());
        CAPTURE(one.method);
        CHECK(one.self.call(one.method, one.arguments).toString() == one.result);
    }
}
} // namespace

TEST_CASE("methods of strings") {
    // Positions count UTF-16 units: a is 1, the emoji is 2 (55357 and 56832, a surrogate pair) and
    // é is 1. That makes 4 units, although the text takes 7 bytes in UTF-8, and puts é at 3.
    const Value text = "Hello, world", wide = "a😀é";
    // In the first text o stands at 4 and 8. A negative start of substr counts from the end, 12 -
    // 5 = 7 giving "wo", and one beyond the beginning becomes 0. substring swaps bounds that are
    // the wrong way round and clamps them to the text. Splitting by "" gives whole characters, so
    // a surrogate pair stays together.
    check({
        {text, "charAt", {4}, "o"},
        {text, "charAt", {-1}, ""},
        {text, "charAt", {99}, ""},
        {text, "charCodeAt", {0}, "72"},
        {text, "charCodeAt", {99}, "null"},
        {text, "indexOf", {"o"}, "4"},
        {text, "indexOf", {"o", 5}, "8"},
        {text, "indexOf", {"o", 99}, "-1"},
        {text, "lastIndexOf", {"o"}, "8"},
        {text, "lastIndexOf", {"o", 7}, "4"},
        {text, "lastIndexOf", {"o", -1}, "-1"},
        {text, "split", {", "}, "[Hello,world]"},
        {"", "split", {","}, "[]"},
        {"a,b,", "split", {","}, "[a,b,]"},
        {wide, "split", {""}, "[a,😀,é]"},
        {text, "substr", {7}, "world"},
        {text, "substr", {-5, 2}, "wo"},
        {text, "substr", {-99, 2}, "He"},
        {text, "substr", {2, -1}, ""},
        {text, "substring", {5, 0}, "Hello"},
        {text, "substring", {-3, 99}, "Hello, world"},
        {"Élan Ж", "toLowerCase", {}, "élan ж"},
        {"élan ж", "toUpperCase", {}, "ÉLAN Ж"},
        {wide, "indexOf", {"é"}, "3"},
        {wide, "charCodeAt", {1}, "55357"},
        {wide, "charCodeAt", {2}, "56832"},
        {wide, "charCodeAt", {3}, "233"},
        {wide, "substring", {0, 2}, "a😀"},
        {wide, "substring", {2, 4}, "é"},
        {Value(Class::byName("String")), "fromCharCode", {0x20AC}, "€"},
    });
    CHECK(wide.get("length") == Value(4));
    // Bytes that form no UTF-8 count as one unit each: two at the front, eight for the word and
    // its spaces, one at the end.
    CHECK(Value("\xF0\x9F broken \xFF").get("length") == Value(11));
}

// Each would take hours if it compared the two at every place.
TEST_CASE("long texts that repeat themselves are searched at once") {
    // The text without a match leaves 2,000,000 places to try, each agreeing for up to 2,000,000
    // letters, so a plain search would need some 4,000,000,000,000 comparisons.
    const std::string many(4'000'000, 'a'), half(2'000'000, 'a');
    CHECK(Value(many).call("indexOf", {half + "b"}) == Value(-1));
    // The odd letter stands once in front and once behind, so that comparing from either end meets
    // the long run of equal letters first.
    CHECK(Value(many).call("lastIndexOf", {"b" + half}) == Value(-1));
    CHECK(Value(many).call("lastIndexOf", {half + "b"}) == Value(-1));
    CHECK(Value(many).call("split", {half + "b"}).size() == 1);
    CHECK(replaceAll(many.substr(0, 400'000), "a", "bc").size() == 800'000);
}

TEST_CASE("a text of too many parts is refused before they take memory") {
    // Made before the first measurement, so the text's own 30 MB don't count towards the limit
    // below.
    const Value text = std::string(30'000'000, 'a');
    rusage before, after;
    getrusage(RUSAGE_SELF, &before);
    CHECK_THROWS_WITH_AS(text.call("split", {""}), "This text has too many parts", Error);
    getrusage(RUSAGE_SELF, &after);
    // ru_maxrss is the peak, not the current use, so a list built and freed again before the throw
    // would still show. Thirty million parts can't fit into 100 MB, as that leaves about three
    // bytes for each.
    CHECK(after.ru_maxrss - before.ru_maxrss < 100'000); // KB
}

TEST_CASE("methods of lists") {
    // The rows from pop onwards work on this one list: pop and shift leave [b,c], push returns the
    // new length 3, and insert at -1 goes before the last item. After resize to 2 only first and b
    // are left, which reverse turns round.
    const Value abc = list({"a", "b", "c", "b"});
    check({
        {abc, "concat", {list({1})}, "[a,b,c,b,1]"},
        {abc, "join", {"-"}, "a-b-c-b"},
        {abc, "indexOf", {"b"}, "1"},
        {abc, "indexOf", {"b", 2}, "3"},
        {abc, "lastIndexOf", {"b"}, "3"},
        {abc, "lastIndexOf", {"b", 2}, "1"},
        {abc, "contains", {"z"}, "false"},
        {abc, "slice", {1, -1}, "[b,c]"},
        {abc, "slice", {-2}, "[c,b]"},
        {abc, "slice", {3, 1}, "[]"},
        {abc.call("copy"), "splice", {1, 2}, "[b,c]"},
        {abc.call("copy"), "splice", {-1, 99}, "[b]"},
        {abc, "pop", {}, "b"},
        {abc, "shift", {}, "a"},
        {abc, "push", {Value()}, "3"},
        {abc, "toString", {}, "[b,c,null]"},
        {abc, "remove", {"c"}, "true"},
        {abc, "remove", {"c"}, "false"},
        {abc, "insert", {-1, "x"}, "null"},
        {abc, "unshift", {"first"}, "null"},
        {abc, "toString", {}, "[first,b,x,null]"},
        {abc, "resize", {5}, "null"},
        {abc, "resize", {2}, "null"},
        {abc, "reverse", {}, "null"},
        {abc, "toString", {}, "[b,first]"},
        {list({}), "pop", {}, "null"},
        {list({1, 2}), "map", {Function([](int n) { return n * 2; })}, "[2,4]"},
        {list({1, 2}), "filter", {Function([](int n) { return n > 1; })}, "[2]"},
    });
}

TEST_CASE("sorting is stable and survives a comparison that makes no sense") {
    std::vector<Value> items;
    for (int i = 0; i < 100; ++i) items.push_back(i);
    const Value numbers = list(items);
    // Orders by tens, highest first, and calls numbers with the same tens equal. A stable sort
    // keeps those in their old order, so 90 to 99 come first and 9 ends up last.
    numbers.call("sort", {Function([](int a, int b) { return b / 10 - a / 10; })});
    CHECK(numbers.at(0) == Value(90));
    CHECK(numbers.at(9) == Value(99));
    CHECK(numbers.at(99) == Value(9));
    int turn = 0;
    // The answers run through -1, 0 and 1 whatever is compared, and each comparison also pops from
    // the list being sorted. The loop at the end finds all 100 numbers, so neither may lose or
    // double an item.
    numbers.call("sort", {Function([&](int, int) {
                     numbers.call("pop");
                     return turn++ % 3 - 1;
                 })});
    // Neighbours differ by 0.001 here. Cutting the result to an integer would make all of them
    // equal and leave the list unsorted.
    numbers.call("sort", {Function([](double a, double b) { return a / 1000 - b / 1000; })});
    for (int i = 0; i < 100; ++i) CHECK(numbers.at(i) == Value(i));
}

TEST_CASE("methods of maps, and their iterators") {
    // One key is a text and one a number; 2.0 must find what was stored under 2. The copy is
    // cleared to show that the map keeps its own entries.
    const Value map = Map<Value>();
    map.call("set", {"b", 1});
    map.call("set", {2, "two"});
    check({
        {map, "toString", {}, "[b => 1, 2 => two]"},
        {map, "get", {2.0}, "two"},
        {map, "get", {"none"}, "null"},
        {map, "exists", {"b"}, "true"},
        {map.call("keys"), "next", {}, "b"},
        {map.call("iterator"), "next", {}, "1"},
        {map.call("keyValueIterator"), "next", {}, "{key : b, value : 1}"},
        {map, "remove", {"b"}, "true"},
        {map, "remove", {"b"}, "false"},
        {map.call("copy"), "clear", {}, "null"},
        {map, "toString", {}, "[2 => two]"},
    });
    // Only the key 2 is left by now, so one step uses the iterator up; a further step gives null
    // instead of throwing.
    const Value keys = map.call("keys");
    keys.call("next");
    CHECK(keys.call("hasNext") == Value(false));
    CHECK(keys.call("next").isNull());
}
