/*
 * Follows achievements from the lists that define them, through unlocking and scores, to the save
 * and the notices on screen. The state is static, so a restart is played by emptying it and
 * loading again from the same save. Time comes from the player's machine and moves just when a
 * test sets it, which makes the notices' motion and the pause between sounds exact.
 */
#include "backend/Achievements.hpp"

#include "Player.hpp"
#include "core/Json.hpp"
#include "objects/AchievementPopup.hpp"

#include <doctest/doctest.h>

using namespace backend;

TEST_CASE("achievements: unlocked once, and kept") {
    Player player;
    Achievements::load(); // there is no save yet
    CHECK(Achievements::achievements.size() == 16);
    CHECK(Achievements::get("debugger")->get("ID") == Value(15));
    CHECK(Achievements::_originalLength == 17);
    player.openSave();
    Achievements::load();
    CHECK(!Achievements::_firstLoad);

    // The name comes back for a new unlock and null for a repeat, which must not add a second
    // notice either: two notices are left after three calls.
    CHECK(Value(Achievements::unlock("hype")) == Value("hype"));
    CHECK(Value(Achievements::unlock("hype")).isNull());
    Achievements::unlock("debugger");
    CHECK(Achievements::_popups.size() == 2);
    // The newer notice takes the top place and the older one's goal moves down by 150.
    CHECK(Achievements::_popups[0]->intendedY == Achievements::_popups[1]->intendedY + 150);
    CHECK_THROWS_WITH_AS(Achievements::unlock("none"), "Achievement \"none\" does not exists!", Error);
    CHECK(json::print(player.saved()->get("achievementsUnlocked")) == R"(["hype","debugger"])");

    Achievements::setScore("roadkill_enthusiast", 49);
    CHECK(Achievements::getScore("roadkill_enthusiast") == 49);
    // 49 + 3 would be 52, but a score stops at the achievement's maximum of 50, and reaching that
    // unlocks it.
    CHECK(Achievements::addScore("roadkill_enthusiast", 3) == 50);
    CHECK(Achievements::isUnlocked("roadkill_enthusiast"));
    CHECK(Achievements::addScore("roadkill_enthusiast") == 50);
    CHECK(Achievements::getScore("none") == -1);
    CHECK(player.saved()->get("achievementsVariables").at("roadkill_enthusiast") == Value(50));

    // Forgets what is in memory as a restart would. Without _firstLoad the load below would not
    // show that the save is read anew.
    Achievements::achievementsUnlocked = {};
    Achievements::variables = {};
    Achievements::_firstLoad = true;
    player.openSave();
    Achievements::load();
    CHECK(Achievements::isUnlocked("hype"));
    CHECK(Achievements::variables.get("roadkill_enthusiast") == 50);
}

TEST_CASE("achievements of mods come and go with them") {
    // Entries that are null, a number, without a name to save under or with a blank one are left
    // out, and so is "hype", which the game has itself. The number 7 becomes the id "7" and ' b '
    // loses its spaces. C to E hold no usable list at all.
    Player player = {{"mods/data/achievements.json", "[{save: 'root', name: 'Root'}]"},
                     {"mods/A/data/achievements.json", "[null, {save: 7, name: 'Seven'}, {name: 'No save'}, {save: ' "
                                                       "'}, {save: 'hype'}, {save: 'both', maxScore: 0}, 5]"},
                     {"mods/B/data/achievements.json", "[{save: 'both'}, {save: ' b '}]"},
                     {"mods/C/data/achievements.json", "[{save: 'c'"},
                     {"mods/D/data/achievements.json", "{save: 'd'}"},
                     {"mods/E/data/achievements.json", ""}};
    Achievements::load();
    Mods::currentModDirectory = "B";
    Achievements::reloadList();
    // Reloading goes through the mods but must leave the current one as it was.
    CHECK(Mods::currentModDirectory == "B");
    // The game's own achievements have the IDs up to 15, so this lists what mods added.
    const auto summary = [] {
        std::string all;
        for (const auto& [id, entry] : Achievements::achievements.all())
            if (entry->get("ID").to<int>() > 15)
                all += id + " " + entry->get("mod").toString() + " " + entry->get("ID").toString() + "; ";
        return all;
    };
    // "both" is in A and in B, and the first mod to name it keeps it.
    CHECK(summary() == "root null 16; 7 A 17; both A 18; b B 19; ");
    CHECK(player.machine->alerts.size() == 5);
    CHECK_THROWS_AS(Achievements::getScore("both"), Error);

    // 1 is on and 0 is off. With A gone, "both" now comes from B.
    Mods::saveList("A|0\nB|1\nC|0\nD|0\nE|0");
    Achievements::reloadList();
    CHECK(summary() == "root null 16; both B 16; b B 17; ");
}

TEST_CASE("achievements: several at once sound as one") {
    Player player;
    Achievements::load();
    player.machine->time = 5;
    Achievements::unlock("hype");
    player.machine->time = 5.05;
    Achievements::unlock("toastie");
    // In milliseconds. 50 after the last sound is too soon and leaves the mark at 5000, while 100
    // after it counts as a new one.
    CHECK(Achievements::_lastUnlock == 5000);
    player.machine->time = 5.1;
    Achievements::unlock("ur_bad");
    CHECK(Achievements::_lastUnlock == 5100);
}

TEST_CASE("achievements: a notice drops in, makes room for the next one and leaves") {
    Player player;
    Achievements::load();
    Achievements::startPopup("hype");
    const Ref<objects::AchievementPopup> first = Achievements::_popups[0];
    CHECK(FlxG::game->contains(first));
    // Moves the clock in steps of 0.1 and updates the first notice alone. The 0.001 keeps rounding
    // errors in the sum from adding a step.
    const auto wait = [&](double seconds) {
        for (double end = player.machine->time + seconds; player.machine->time < end - 0.001;) {
            player.machine->time += 0.1;
            first->update();
        }
    };
    wait(0.1);
    CHECK(first->y == -130);
    wait(0.2);
    CHECK(first->y == doctest::Approx(57.5));
    wait(1);
    CHECK(first->y == doctest::Approx(20).epsilon(0.01));
    Achievements::startPopup("unknown");
    wait(0.1);
    // 20 + 150: one step is enough to make room, even for a notice whose name is unknown.
    CHECK(first->y == doctest::Approx(170).epsilon(0.01));
    player.machine->time += 100; // the window wasn't drawn
    wait(1.5);
    CHECK(Achievements::get_showingPopups());
    wait(1);
    CHECK(!FlxG::game->contains(first));
    // The second notice is still listed, since nothing here updates it.
    CHECK(Achievements::_popups.size() == 1);
    first->destroy();
    FlxG::game->step(0.1);
}
