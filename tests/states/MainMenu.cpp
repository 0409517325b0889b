/*
 * Visits the main menu and the screens around it, and checks where the keys lead, also when
 * several come at once or too late. Each case goes in through a visitor and lets enough time pass
 * for a transition to end before it looks at the screen. The chosen entry and the song are static
 * and outlast a menu, so cases set them or move to what they need.
 */
#include "states/MainMenuState.hpp"

#include "Visitor.hpp"
#include "backend/Achievements.hpp"

using namespace states;
using Pad = FlxGamepadInputID;

TEST_CASE("The main menu leads to every screen and back") {
    Visitor player;
    for (int entry = 0; entry < 7; ++entry) {
        CAPTURE(entry);
        auto menu = player.enter<MainMenuState>();
        while (MainMenuState::curSelected != entry) player.press({FlxKey::DOWN});
        player.press({FlxKey::ENTER});
        // A second choice must not start a second change of screen.
        player.press({FlxKey::ENTER}); // while the chosen one flickers
        player.pass(2.5);
        // This entry opens something outside the game and the menu stays. Nothing is locked
        // meanwhile, so both presses of ENTER count.
        if (menu->optionShit[size_t(entry)] == "donate") {
            CHECK(player.now<MainMenuState>() == menu);
            CHECK(player.machine->opened.size() == 2);
            continue;
        }
        CHECK(!player.now<MainMenuState>());
        player.tap(Pad::B);
        player.pass(1.5);
        CHECK(player.now<MainMenuState>());
    }
}

TEST_CASE("A chart keeps the look of its notes behind the options, which show the usual one") {
    Visitor player;
    PlayState::SONG = json::parse(R"({"arrowSkin": "own"})").to<backend::ChartSong>();
    // Entry 6 is the options, as the screen after ENTER confirms.
    MainMenuState::curSelected = 6;
    player.enter<MainMenuState>();
    player.press({FlxKey::ENTER});
    player.pass(2.5);
    CHECK(player.screen() == "options.OptionsState");
    // The skin of the chart is put aside while the options are open, and comes back on the way
    // out.
    CHECK(PlayState::SONG.arrowSkin() == "");
    player.press({FlxKey::ESCAPE});
    player.pass(1.5);
    CHECK(PlayState::SONG.arrowSkin() == "own");
    // The song is static, and would otherwise be there for the cases that follow.
    PlayState::SONG = {};
}

TEST_CASE("Menus answer while they are being revealed") {
    Visitor player;
    for (const char* name : {"states.StoryMenuState", "states.FreeplayState", "states.AchievementsMenuState",
                             "states.CreditsState", "options.OptionsState"}) {
        CAPTURE(name);
        FlxG::switchState(Class::byName(name)->create().to<Ref<FlxState>>());
        // Shorter than the transition, so the screen is still being revealed when ESCAPE comes.
        player.pass(0.1);
        player.press({FlxKey::ESCAPE});
        player.press({FlxKey::ESCAPE, FlxKey::ENTER}); // too late
        player.pass(1);
        CHECK(player.now<MainMenuState>());
    }
}

TEST_CASE("The main menu takes one of several keys pressed at once") {
    Visitor player;
    FlashingState::leftState = true;
    auto menu = player.enter<MainMenuState>();
    // UP from the first entry wraps round to the last, and DOWN leads back to 0.
    player.press({FlxKey::UP});
    CHECK(menu->optionShit[size_t(MainMenuState::curSelected)] == "options");
    player.press({FlxKey::DOWN});
    CHECK(MainMenuState::curSelected == 0);

    // Going back wins over choosing an entry and over the editors.
    player.press({FlxKey::ESCAPE, FlxKey::ENTER, FlxKey::SEVEN});
    player.pass(3);
    CHECK(player.screen() == "states.TitleState");
}

TEST_CASE("Friday evening is worth an achievement") {
    // The hour is read in local time, so the zone is fixed to make the cases hold everywhere.
    setenv("TZ", "UTC", 1);
    tzset();
    const double midnight = 1'700'179'200; // a Friday
    // Hours after that midnight: the evening begins exactly at 18, and 24.5 is already Saturday.
    const std::pair<double, bool> cases[] = {{17.99, false}, {18, true}, {23.99, true}, {24.5, false}};
    for (const auto& [hours, unlocked] : cases) {
        CAPTURE(hours);
        Visitor player;
        // The machine counts from its own start, which is therefore taken off. For 18 hours this
        // is midnight plus 64800 seconds.
        player.machine->time = midnight + hours * 3600 - platform::StandInMachine::start;
        backend::Achievements::load();
        player.enter<MainMenuState>();
        CHECK(backend::Achievements::isUnlocked("duskaro_play") == unlocked);
    }
    unsetenv("TZ");
    tzset();
}
