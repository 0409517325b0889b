/*
 * Tries the menus that mods feed: the list of mods, the credits and the achievements. Folders and
 * text files are written first, some of them broken on purpose, and then a guest with keys and a
 * pointer works the menus and compares rows, texts and the saved list. Changes to the list stay in
 * the menu until it is reloaded or left, so the cases look both at the menu's own list and at the
 * file.
 */
#include "states/ModsMenuState.hpp"

#include "Visitor.hpp"
#include "backend/Achievements.hpp"
#include "core/Files.hpp"
#include "engine/text/FlxText.hpp"
#include "objects/Alphabet.hpp"
#include "objects/AttachedText.hpp"
#include "states/AchievementsMenuState.hpp"
#include "states/CreditsState.hpp"
#include "states/MenuButton.hpp"
#include "states/ModItem.hpp"
#include "states/ResetAchievementSubstate.hpp"

#include <fmt/format.h>

using namespace states;

namespace {
// With a pointer.
struct Guest : Visitor {
    using Visitor::Visitor;
    // Goes through a click in the order a real one has: move, rest, press, release. Each part gets
    // frames of its own, because the menu looks at the pointer once per frame. The point lies 20
    // inside the corner, so the target has to be larger than that.
    void click(const Ref<FlxSprite>& target) {
        const double x = target->x + 20, y = target->y + 20;
        FlxG::game->take({.kind = platform::InputEvent::Kind::PointerMove, .x = x, .y = y});
        pass(0.1); // it rests there
        FlxG::game->take({.kind = platform::InputEvent::Kind::PointerDown, .x = x, .y = y});
        pass(1 / 60.0);
        FlxG::game->take({.kind = platform::InputEvent::Kind::PointerUp, .x = x, .y = y});
        pass(1 / 60.0);
    }
    // The state is asked for again after the wait, so the result is the one on the screen then.
    template <class T> Ref<T> visit() {
        enter<T>();
        pass(0.5); // until the wipe is over
        return now<T>();
    }
    std::string list() { return files::read("modsList.txt").value_or(""); }
};

// One mod is whole, one has values out of range, one has a broken description and settings of the
// wrong kind, and one has settings that can't be parsed.
const std::initializer_list<std::pair<const char*, const char*>> mods = {
    {"mods/a/pack.json", R"({"name": "First", "color": [255]})"},
    {"mods/b/pack.json", R"({"restart": true, "iconFramerate": 12.9, "color": [300, -5, 20]})"},
    {"mods/c/pack.json", "{broken"},
    {"mods/c/data/settings.json", R"({"no": "list"})"},
    {"mods/d/data/settings.json", "[{]"},
};
} // namespace

TEST_CASE("Mods are described by files that may be missing or broken") {
    Guest player = mods;
    const auto menu = player.visit<ModsMenuState>();
    std::string seen;
    for (const auto& member : menu->modsGroup->members) {
        const auto row = member.as<ModItem>();
        seen += fmt::format("{} {:X} {} {} {}, ", row->name, unsigned(row->bgColor), row->iconFps, row->mustRestart,
                            bool(row->settings));
    }
    // A mod without a name goes by its folder. The frame rate of 12.9 is cut to 12, and 10 is the
    // default. Parts of a color are kept within 0 to 255, so [300, -5, 20] gives FF 00 14.
    CHECK(seen == "First FFFF00FF 10 false false, b FFFF0014 12 true false, c FF665AFF 10 false false, "
                  "d FF665AFF 10 false false, ");
    CHECK(menu->modsGroup->members[2].as<ModItem>()->desc.starts_with("Its pack.json can't be read: Invalid JSON"));
    // Only settings that can't be parsed raise an alert. Those of "c" are valid JSON but no list,
    // and are passed over silently.
    REQUIRE(player.machine->alerts.size() == 1);
    CHECK(player.machine->alerts[0].find("Mod name: d") != std::string::npos);
}

