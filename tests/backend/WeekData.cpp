/*
 * Checks the order in which weeks are loaded, which file wins for a name, and how a week's text
 * becomes the list of difficulties. reloadWeekFiles() fills weeksList with the order and
 * weeksLoaded with the data, and getCurrentWeek() picks from them by the static storyWeek. The
 * game mode is static too and changes which weeks are taken, so it is set before each reload.
 */
#include "backend/WeekData.hpp"

#include "Content.hpp"
#include "backend/Difficulty.hpp"
#include "core/Json.hpp"
#include "states/PlayState.hpp"

#include <doctest/doctest.h>

using namespace backend;

TEST_CASE("weeks: order, origin and mode") {
    Content content = {{"assets/shared/weeks/weekList.txt", "tutorial\nweek1\nhidden\nnone"},
                       {"assets/shared/weeks/tutorial.json", "{}"},
                       {"assets/shared/weeks/week1.json", "{\"storyName\": \"shared\", \"folder\": \"kept\"}"},
                       {"assets/shared/weeks/hidden.json", "{\"hideStoryMode\": true}"},
                       {"assets/shared/weeks/last.json", "{}"},
                       {"mods/weeks/week1.json", "{\"storyName\": \"root\"}"},
                       {"mods/A/weeks/hidden.json", "{\"folder\": \"lie\", \"fileName\": \"lie\"}"},
                       {"mods/A/weeks/weekList.txt", "z\nz\na\nnone"},
                       {"mods/A/weeks/a.json", "{}"},
                       {"mods/A/weeks/b.json", "{\"songs\": \"none\", \"storyName\": 3, \"difficulties\": [1]}"},
                       {"mods/A/weeks/z.json", "{}"},
                       {"mods/A/weeks/broken.json", "{"},
                       {"mods/A/weeks/folder.json/x", ""},
                       {"mods/A/weeks/notes.txt", ""},
                       {"mods/B/weeks/a.json", "{}"}};
    states::PlayState::isStoryMode = true;
    WeekData::reloadWeekFiles(true);
    // Listed weeks come first, then the rest of the same folder: "last" follows the game's list,
    // and b follows A's z and a. The repeated z counts once, and "none" has no file. B's a comes
    // too late, as A already has one. Of the odd entries in A, one leaves a log line.
    CHECK(json::print(Value(WeekData::weeksList)) == R"(["tutorial","week1","hidden","last","z","a","b"])");
    CHECK(content.log().size() == 1);
    CHECK(WeekData::weeksLoaded.get("week1")->storyName == "root");
    // The game's hidden week is left out of story mode, so A's file of that name takes its place
    // in the order. Folder and file name come from where the file lies, not from what it says.
    CHECK(WeekData::weeksLoaded.get("hidden")->folder == "A");
    CHECK(WeekData::weeksLoaded.get("hidden")->fileName == "hidden");
    CHECK(WeekData::weeksLoaded.get("a")->folder == "A");
    const auto odd = WeekData::weeksLoaded.get("b");
    // Fields of the wrong type fall back to empty ones, and the week itself still loads.
    CHECK(odd->songs.empty());
    CHECK(odd->storyName == "");

    // Outside story mode the game's own hidden week counts again and comes before A's. Its folder
    // is empty because it belongs to no mod.
    states::PlayState::isStoryMode = false;
    WeekData::reloadWeekFiles();
    CHECK(WeekData::weeksLoaded.get("hidden")->folder == "");

    // An index into weeksList: 1 is "week1", and 99 is past the end and gives no week.
    states::PlayState::storyWeek = 1;
    CHECK(WeekData::getCurrentWeek()->fileName == "week1");
    states::PlayState::storyWeek = 99;
    CHECK(!WeekData::getCurrentWeek());
    WeekData::setDirectoryFromWeek(WeekData::weeksLoaded.get("a"));
    CHECK(Mods::currentModDirectory == "A");
    // Without a week, the current mod is cleared and not left at A.
    WeekData::setDirectoryFromWeek();
    CHECK(Mods::currentModDirectory == "");
}

TEST_CASE("difficulties of a week") {
    // Blanks before a name go and empty names drop out. A blank behind a name stays, unless the
    // whole text ends there: "One ,Two " gives "One " and "Two". An empty text sets the usual
    // three, while mere blanks or commas leave the list as it was.
    const std::pair<const char*, const char*> cases[] = {
        {"", R"(["Easy","Normal","Hard"])"},
        {" Easy, Very Hard,,normal, ", R"(["Easy","Very Hard","normal"])"},
        {"One ,Two ", R"(["One ","Two"])"},
        {"  ", R"(["kept"])"},
        {",,,", R"(["kept"])"},
    };
    for (const auto& [text, expected] : cases) {
        Difficulty::list = {"kept"};
        const auto week = make<WeekData>();
        week->difficulties = text;
        Difficulty::loadFromWeek(week);
        CAPTURE(text);
        CHECK(json::print(Value(Difficulty::list)) == expected);
        // Starting from an empty list, even blanks and commas must not leave it empty, or there
        // would be nothing to choose from.
        Difficulty::list = {};
        Difficulty::loadFromWeek(week);
        CHECK(Difficulty::list.size() >= 2);
    }
    // "Normal" has no ending, but "normal" is a name of its own and gets one. An index past the
    // end gives an empty ending, and a negative one no name at all.
    Difficulty::list = {"Easy", "Normal", "normal", "Very Hard"};
    CHECK(Difficulty::getFilePath(0) == "-easy");
    CHECK(Difficulty::getFilePath() == "");
    CHECK(Difficulty::getFilePath(2) == "-normal");
    CHECK(Difficulty::getFilePath(3) == "-very-hard");
    CHECK(Difficulty::getFilePath(99) == "");
    CHECK(!Difficulty::getString(-1));
}
