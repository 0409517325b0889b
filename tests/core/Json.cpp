/*
 * Checks the strict and the lenient JSON reader, mostly by printing what they read and comparing
 * the text. Printed without an indent, numbers keep all their digits and come back the same; with
 * an indent they are rounded for people.
 */
#include "core/Json.hpp"

#include "core/Class.hpp"

#include <doctest/doctest.h>

TEST_CASE("json: what is read comes back as it was") {
    // The id is one more than 2 to the power of 53, which a double can't hold, and the next number
    // is the least of 64 bits. z comes before a to show that keys aren't sorted.
    for (const char* text : {
             R"({"z":1,"a":{"unknown":[true,false,null]},"id":9007199254740993,"least":-9223372036854775808})",
             R"([0.1,1.5e+300,0.30000000000000004,-0.001,1e-07])",
             R"(["quote \" slash \\ line \n tab \t bell \u0007","ünï 😀"])",
             R"({})",
             R"([])",
             R"("alone")",
         }) {
        CAPTURE(text);
        CHECK(json::print(json::parse(text)) == text);
        CHECK(json::print(json::parseLenient(text)) == text);
        // Compared only with itself read again, since 0.30000000000000004 is printed as 0.3 here.
        const std::string readable = json::print(json::parse(text), "\t");
        CHECK(json::print(json::parse(readable), "\t") == readable);
    }
    CHECK(json::print(json::parse(R"({"a":[0.30000000000000004,{}],"b":[]})"), "\t") ==
          "{\n\t\"a\": [\n\t\t0.3,\n\t\t{}\n\t],\n\t\"b\": []\n}");
    CHECK(json::parse("\xEF\xBB\xBF \"\\u00e9\\ud83d\\ude00\\/\" ").asString() == "é😀/");
    // This is 2 to the power of 64, too large for a 64-bit integer, so it becomes a float instead
    // of wrapping round.
    CHECK(json::parse("18446744073709551616").kind() == Kind::Float);
    CHECK(json::print(Value(0.0 / 0.0)) == "null");
}

TEST_CASE("json: strict reading refuses what isn't JSON") {
    for (const char* text :
         {"",          "  ",       "{",          "[1",     "[1,]",    "[,1]",      "[1 2]", "{a:1}", "{'a':1}",
          "{\"a\" 1}", "{\"a\":}", "{\"a\":1,}", "\"open", "\"\\x\"", "\"\\u12\"", "01",    "1.",    "-",
          "+1",        ".5",       "1e",         "1-2",    "tru",     "// no\n1",  "1 1",   "]",     "\\"}) {
        CAPTURE(text);
        CHECK_THROWS_AS(json::parse(text), Error);
    }
    CHECK_THROWS_WITH_AS(json::parse("{\n\"a\": 1,\n b}"), doctest::Contains("line 3"), Error);
    // Nesting this deep must end in an Error, not in a full stack.
    CHECK_THROWS_AS(json::parse(std::string(1'000'000, '[')), Error);

    const Ref<ListData> endless(new ListData);
    endless->push(endless);
    CHECK_THROWS_AS(json::print(endless), Error);
    // The list holds a reference to itself, so it would never be freed without this.
    endless->items.clear();
}

TEST_CASE("json: lenient reading takes what people write") {
    // Commas may be missing, doubled or left over, and whatever follows the closing bracket is
    // ignored. Bare words and 0xFF0000 become texts, not numbers; nothing but comments reads as
    // null.
    const std::pair<const char*, const char*> cases[] = {
        {"// a mod\n{name: 'It\\'s \"me\"', /* none */ color: [1 2,, 3,], last: 0.5,}",
         R"({"name":"It's \"me\"","color":[1,2,3],"last":0.5})"},
        {"{\"a\": 1 \"b\": yes, c: 0xFF0000, d:.5} and more", R"({"a":1,"b":"yes","c":"0xFF0000","d":0.5})"},
        {"[,1]", "[1]"},
        {" // nothing", "null"},
        {"/* open", "null"},
        {"", "null"},
    };
    for (const auto& [text, expected] : cases) {
        CAPTURE(text);
        CHECK(json::print(json::parseLenient(text)) == expected);
    }
    // Leniency ends where something is left open, a key has no value or a bracket doesn't match.
    for (const char* text : {"{", "{a}", "{a:1", "[1}", "'open", "}"}) {
        CAPTURE(text);
        CHECK_THROWS_AS(json::parseLenient(text), Error);
    }
}