TEST_CASE("Mods are moved and switched by keys, and saved on the way out") {
    Guest player = mods;
    auto menu = player.visit<ModsMenuState>();
    // DOWN chooses "b", and RIGHT goes from the list to the first button, which moves a mod to the
    // top.
    player.press({FlxKey::DOWN});
    player.press({FlxKey::RIGHT}); // to the top
    player.press({FlxKey::ENTER});
    // Moving "b" is enough, because its description asks for a restart.
    CHECK(menu->waitingToRestart);
    // Four steps from the first button lead to the one that switches the mod on and off.
    for (int i = 0; i < 4; ++i) player.press({FlxKey::RIGHT});
    player.press({FlxKey::ENTER});
    player.press({FlxKey::ESCAPE}); // back to the list
    CHECK(menu->hoveringOnMods);
    // The file still has the old order with everything on. Only the reload below writes the
    // changes.
    CHECK(player.list() == "a|1\nb|1\nc|1\nd|1");
    menu->reload();
    player.pass(0.5);
    CHECK(player.list() == "b|0\na|1\nc|1\nd|1");
    menu = player.now<ModsMenuState>();
    CHECK(menu->waitingToRestart); // still due
    player.press({FlxKey::ESCAPE});
    player.press({FlxKey::RIGHT, FlxKey::ENTER}); // too late
    CHECK(player.list() == "b|0\na|1\nc|1\nd|1");
    player.pass(1);
    CHECK(player.screen() == "test.EmptyScreen"); // the game began anew
}

TEST_CASE("Keys see where they are, also when a button gives way to another") {
    Guest player = mods;
    const auto menu = player.visit<ModsMenuState>();
    // UP from the first mod leads to the button that disables all. Once used, it is replaced by
    // the one that enables all, which has to take over the highlight as well.
    player.type("UP ENTER");
    CHECK(menu->modsList->get("disabled").size() == 4);
    CHECK(menu->getButton() == menu->buttonEnableAll);
    CHECK(menu->buttonEnableAll->textOn->visible);
    // ENTER works on the new button without another move. Back in the list, the button that
    // returned must not look chosen.
    player.type("ENTER ESCAPE");
    CHECK(menu->modsList->get("disabled").size() == 0);
    CHECK(!menu->buttonDisableAll->textOn->visible);
}

TEST_CASE("A click on the mods menu does one thing") {
    Guest player = mods;
    const auto menu = player.visit<ModsMenuState>();
    const auto off = [&] { return menu->modsList->get("disabled").size(); };
    player.click(menu->buttonDisableAll); // in its place appears the one that enables them
    // If the same click reached the button that appears under the pointer, all four would be on
    // again.
    CHECK(off() == 4);
    CHECK(menu->buttonEnableAll->visible);
    player.click(menu->modsGroup->members[2]);
    CHECK(menu->curSelectedMod == 2);
    player.click(menu->buttons[0]);
    CHECK(menu->modsList->get("all").at(0) == Value("c"));
    // Switches "c" back on, which leaves three off.
    player.click(menu->buttons[4]);
    CHECK(off() == 3);
    // The key chooses the next mod while the pointer stays where it is. A press without any move
    // must still reach the button under it, and now switches that other mod.
    player.press({FlxKey::DOWN}); // the pointer rests on the button
    player.button(true);
    CHECK(off() == 2);
}

TEST_CASE("Without mods the menu waits for one") {
    Guest player;
    player.visit<ModsMenuState>();
    player.pass(1);
    // Written while the menu is open, which looks again by itself and finds it within 1.2 seconds.
    files::write("mods/new/pack.json", "{}");
    player.pass(1.2);
    CHECK(player.now<ModsMenuState>()->modsGroup->get_length() == 1);
}

TEST_CASE("Credits of mods come first, and every step finds somebody") {
    // The text has a heading, an entry without an icon and one with few fields. The doubled
    // backslash puts the two characters \n into the file, which the menu turns into a line break.
    // The color is followed by a space and a carriage return that must not spoil it.
    Guest player = {{"mods/a/data/credits.txt", "Team\nAnn::::did\\nit::x.org::00FF00 \r\nBob::none\n"}};
    const auto menu = player.visit<CreditsState>();
    CHECK(menu->creditsStuff.size() == 5 + 35);
    // The heading can't be chosen, so the choice starts at the row after it.
    CHECK(menu->curSelected == 1);
    CHECK(menu->creditsStuff[1][5] == "a");
    CHECK(*menu->descText->text == "did\nit");
    CHECK(menu->intendedColor == int(0xFF00FF00));
    // There are 40 rows, so these steps go round the whole list in both directions and include
    // standing still.
    for (int step = -40; step <= 40; ++step) {
        menu->changeSelection(step);
        CHECK(!menu->unselectableCheck(menu->curSelected));
    }
    menu->curSelected = 1;
    player.press({FlxKey::ENTER});
    CHECK(player.machine->opened.back() == "https://x.org");
}

