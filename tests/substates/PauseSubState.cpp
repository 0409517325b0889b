/*
 * Opens the pause menu over a running song and goes through it by keys, counting on the order of
 * its items. Song supplies the game and the chart; Conductor's position tells whether time stands
 * still, goes on or jumps. Whether PlayState::instance has changed tells a song that goes on from
 * one begun anew. Difficulties, charting mode and the chosen music are static, so a test sets them
 * before it makes the menu.
 */
#include "substates/PauseSubState.hpp"

#include "backend/Conductor.hpp"
#include "backend/Difficulty.hpp"
#include "engine/text/FlxText.hpp"
#include "states/Song.hpp"

#include <doctest/doctest.h>

using backend::Conductor;
using states::PlayState;
using substates::PauseSubState;

namespace {
// The only note lies 30 seconds in, later than any of these tests gets.
constexpr const char* chart = R"({"song": "Test", "bpm": 100, "notes": [{"sectionNotes": [[30000, 0, 6000]]}]})";

// Expects a pause to be the open substate; what it returns is used without a further look, except
// where a test asks for it first.
Ref<PauseSubState> menu() { return (*PlayState::instance->subState).as<PauseSubState>(); }
} // namespace

TEST_CASE("a pause in the count-in holds the song, which goes on or begins anew from there") {
    Song song(chart);
    const auto state = song.start();
    song.pass(1);
    song.pressEach({FlxKey::ENTER});
    REQUIRE(bool(menu()));
    const double stopped = Conductor::songPosition;
    song.pass(5);
    // Exactly equal, since not even one frame may count while the menu is open.
    CHECK(Conductor::songPosition == stopped);
    song.pressEach({FlxKey::ESCAPE});
    CHECK_FALSE(state->paused);
    song.pass(0.5);
    // The tolerance is relative, about a tenth of the larger amount: around -2000 it allows some
    // 200 milliseconds.
    CHECK(Conductor::songPosition == doctest::Approx(stopped + 500).epsilon(0.1));

    // ENTER opens the menu, DOWN goes to Restart Song and ENTER takes it.
    song.pressEach({FlxKey::ENTER, FlxKey::DOWN, FlxKey::ENTER});
    song.pass(1);
    const auto again = PlayState::instance;
    CHECK(again != state);
    CHECK(again->startingSong);
    // The count-in starts from its beginning, so a second later the position is still well below
    // zero.
    CHECK(Conductor::songPosition < -2000);
    song.pass(4);
    CHECK_FALSE(again->startingSong);
}

TEST_CASE("the pause menu offers what can be done") {
    // Changing the difficulty takes more than one of them. Charting mode adds the tester's items,
    // but Skip Time only once the song has begun.
    const struct {
        std::vector<std::string> difficulties;
        bool charting, begun;
        const char* items;
    } cases[] = {
        {{"Easy", "Hard"}, false, true, "Resume,Restart Song,Change Difficulty,Options,Exit to menu"},
        {{"Easy"}, false, true, "Resume,Restart Song,Options,Exit to menu"},
        {{"Easy", "Hard"},
         true,
         true,
         "Resume,Restart Song,Leave Charting Mode,Skip Time,End Song,Toggle Practice Mode,Toggle Botplay,Change "
         "Difficulty,Options,Exit to menu"},
        {{"Easy"},
         true,
         false,
         "Resume,Restart Song,Leave Charting Mode,End Song,Toggle Practice Mode,Toggle Botplay,Options,Exit to menu"},
    };
    Song song(chart);
    const auto state = song.start();
    song.pass(0.1);
    for (const auto& expected : cases) {
        backend::Difficulty::list.clear();
        for (const std::string& name : expected.difficulties) backend::Difficulty::list.push(name);
        PlayState::chartingMode = expected.charting;
        // The song is really brought past its count-in the first time a row needs it; the rows
        // after that find it begun.
        if (expected.begun && state->startingSong) song.pass(4);
        // Set by hand for the last row, which wants the count-in back after the song has begun.
        state->startingSong = !expected.begun;
        const auto pause = make<PauseSubState>();
        // This menu is never opened as a substate, so the test itself has to create and destroy
        // it.
        pause->create();
        CHECK(Value(pause->menuItems).call("join", {","}) == Value(expected.items));
        pause->destroy();
    }
}

