/*
 * Plays the example mod and the code blocks of the documentation pages as real mods, failing on
 * complaints from their scripts. Each case creates its Song before it puts files under mods/, then
 * picks the mod directory and calls files::forget() ahead of start(), so that the song begins with
 * the new files in view. Script messages gather in luaDebugGroup, which is read once enough time
 * has passed.
 */
#include "backend/Achievements.hpp"
#include "backend/Song.hpp"
#include "core/TextTools.hpp"
#include "core/Trace.hpp"
#include "engine/input/FlxKeyboard.hpp"
#include "states/Song.hpp"
#include "vexillua/CustomSubstate.hpp"
#include "vexillua/DebugLuaText.hpp"
#include "vexillua/LuaUtils.hpp"

#include <doctest/doctest.h>

TEST_CASE("the sample mod plays without a complaint") {
    Song song("{}");
    std::filesystem::copy(SOURCES "/mods", "mods", std::filesystem::copy_options::recursive);
    files::forget();
    backend::Mods::currentModDirectory = "sample";
    states::PlayState::SONG = backend::Song::loadFromJson("soundcheck-sample", "soundcheck");
    const auto state = song.start();
    state->cpuControlled = true;
    CHECK(state->luaArray.size() == 4);
    CHECK(state->hscriptArray.size() == 1);
    song.pass(27); // with the event and the first of its notes
    CHECK(state->songScore > 0);
    for (const auto& line : state->luaDebugGroup->members) {
        const std::string text = Value(line).get("text").toString();
        if (!text.starts_with("The music")) FAIL_CHECK(text); // that isn't part of the mod
    }
}

namespace {
// Makes all files that a page tells its reader to make. Returns how many.
int follow(const std::string& page) {
    // A page that can't be read counts as empty, so the result is 0 and the caller's exact count
    // fails.
    const std::string guide = files::read(SOURCES "/docs/" + page).value_or("");
    int found = 0;
    // Matches a name in backticks at the end of a line, an empty line and a code block. If a page
    // begins with a.lua in backticks and a lua block that holds x = 1, fence is 6, path 1, code 16
    // and end 22.
    for (size_t fence = 0; (fence = guide.find("`\n\n```", fence)) != guide.npos; ++found) {
        const size_t path = guide.rfind('`', fence - 1) + 1, code = guide.find('\n', fence + 6) + 1;
        std::string name = guide.substr(path, fence - path);
        // The charts of the cases below use these names: the song is Test, the recipes' stage is
        // mine.
        name = replaceAll(replaceAll(name, "<song>", "test"), "<stage>", "mine");
        const size_t end = guide.find("```", code);
        std::filesystem::create_directories(std::filesystem::path("mods/sample/" + name).parent_path());
        // The prefix adds no line break, so the script's lines keep the numbers they have in the
        // page's block.
        files::write("mods/sample/" + name,
                     (name.ends_with(".lua") ? "luaDebugMode = true " : "") + guide.substr(code, end - code));
        fence = end;
    }
    return found;
}
} // namespace

TEST_CASE("a newcomer's first script does what its page says") {
    Song song(R"({"song": "Test", "bpm": 300, "notes": [{"sectionNotes": [[5000, 4, 0]]}]})");
    CHECK(follow("scripting.md") == 2);
    files::forget();
    backend::Mods::currentModDirectory = "sample";
    const auto state = song.start();
    song.pass(3);
    // Either sign will do, so the check doesn't depend on the beat at which the three seconds end.
    CHECK(std::abs(Value(state).get("boyfriend").get("angle").asNumber()) == 10);
    std::string shown;
    for (const auto& line : state->luaDebugGroup->members)
        if (line) shown += Value(line).get("text").toString();
    CHECK(shown.find("Beat 2") != shown.npos);
}

TEST_CASE("the recipes play without a complaint") {
    Song song(R"({"song": "Test", "bpm": 300, "speed": 1, "stage": "mine", "notes": [{"sectionNotes":
                  [[1500, 0, 0, "Ice"], [1600, 4, 0]]}], "events": [[2000, [["Laser", "", ""]]]]})");
    std::filesystem::copy(SOURCES "/mods", "mods", std::filesystem::copy_options::recursive);
    backend::Mods::currentModDirectory = "sample";
    CHECK(follow("mod-files.md") == 2);
    CHECK(vexillua::LuaUtils::getModSetting("dodge", std::string("sample")).get("keyboard") == Value("SPACE"));
    backend::Achievements::reloadList();
    CHECK(backend::Achievements::exists("dodges"));
    CHECK(follow("recipes.md") == 11);
    song.record(4);
    files::forget();
    // Drops what was logged during the setup, so that the check at the end judges the song alone.
    takeLog();
    const auto state = song.start();
    state->cpuControlled = true;
    song.pass(3);
    CHECK(state->startedCountdown);
    song.press({FlxKey::ENTER});
    song.pass(0.2);
    CHECK(vexillua::CustomSubstate::name == "pause");
    song.press({FlxKey::ENTER});
    // The second ENTER has to end the pause first: only a song that runs on gets past its 4
    // recorded seconds to the results.
    song.pass(5);
    CHECK(vexillua::CustomSubstate::name == "results");
    for (const std::string& line : takeLog()) CHECK_MESSAGE(line.find("ERROR") == line.npos, line);
    for (const auto& line : state->luaDebugGroup->members) {
        const std::string text = Value(line).get("text").toString();
        const bool isPicture = text.find("There is no picture") != text.npos || text.find("no atlas") != text.npos;
        CHECK_MESSAGE(isPicture, text); // the pages speak of those that a reader draws
    }
}
