/*
 * Takes the game from its first start through the warning, the intro and the title to the main
 * menu, and checks how saved data and layout files shape that path. Tests that aren't about the
 * warning set FlashingState::leftState first, since the title would otherwise give way to it.
 * After entering, the title needs about half a second before its music and beats begin, which is
 * why many tests pass 0.6 s before they look.
 */
#include "states/TitleState.hpp"

#include "Visitor.hpp"
#include "backend/Conductor.hpp"
#include "engine/objects/FlxSpriteGroup.hpp"
#include "engine/text/FlxText.hpp"
#include "objects/Alphabet.hpp"
#include "shaders/ColorSwap.hpp"
#include "states/OutdatedState.hpp"

using namespace states;
using Pad = FlxGamepadInputID;

namespace {
// Writes each line as its text, "@" and its height, so that one comparison covers wording, order
// and place. An empty screen gives an empty string.
std::string linesOn(const TitleState& title) {
    std::string lines;
    for (const auto& line : title.textGroup->members) {
        const auto text = line.as<objects::Alphabet>();
        lines += fmt::format("{}@{} ", *text->text, *text->y);
    }
    return lines;
}
} // namespace

TEST_CASE("The first start warns of flashing lights") {
    struct Case {
        std::vector<int> keys;
        bool saved;
    };
    // ENTER turns the flashing off and saves that, while ESCAPE keeps it on and saves nothing.
    // When both arrive together, ESCAPE wins.
    const Case cases[] = {{{FlxKey::ENTER}, true}, {{FlxKey::ESCAPE}, false}, {{FlxKey::ENTER, FlxKey::ESCAPE}, false}};
    for (const auto& [keys, saved] : cases) {
        CAPTURE(keys.size());
        Visitor player;
        player.enter<TitleState>();
        REQUIRE(player.screen() == "states.FlashingState");
        CHECK(!*FlxG::state->subState); // no wipe
        // Keys go down without a frame between them, so the game sees them in the same one.
        for (const int key : keys) player.key(key);
        player.pass(0.1);
        for (const int key : keys) player.key(key, false);
        player.press({FlxKey::ENTER}); // nothing more
        player.pass(2);
        CHECK(player.screen() == "states.TitleState");
        CHECK(player.saved()->has("flashing") == saved);
        CHECK(backend::ClientPrefs::data->flashing == !saved);
    }
}

TEST_CASE("The intro's lines follow the beats of the music") {
    // "--" separates the lines of a pair, and a third part is never shown. The space after "left"
    // stays, as the steps below show.
    Visitor player = {{"assets/shared/data/introText.txt", "left --right--never\n"},
                      {"assets/shared/images/gfDanceTitle.json", R"({"bpm": 240, "startx": 7})"}};
    FlashingState::leftState = true;
    const auto title = player.enter<TitleState>();
    CHECK(!TitleState::initialized);
    player.pass(0.6);
    REQUIRE(TitleState::initialized);
    CHECK(title->titleText->x == 7);

    const char* steps[] = {"",
                           "Vexil Engine by@240 ",
                           "Vexil Engine by@240 ",
                           "Vexil Engine by@240 the Tempovia@300 workshop@360 ",
                           "",
                           "Not associated@160 with@220 ",
                           "Not associated@160 with@220 ",
                           "Not associated@160 with@220 orbiloo@280 ",
                           "",
                           "left @200 ",
                           "left @200 ",
                           "left @200 right@260 ",
                           "",
                           "Tempovia@200 ",
                           "Tempovia@200 goes@260 ",
                           "Tempovia@200 goes@260 Brisko@320 "};
    int beat = 0;
    for (const char* lines : steps) {
        ++beat;
        // At 240 bpm a beat takes 15 frames. The limit of 60 makes a beat that never comes fail
        // the check below instead of hanging the test.
        for (int frame = 0; title->sickBeats < beat && frame < 60; ++frame) player.pass(1 / 60.0);
        CAPTURE(beat);
        REQUIRE(title->sickBeats == beat);
        CHECK(linesOn(*title) == lines);
        CHECK(title->portalLogo->visible == (beat == 8));
        CHECK(!title->skippedIntro);
    }
    // One more beat of 0.25 s, the seventeenth, ends the intro.
    player.pass(0.3);
    CHECK(title->skippedIntro);
}

