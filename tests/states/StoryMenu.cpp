/*
 * Walks through the story menu with key presses and checks what it shows, what it refuses and what
 * it starts, and then tests two helpers on their own, the menu's characters and the counter of
 * callbacks. Weeks, characters and charts are small files that a Visitor lays out before the menu
 * is entered, because the menu reads them as it is built. Much of the first test depends on the
 * order of its presses, as each one starts from the week and difficulty that the last one left.
 */
#include "states/StoryMenuState.hpp"

#include "Display.hpp"
#include "Visitor.hpp"
#include "backend/Difficulty.hpp"
#include "backend/Highscore.hpp"
#include "backend/WeekData.hpp"
#include "engine/text/FlxText.hpp"
#include "objects/Band.hpp"
#include "objects/MenuCharacter.hpp"
#include "objects/MenuItem.hpp"
#include "platform/Gpu.hpp"
#include "states/MultiCallback.hpp"

using namespace states;
using backend::Difficulty;
using objects::MenuCharacter;

namespace {
// The order in weekList.txt gives each week its place: secret 0, first 1, locked 2, plain 3. At
// the start secret is hidden until plain is done, so the menu's own rows are first, locked and
// plain. The only chart is the hard one of "Big Song", so nothing else can be started.
const std::initializer_list<std::pair<const char*, const char*>> weeks = {
    {"assets/shared/weeks/weekList.txt", "secret\nfirst\nlocked\nplain"},
    {"assets/shared/weeks/secret.json", R"({"weekBefore": "plain", "hiddenUntilUnlocked": true})"},
    {"assets/shared/weeks/first.json",
     R"({"songs": [["Big Song", "a"], ["Other", "b"]], "weekCharacters": ["", "x"], "storyName": "one"})"},
    {"assets/shared/weeks/locked.json", R"({"weekBefore": "first"})"},
    {"assets/shared/weeks/plain.json", R"({"songs": [["Gone", "a"]], "difficulties": "Normal"})"},
    {"assets/shared/data/big-song/big-song-hard.json", R"({"song": {"song": "Big Song", "bpm": 100, "notes": []}})"},
};
} // namespace

TEST_CASE("The story menu shows what is open and starts it") {
    Visitor player = weeks;
    backend::Highscore::setWeekScore("first-hard", 1234);
    const auto menu = player.enter<StoryMenuState>();
    CHECK(menu->loadedWeeks.size() == 3);
    CHECK(*menu->txtWeekTitle->text == "ONE");
    CHECK(*menu->txtTracklist->text == "BIG SONG\nOTHER\n");
    CHECK(PlayState::storyWeek == 1); // its place among all
    CHECK(!menu->grpWeekCharacters->items[0]->visible);
    // The week names two characters, and the third place falls back to the default one.
    CHECK(*menu->grpWeekCharacters->items[2]->character == "bf");

    // Two steps left from "Normal" at 1 go to 0 and then wrap round to "Hard" at 2.
    player.press({FlxKey::LEFT});
    player.press({FlxKey::LEFT});
    CHECK(*Difficulty::getString(menu->curDifficulty) == "Hard");
    player.pass(0.5);
    CHECK(*menu->scoreText->text == "WEEK SCORE:1234");

    player.press({FlxKey::DOWN}); // locked
    CHECK(!menu->difficultySelectors->visible);
    CHECK(menu->grpWeekText->items[1]->alpha == 0.6);
    // The rows need time to slide into place, and the lock must arrive at the same height as its
    // title.
    player.pass(1);
    const auto lock = menu->grpLocks->items[0];
    CHECK(lock->visible);
    CHECK(lock->y == menu->grpWeekText->items[1]->y);
    player.press({FlxKey::ENTER});
    CHECK(!menu->selectedWeek);

    player.press({FlxKey::DOWN}); // has one difficulty, and no chart
    CHECK(menu->curDifficulty == 0);
    player.press({FlxKey::ENTER});
    CHECK(!menu->selectedWeek);
    CHECK(player.log().back().find("ERROR! ") != std::string::npos);

    player.press({FlxKey::DOWN});
    CHECK(StoryMenuState::curWeek == 0);
    // The difficulty is carried over by name and not by index: "Normal" was at 0 in the week with
    // one difficulty and is at 1 here.
    CHECK(menu->curDifficulty == 1); // the last one shown was "Normal"
    player.press({FlxKey::RIGHT});
    player.press({FlxKey::ENTER});
    // The week is already chosen, so these keys must neither choose again nor lead back.
    player.press({FlxKey::ENTER, FlxKey::ESCAPE});
    CHECK(menu->selectedWeek);
    CHECK(!menu->movedBack);
    CHECK(json::print(PlayState::storyPlaylist) == R"(["Big Song","Other"])");
    CHECK(PlayState::SONG.song() == "Big Song");
    player.pass(2);
    CHECK(player.screen() == "states.PlayState");
}

TEST_CASE("Finished weeks open others") {
    Visitor player = weeks;
    // Set before the menu is built. "first" opens locked and "plain" opens secret, which makes
    // four rows without a lock.
    StoryMenuState::weekCompleted = {{"first", true}, {"plain", true}};
    const auto menu = player.enter<StoryMenuState>();
    CHECK(menu->loadedWeeks.size() == 4);
    CHECK(menu->grpLocks->get_length() == 0);
}

