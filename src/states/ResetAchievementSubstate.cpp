/*
 * Asks whether the achievement chosen in the menu below should be reset, and on yes wipes it. The
 * stored progress, the menu's record and the visible widgets are changed separately, so all three
 * have to be kept in step. The screen works only on top of AchievementsMenuState, whose selection
 * it reads.
 */
#include "states/ResetAchievementSubstate.hpp"

#include "backend/Achievements.hpp"
#include "backend/ClientPrefs.hpp"
#include "backend/Paths.hpp"
#include "engine/time/FlxEase.hpp"
#include "engine/values/FlxColor.hpp"
#include "objects/Bar.hpp"
#include "objects/Menus.hpp"
#include "states/AchievementsMenuState.hpp"

namespace states {

using backend::Achievements;
namespace menus = objects::menus;

namespace {
Ref<AchievementsMenuState> menu() { return (*FlxG::state).as<AchievementsMenuState>(); }
// Looked up anew at each call, so it follows curSelected.
Ref<Record> chosen() { return menu()->options[size_t(menu()->curSelected)]; }
} // namespace

void ResetAchievementSubstate::construct() {
    YesNoSubState::construct();
    const auto backdrop = menus::veil(0);
    add(backdrop);
    FlxTween::tween(backdrop, {{"alpha", menus::unchosen}}, 0.4, {.ease = FlxEase::quartInOut});
    const auto title = menus::word("Reset Achievement:", 180);
    add(title);
    const auto name =
        menus::outlined(50, title->y + 90, FlxG::width - 100, 40, "center", chosen()->get("displayName").toString(), 2);
    add(name);
    addAnswers(name->y + 120);
    for (const auto& letter : yesText->letters) letter->set_color(FlxColor::RED);
    menus::playSound("scrollMenu");
}

// A no changes nothing. The id comes from "name", which stays, while "displayName" is hidden
// again.
void ResetAchievementSubstate::answer() {
    if (!onYes) return;
    const Ref<Record> entry = chosen();
    const std::string id = entry->get("name").toString();
    Achievements::variables.remove(id);
    Achievements::achievementsUnlocked.remove(id);
    entry->set("unlocked", false);
    entry->set("curProgress", 0.0);
    entry->set("displayName", "???");

    const auto screen = menu();
    screen->nameText->set_text("???");
    if (entry->get("maxProgress").to<double>() > 0)
        screen->progressTxt->set_text("0 / " + entry->get("maxProgress").toString());
    // The icons stand in the same order as the options, so curSelected serves for both.
    const auto icon = screen->grpOptions->members[size_t(screen->curSelected)];
    icon->loadGraphic(backend::Paths::image("achievements/lockedachievement"));
    icon->antialiasing = backend::ClientPrefs::data->antialiasing;
    if (screen->progressBar->visible) {
        // A tween still running would go on moving the bar after the reset.
        if (screen->barTween) screen->barTween->cancel();
        screen->moveBar(0);
    }
    Achievements::save();
    // Comes after Achievements::save, so that the reset is part of what gets written.
    FlxG::save->flush();
    menus::playSound("cancelMenu");
}

} // namespace states

CLASS(states::ResetAchievementSubstate, "states.ResetAchievementSubstate", backend::MusicBeatSubstate) {
    MEMBERS(onYes, yesText, noText, updateOptions);
}