TEST_CASE("Long credits rest beyond the screen, and are in their places when they come") {
    std::string people;
    for (int i = 0; i < 50; ++i) people += "Ann::face\n";
    Guest player = {{"mods/a/data/credits.txt", people.c_str()}, {"mods/a/images/credits/face.png", ""}};
    // A real picture replaces the empty file, whose writing made the folder.
    platform::Picture(70, 70).savePng("mods/a/images/credits/face.png");
    const auto menu = player.visit<CreditsState>();
    const auto& rows = menu->grpOptions->items;
    // The jumps are far enough that rows which rested off the screen have to appear.
    for (const int chosen : {0, 30, 1}) {
        menu->changeSelection(chosen - menu->curSelected);
        player.pass(1.5);
        int moving = 0;
        for (const auto& row : rows) moving += row->active;
        // Rows that are far away don't move, which keeps long lists cheap.
        CHECK(moving < 10);
        for (int i = std::max(chosen - 1, 0); i <= chosen + 2; ++i) {
            CHECK(rows[size_t(i)]->visible);
            // The chosen row rests at 300 and the others 156 apart: with 30 chosen, row 29 is at
            // 144 and row 31 at 456.
            CHECK(*rows[size_t(i)]->y == doctest::Approx(300 + 156 * (i - chosen)).epsilon(0.001));
        }
    }
    CHECK(menu->iconArray[1]->width == 70); // the mod's, though the row ends before its folder's place
}

TEST_CASE("Achievements are shown in a grid, and locked again") {
    using backend::Achievements;
    Guest player;
    const auto add = [](const char* id, const Value& goal, bool hidden = false) {
        Achievements::createAchievement(id, new Record{{"name", id}, {"maxScore", goal}, {"hidden", hidden}});
    };
    for (const char* id : {"one", "two", "three", "four", "five", "six"}) add(id, 0);
    add("half", 0.5);
    add("secret", 0, true);
    // The goal is beyond 32 bits, so it must not pass through an int.
    add("count", 5e9);
    Achievements::achievementsUnlocked.push("one");
    Achievements::variables.set("count", 3e9 + 0.5);
    const auto menu = player.visit<AchievementsMenuState>();
    // Nine were made, and the hidden one isn't listed while it is locked.
    REQUIRE(menu->options.size() == 8);

    const struct {
        int from, key, to;
    } moves[] = {{3, FlxKey::RIGHT, 0}, {0, FlxKey::LEFT, 3}, {1, FlxKey::UP, 5}, {7, FlxKey::DOWN, 3}};
    // The grid has four columns: 0 to 3 above 4 to 7. LEFT and RIGHT wrap within a row, UP and
    // DOWN within a column.
    for (const auto& [from, key, to] : moves) {
        menu->curSelected = from;
        player.press({key});
        CHECK(menu->curSelected == to);
    }
    menu->curSelected = 7;
    menu->_changeSelection();
    // Number 7 is "count". Its progress loses the half and is written out in full.
    CHECK(*menu->progressTxt->text == "3000000000 / 5000000000");

    menu->curSelected = 0;
    menu->_changeSelection();
    CHECK(*menu->nameText->text == "one");
    CHECK(*menu->descText->text == ""); // nobody wrote one
    // R asks first and the answer starts at no, so LEFT has to come before ENTER.
    for (const int key : {FlxKey::R, FlxKey::LEFT, FlxKey::ENTER}) player.press({key});
    CHECK(!Achievements::isUnlocked("one"));
    // Locked again, it no longer shows its name.
    CHECK(*menu->nameText->text == "???");
}