TEST_CASE("Long names stay on the story menu's screen, and clear of its arrows") {
    platform::Gpu gpu(display()); // titles are pictures
    Visitor player = {{"assets/shared/weeks/weekList.txt", "short\nlong"},
                      {"assets/shared/weeks/short.json", R"({"weekName": "A"})"},
                      {"assets/shared/weeks/long.json", R"({"weekName": "A week that has a name of many long words",
    "storyName": "A story that has a name of so many words that it meets the score",
    "songs": [["One"], ["A song that has a name of many words"], ["Three"], ["Four"], ["Five"], ["Six"]]})"}};
    const auto menu = player.enter<StoryMenuState>();
    for (const auto& title : menu->grpWeekText->items) CHECK(title->x + title->width < menu->leftArrow->x);
    // Shows that the title really has the width of its long text. Otherwise the check against the
    // arrow could pass with an empty picture.
    CHECK(menu->grpWeekText->items[1]->width > 300);
    player.press({FlxKey::DOWN});
    const auto& tracks = menu->txtTracklist;
    CHECK(tracks->x >= 0);
    CHECK(tracks->x + tracks->width <= menu->grpWeekText->items[1]->x);
    CHECK(tracks->y + tracks->height - tracks->size <= FlxG::height); // the last line is empty
    CHECK(tracks->size > 16);
    player.pass(1 / 60.0);
    CHECK(menu->scoreText->x + menu->scoreText->width < menu->txtWeekTitle->x);
}

TEST_CASE("Without weeks the story menu only leads back") {
    Visitor player;
    const auto menu = player.enter<StoryMenuState>();
    // All at once, to reach every action that would look up a week in the empty list.
    player.press({FlxKey::DOWN, FlxKey::RIGHT, FlxKey::ENTER, FlxKey::CONTROL});
    player.press({FlxKey::R});
    CHECK(player.now<StoryMenuState>() == menu);
    player.press({FlxKey::ESCAPE});
    player.pass(1.5);
    CHECK(player.screen() == "states.MainMenuState");
}

TEST_CASE("Menu characters come from files that may be broken") {
    struct Case {
        const char* text;
        double x, scale;
        bool confirms, flipped;
    };
    // A position may lack its second number, a missing scale becomes 0, and flipX counts only as a
    // real boolean, so "true" in quotes doesn't flip. A confirm animation must have frames in the
    // atlas and differ from the idle one: "yes" passes, "idle" and "none" don't. Without an idle
    // animation, or when the text is no JSON object, the default character's file is used, which
    // the x of 9 reveals.
    const Case cases[] = {
        {R"({"image": "a", "idle_anim": "idle", "confirm_anim": "yes", "flipX": true, "scale": 2, "position": [5, 6]})",
         5, 2, true, true},
        {R"({"image": "a", "idle_anim": "idle", "confirm_anim": "idle", "flipX": "true", "scale": 1, "position": [5]})",
         5, 1, false, false},
        {R"({"image": "a", "idle_anim": "idle", "confirm_anim": "none", "position": [5]})", 5, 0, false, false},
        {R"({"image": "a", "scale": 1, "position": [5]})", 9, 1, false, false}, // the default character's
        {"{", 9, 1, false, false},
        {"7", 9, 1, false, false},
    };
    Visitor player = {{"assets/shared/images/menucharacters/bf.json",
                       R"({"image": "a", "idle_anim": "idle", "scale": 1, "position": [9]})"}};
    Band::atlas("menucharacters/a", 4, {"idle0000", "yes0000"});
    for (const auto& [text, x, scale, confirms, flipped] : cases) {
        CAPTURE(text);
        files::write("mods/images/menucharacters/who.json", text);
        const auto figure = make<MenuCharacter>(0, Maybe<std::string>("who"));
        CHECK(figure->offset->x == x);
        CHECK(figure->scale->x == scale);
        CHECK(figure->hasConfirmAnimation == confirms);
        CHECK(figure->flipX == flipped);
        CHECK(figure->visible);
        figure->changeCharacter("");
        CHECK(!figure->visible);
        figure->changeCharacter();
        CHECK(figure->visible);
        CHECK(*figure->character == "bf");
    }
    // Now the fallback itself is unusable, and the figure hides instead of failing.
    files::write("assets/shared/images/menucharacters/bf.json", "{}");
    CHECK(!make<MenuCharacter>()->visible);
}

TEST_CASE("A counter calls back when all it waits for is done") {
    // Drops what earlier tests logged, since the whole log is compared at the end.
    takeLog();
    int done = 0;
    const auto counter = make<MultiCallback>([&done] { ++done; }, Maybe<std::string>("load"));
    const Function one = counter->add("song"), two = counter->add();
    one();
    // A second call of the same function is logged but not counted, or the counter would finish
    // without the other one.
    one();
    CHECK(done == 0);
    CHECK(json::print(counter->getUnfired()) == R"(["1:untitled"])");
    two();
    CHECK(done == 1);
    // getFired() hands out a copy, so clearing it must leave the counter's own list alone.
    counter->getFired().clear();
    CHECK(json::print(counter->fired) == R"(["0:song","1:untitled"])");
    const std::vector<std::string> lines = {"load: fired 0:song, 1 remaining", "load: already fired 0:song",
                                            "load: fired 1:untitled, 0 remaining", "load: all callbacks fired"};
    std::vector<std::string> log = takeLog();
    // Cuts off the first word with its space. In a line without a space, npos + 1 wraps to 0 and
    // nothing is erased.
    for (std::string& line : log) line.erase(0, line.find(' ') + 1);
    CHECK(log == lines);
}
