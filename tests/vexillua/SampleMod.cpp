#include "backend/Song.hpp"
#include "states/Song.hpp"
#include "vexillua/DebugLuaText.hpp"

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