TEST_CASE("Each press on the title does one thing") {
    Visitor player;
    FlashingState::leftState = true;
    const auto title = player.enter<TitleState>();
    player.press({FlxKey::ENTER}); // too early
    player.pass(0.6);
    CHECK(!title->skippedIntro);
    player.pad(Pad::START);
    player.pass(0.1);
    player.pad(Pad::START, false);
    CHECK(title->skippedIntro);
    CHECK(!title->transitioning);
    player.press({FlxKey::SPACE});
    CHECK(title->transitioning);
    // The way to the menu has already begun, and another press must not start it again.
    player.press({FlxKey::ENTER});
    player.pass(2.5);
    CHECK(player.screen() == "states.MainMenuState");

    player.press({FlxKey::ESCAPE});
    player.pass(1.2);
    const auto again = player.now<TitleState>();
    REQUIRE(again);
    CHECK(again->skippedIntro);
    again->mustUpdate = true;
    // Two presses on a visit must open one page, so the count is 1 after the first visit and 2
    // after the second. The second visit shows that the guard doesn't outlast its screen.
    for (int visit = 0; visit < 2; ++visit) {
        FlxG::switchState(make<OutdatedState>());
        player.pass(1);
        player.press({FlxKey::ENTER});
        player.press({FlxKey::ENTER});
        player.pass(2);
        CHECK(player.screen() == "states.MainMenuState");
        CHECK(player.machine->opened.size() == size_t(visit + 1));
    }
}

TEST_CASE("A broken layout of the title costs only itself") {
    struct Case {
        const char *ofMod, *shared;
        double bpm, startx;
    };
    // A mod's layout goes before the shared one, which takes over when the mod's can't be parsed.
    // Once a layout has been read, missing or unusable values become 0 for startx and 100 for a
    // bpm that isn't positive, while true counts as 1. The built-in 120 and 14 remain only if
    // neither file can be read.
    const Case cases[] = {
        {R"({"bpm": 150, "startx": 1})", R"({"bpm": 90, "startx": 2})", 150, 1},
        {"{broken", R"({"bpm": 90, "startx": 2})", 90, 2},
        {"[1]", R"({"startx": "far", "bpm": 0})", 100, 0},
        {"{}", "", 100, 0},
        {"", "nothing", 120, 14},
        {R"({"bpm": -5})", "", 100, 0},
        {R"({"bpm": true})", "", 1, 0},
    };
    for (const auto& [ofMod, shared, bpm, startx] : cases) {
        CAPTURE(ofMod);
        Visitor player = {{"mods/images/gfDanceTitle.json", ofMod}, {"assets/shared/images/gfDanceTitle.json", shared}};
        FlashingState::leftState = true;
        const auto title = player.enter<TitleState>();
        player.pass(0.6);
        CHECK(backend::Conductor::bpm == bpm);
        CHECK(title->titleText->x == startx);
    }
}

TEST_CASE("The title brings back which weeks were finished") {
    // Anything but a map counts as no finished weeks.
    const std::pair<Value, bool> cases[] = {
        {Map<bool>{{"week1", true}}, true}, {"week1", false}, {List<Value>{1}, false}, {Value(), false}};
    for (const auto& [saved, finished] : cases) {
        Visitor player;
        (*FlxG::save->data)->set("weekCompleted", saved);
        FlxG::save->flush();
        player.enter<TitleState>();
        CHECK(StoryMenuState::weekCompleted.get("week1") == finished);
        // Setting a week must also work after a useless saved value, so the title has to leave a
        // usable map behind.
        StoryMenuState::weekCompleted.set("week2", true);
    }
}
