/*
 * Carries out what the mods menu can do to the list: switch mods on and off, reorder them, open
 * their settings, save, reload and leave. The folder lists hold the state, with "all" giving the
 * order, and the rows in modsGroup must match that order index by index. Changes stay in memory
 * until saveTxt() writes them, which reload() and leave() do. A change to a mod that demands it
 * sets waitingToRestart, which leave() turns into a restart of the game.
 */
#include "states/ModsMenuState.hpp"

#include "backend/ClientPrefs.hpp"
#include "backend/Mods.hpp"
#include "core/TextTools.hpp"
#include "core/Trace.hpp"
#include "engine/values/FlxColor.hpp"
#include "objects/Menus.hpp"
#include "options/ModSettingsSubState.hpp"
#include "states/FreeplayState.hpp"
#include "states/MainMenuState.hpp"
#include "states/MenuButton.hpp"
#include "states/ModItem.hpp"
#include "states/TitleState.hpp"

namespace states {

namespace menus = objects::menus;

// Removes the folder from one list before adding it to the other, so it is not in both. The order
// of the mods isn't touched, as it is kept in "all".
void ModsMenuState::switchMod(const std::string& folder, bool on) const {
    folders(on ? "disabled" : "enabled").remove(folder);
    folders(on ? "enabled" : "disabled").push(folder);
}

void ModsMenuState::switchAll(bool on) {
    (on ? buttonEnableAll : buttonDisableAll)->ignoreCheck = false;
    for (int i = 0; i < modsGroup->get_length(); ++i) {
        const auto item = row(i);
        // Rows already in the wanted state are skipped: when switching on, isOff() must be true
        // for a row to be handled.
        if (!item || isOff(item->folder) != on) continue;
        switchMod(item->folder, on);
        item->showState(!on);
    }
    updateModDisplayData();
    checkToggleButtons();
    if (!hoveringOnMods) mark(true); // the other one has taken its place
    menus::playSound("scrollMenu", 0.6);
}

void ModsMenuState::toggle() {
    const auto item = row(curSelectedMod);
    if (!item) return;
    switchMod(item->folder, isOff(item->folder));
    // Asks again, because the line above has just changed the answer.
    item->showState(isOff(item->folder));
    if (item->mustRestart) waitingToRestart = true;
    updateModDisplayData();
    checkToggleButtons();
    menus::playSound("scrollMenu", 0.6);
}

void ModsMenuState::moveModToPosition(const Maybe<std::string>& given, int position) {
    const List<std::string> all = folders("all");
    // Without a given folder the selected mod is moved.
    const std::string folder = given ? *given : all[size_t(curSelectedMod)];
    position = menus::wrapped(position, all.size());
    trace("Moved mod " + folder + " to position " + std::to_string(position));
    const int from = all.indexOf(folder);
    const auto item = row(from);
    if (!item || from == position) return;

    const auto displaced = row(position);
    // The displaced mod changes its place in the order as well, so its need for a restart counts
    // too.
    if (item->mustRestart || (displaced && displaced->mustRestart)) waitingToRestart = true;
    // The row and the folder must make the same move, or later indexes would point at the wrong
    // mod. Moving A to 2 in A B C D first leaves B C D and then gives B C A D. The selection goes
    // along with the moved mod.
    modsGroup->remove(item, true);
    modsGroup->insert(position, item);
    all.erase(size_t(from));
    all.insert(size_t(position), folder);
    curSelectedMod = position;
    updateModDisplayData();
    menus::playSound("scrollMenu", 0.6);
}

void ModsMenuState::openSettings() {
    const auto item = row(curSelectedMod);
    if (!item || !item->settings || item->settings.empty()) return;
    const auto page = make<options::ModSettingsSubState>(item->settings, item->folder, item->name);
    page->insert(0, make<FlxSprite>()->makeGraphic(FlxG::width, FlxG::height, item->bgColor)); // hides this menu
    openSubState(page);
}

void ModsMenuState::saveTxt() const {
    std::string lines;
    // Writes one line per folder in list order, such as "name|1" for a mod that is on and "name|0"
    // for one that is off. Blank names are left out.
    for (const std::string& folder : folders("all"))
        if (!trim(folder).empty()) lines += (lines.empty() ? "" : "\n") + folder + (isOff(folder) ? "|0" : "|1");
    backend::Mods::saveList(lines);
}

// The list as it is now, with what was added to mods/ meanwhile.
void ModsMenuState::reload() {
    saveTxt();
    FlxG::autoPause = backend::ClientPrefs::data->autoPause;
    skipNextTransIn = skipNextTransOut = true;
    const auto chosen = row(curSelectedMod);
    const auto next = make<ModsMenuState>(chosen ? Maybe<std::string>(chosen->folder) : Maybe<std::string>());
    // Carried over so that a change made before the reload still leads to a restart on leaving.
    next->waitingToRestart = waitingToRestart;
    // Stops update() from acting on this menu while the switch is under way.
    leaving = true;
    switchState(next);
}

void ModsMenuState::leave() {
    leaving = true;
    if (colorTween) colorTween->cancel();
    saveTxt();
    menus::playSound("cancelMenu");
    if (waitingToRestart) {
        TitleState::initialized = TitleState::closedState = false;
        if (FlxG::sound->music) FlxG::sound->music->fadeOut(0.3);
        // Takes the vocals out of the static field while the local reference lets them fade. Both
        // fades last 0.3 seconds, so they end before the half-second fade to black that resets the
        // game.
        if (const auto vocals = std::exchange(FreeplayState::vocals, nullptr)) vocals->fadeOut(0.3);
        FlxG::get_camera()->fade(FlxColor::BLACK, 0.5, false, FlxG::resetGame);
    } else switchState(make<MainMenuState>());
    persistentUpdate = false;
    FlxG::autoPause = backend::ClientPrefs::data->autoPause;
    FlxG::mouse->set_visible(false);
}

} // namespace states
