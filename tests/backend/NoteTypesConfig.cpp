/*
 * Checks how the text file of a note type is turned into typed values and written into a note.
 * applyNoteTypeData() goes through the lines, resolves dotted and indexed names and sets what
 * _interpretValue() made of the text. What was read is kept until clearNoteTypesData(), so the
 * tests clear it before and after.
 */
#include "backend/NoteTypesConfig.hpp"

#include "Content.hpp"
#include "core/Json.hpp"

#include <cmath>
#include <doctest/doctest.h>

using namespace backend;

TEST_CASE("note types: values") {
    // Whole numbers are read up to the first character that doesn't fit: "1e3" gives 1 and "12abc"
    // gives 12. "0xFFFF0000" fills all 32 bits and comes out as -65536. A single quote mark is no
    // pair and stays.
    const std::pair<const char*, Value> cases[] = {
        {"'a:b'", "a:b"}, {"\"\"", ""},      {"'", "'"},        {"'true'", "true"},
        {"true", true},   {"True", nullptr}, {"null", nullptr}, {"10", 10},
        {"0x1F", 31},     {"1e3", 1},        {"12abc", 12},     {"abc", nullptr},
        {"10.0", 10.0},   {".5", 0.5},       {"-3", -3},        {"0xFFFF0000", int(0xFFFF0000)},
        {"", nullptr},
    };
    for (const auto& [text, expected] : cases) {
        CAPTURE(text);
        CHECK(NoteTypesConfig::_interpretValue(text) == expected);
        // The kind has to match that of the C++ literal, so that 10 and 10.0 aren't mixed up.
        CHECK(NoteTypesConfig::_interpretValue(text).kind() == expected.kind());
    }
    // Stands apart from the table because NaN doesn't equal even itself.
    CHECK(std::isnan(NoteTypesConfig::_interpretValue("a.b").to<double>()));
}

TEST_CASE("note types: a file sets properties, line by line") {
    Content content = {
        {"mods/custom_notetypes/Mine.txt",
         "multAlpha: 0.5\r\nno separator\ncopyAlpha = false\nrgbShader.enabled: false\nextraData.key.more: 'hi'\n"
         "noteType: 'Hurt Note'\nlist[1]: 7\nlist[5]: 7\nnested[0][1] : 8\nnone.x: 1\na = 'x:y'\nlast: 1"}};
    NoteTypesConfig::clearNoteTypesData();
    const Value note =
        json::parse(R"({"rgbShader": {"enabled": true}, "extraData": {}, "list": [1, 2], "nested": [[1, 2]]})");
    // The first colon splits before any equals sign does: "a = 'x:y'" sets the key "a = 'x", and
    // the rest, "y'", is no value and gives null. "extraData.key.more" stops at the second name
    // and sets "key". The line without a separator is passed over silently.
    NoteTypesConfig::applyNoteTypeData(note, "Mine");
    CHECK(
        json::print(note) ==
        R"({"rgbShader":{"enabled":false},"extraData":{"key":"hi"},"list":[1,7],"nested":[[1,8]],"multAlpha":0.5,"copyAlpha":false,"a = 'x":null,"last":1})");
    CHECK(content.log().size() == 2); // the index outside the list, and the path through nothing

    files::write("mods/custom_notetypes/Mine.txt", "second: 2");
    // The new file goes unseen, as the lines of the first reading are still kept.
    NoteTypesConfig::applyNoteTypeData(note, "Mine");
    CHECK(!note.has("second"));
    CHECK(content.log().size() == 2); // one line each for all notes
    NoteTypesConfig::clearNoteTypesData();
    NoteTypesConfig::applyNoteTypeData(note, "Mine");
    CHECK(note.has("second"));
    // The kept lines are static and would otherwise reach the next test.
    NoteTypesConfig::clearNoteTypesData();
}