TEST_CASE("another difficulty begins the song anew, one without a chart says so") {
    Song song(chart, {{"assets/shared/data/test/test-hard.json", R"({"song": {"song": "Test", "bpm": 90}})"}});
    const auto state = song.start();
    song.pass(0.1);
    // Two steps down is Change Difficulty. The second ENTER opens the list, the third takes its
    // first entry, easy, which has no chart file.
    song.pressEach({FlxKey::ENTER, FlxKey::DOWN, FlxKey::DOWN, FlxKey::ENTER, FlxKey::ENTER});
    CHECK(menu()->missingText->visible);
    CHECK(*menu()->missingText->text == "ERROR WHILE LOADING CHART:\nMissing file: test/test-easy.json");
    // A failed load must leave the present chart in place, here the one with 100 beats a minute.
    CHECK(PlayState::SONG.bpm() == 100);

    // Up from the first entry leads round to the last.
    song.pressEach({FlxKey::UP}); // to the way back
    CHECK_FALSE(menu()->missingText->visible);
    song.pressEach({FlxKey::ENTER});
    CHECK(menu()->menuItems == menu()->menuItemsOG);

    // The first half opens the list again, the second goes two entries down to hard, the index 2,
    // whose chart was laid out above with 90 beats a minute.
    song.pressEach({FlxKey::DOWN, FlxKey::DOWN, FlxKey::ENTER, FlxKey::DOWN, FlxKey::DOWN, FlxKey::ENTER});
    song.pass(1);
    CHECK(PlayState::instance != state);
    CHECK(PlayState::SONG.bpm() == 90);
    CHECK(PlayState::storyDifficulty == 2);
}

TEST_CASE("a tester skips ahead in the song at once, and back by starting later") {
    Song song(chart);
    PlayState::chartingMode = true;
    const auto state = song.start();
    song.pass(5);
    const double before = Conductor::songPosition;
    const auto skip = [&](int key) {
        // In charting mode Skip Time is three steps down. The given key moves the chosen time by a
        // second, and ENTER goes there.
        song.pressEach({FlxKey::ENTER, FlxKey::DOWN, FlxKey::DOWN, FlxKey::DOWN, key, FlxKey::ENTER});
    };
    skip(FlxKey::RIGHT);
    CHECK(PlayState::instance == state);
    CHECK(Conductor::songPosition == doctest::Approx(before + 1000).epsilon(0.1));
    skip(FlxKey::LEFT);
    song.pass(0.1);
    CHECK(PlayState::instance != state);
    // Going back from about before + 1000 lands near before, and a tenth of a second has passed
    // since; the limit leaves room for that.
    CHECK(Conductor::songPosition < before + 500);
}

TEST_CASE("the player may silence the music of a pause, a song only choose it") {
    // "None" on either side gives silence. Otherwise the song's choice goes before the player's,
    // and a song without one leaves it to the player. Names become file names: "Tea Time" is
    // tea-time.
    const struct {
        Maybe<std::string> ofSong;
        const char* ofPlayer;
        std::string played;
    } cases[] = {{{}, "Tea Time", "tea-time"},
                 {"Break Fast", "Tea Time", "break-fast"},
                 {"None", "Tea Time", "silence"},
                 {"Break Fast", "None", "silence"}};
    Song song(chart);
    for (const auto& expected : cases) {
        PauseSubState::songName = expected.ofSong;
        backend::ClientPrefs::data->pauseMusic = expected.ofPlayer;
        CHECK(make<PauseSubState>()->getPauseSong().value_or("silence") == expected.played);
    }
}
