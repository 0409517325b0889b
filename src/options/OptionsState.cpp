/*
 * Shows the list of option pages and opens the one the player accepts, either as a sub-state on
 * top or, for the delay and combo page, as a state of its own. Preferences are saved when the menu
 * opens and whenever a page closes, and are loaded again when the menu is destroyed. Once a switch
 * to another state has begun, a flag keeps further key presses from starting a second one.
 */
#include "options/OptionsState.hpp"

#include "backend/ClientPrefs.hpp"
#include "backend/Controls.hpp"
#include "backend/DiscordClient.hpp"
#include "backend/StageData.hpp"
#include "engine/FlxG.hpp"
#include "objects/Alphabet.hpp"
#include "objects/Menus.hpp"
#include "options/ControlsSubState.hpp"
#include "options/GameplaySettingsSubState.hpp"
#include "options/GraphicsSettingsSubState.hpp"
#include "options/NoteOffsetState.hpp"
#include "options/NotesSubState.hpp"
#include "options/VisualsUISubState.hpp"
#include "states/LoadingState.hpp"
#include "states/MainMenuState.hpp"
#include "states/PlayState.hpp"

namespace options {

using backend::ClientPrefs;
using objects::Alphabet;
using states::PlayState;
namespace menus = objects::menus;

OptionsState::OptionsState() = default;
OptionsState::~OptionsState() = default;

void OptionsState::create() {
    persistentUpdate = true; // answers while it is being revealed
    backend::DiscordClient::changePresence("Options Menu");
    add(menus::background("menuDesat", int(0xFFEA71FD)));
    add(grpOptions = make<GroupFor<Alphabet>>());
    for (size_t i = 0; i < options.size(); ++i) {
        const auto item = make<Alphabet>(0, 0, options[i], true);
        item->set_scaleX(std::min(1.0, (FlxG::width - 160) / item->width)); // the arrows stand beside it
        item->screenCenter();
        // Spreads the rows evenly around the middle, 100 pixels apart: with six of them, the first
        // is moved by -250 and the last by 250.
        item->set_y(item->y + (double(i) - options.size() / 2.0) * 100 + 50);
        grpOptions->add(item);
    }
    add(selectorLeft = make<Alphabet>(0, 0, ">", true));
    add(selectorRight = make<Alphabet>(0, 0, "<", true));
    // Needs the rows and both arrows, as it places the arrows beside the chosen row.
    changeSelection();
    ClientPrefs::saveSettings();
    MusicBeatState::create();
}

// The selection is static, so the menu opens again on the row that was chosen last. It goes round
// at both ends.
void OptionsState::changeSelection(int change) {
    curSelected = menus::wrapped(curSelected + change, options.size());
    for (int i = 0; i < grpOptions->get_length(); ++i) {
        const auto item = grpOptions->items[size_t(i)];
        item->targetY = i - curSelected;
        item->set_alpha(item->targetY == 0 ? 1 : menus::unchosen);
    }
    const auto chosen = grpOptions->items[size_t(curSelected)];
    selectorLeft->setPosition(chosen->x - 63, chosen->y);
    selectorRight->setPosition(chosen->x + chosen->width + 15, chosen->y);
    menus::playSound("scrollMenu");
}

void OptionsState::update(double elapsed) {
    MusicBeatState::update(elapsed);
    // After the base update, so that what is on the screen keeps moving during the transition
    // while keys are ignored.
    if (leaving) return;
    const auto controls = get_controls();
    if (controls->get_UI_UP_P()) changeSelection(-1);
    if (controls->get_UI_DOWN_P()) changeSelection(1);
    if (controls->get_BACK()) leave();
    else if (controls->get_ACCEPT()) openSelectedSubstate(options[size_t(curSelected)]);
}

void OptionsState::leave() {
    leaving = true;
    menus::playSound("cancelMenu");
    if (!onPlayState) return switchState(make<states::MainMenuState>());
    // A paused song goes back through the loading state with a new play state, so the stage's
    // directory is set up first.
    backend::StageData::loadDirectory(PlayState::SONG);
    switchState(states::LoadingState::getNextState(make<PlayState>()));
    // The menu music is silenced, not stopped, and there may be none.
    if (FlxG::sound->music) FlxG::sound->music->set_volume(0);
}

void OptionsState::openSelectedSubstate(const std::string& label) {
    // Stops this menu from updating beneath an open page, where the same keys would move both
    // selections.
    persistentUpdate = false;
    // Pages are found by the text of their row, so a label changed in the list has to be changed
    // here too. A label without a match opens nothing.
    if (label == "Note Colors") openSubState(make<NotesSubState>());
    else if (label == "Controls") openSubState(make<ControlsSubState>());
    else if (label == "Graphics") openSubState(make<GraphicsSettingsSubState>());
    else if (label == "Visuals and UI") openSubState(make<VisualsUISubState>());
    else if (label == "Gameplay") openSubState(make<GameplaySettingsSubState>());
    else if (label == "Adjust Delay and Combo") {
        // This page replaces the menu and doesn't return through closeSubState(), so input ends
        // here.
        leaving = true;
        switchState(make<NoteOffsetState>());
    }
}

void OptionsState::closeSubState() {
    persistentUpdate = false;
    MusicBeatState::closeSubState();
    // The page has closed by now, so its changes are written to disk before the player can leave
    // the menu.
    ClientPrefs::saveSettings();
    backend::DiscordClient::changePresence("Options Menu");
}

void OptionsState::destroy() {
    // What the pages changed was saved as they closed, so it is still there after loading.
    ClientPrefs::loadPrefs();
    MusicBeatState::destroy();
}

} // namespace options

CLASS(options::OptionsState, "options.OptionsState", backend::MusicBeatState) {
    STATICS(curSelected, onPlayState);
    MEMBERS(options, grpOptions, selectorLeft, selectorRight, changeSelection, openSelectedSubstate);
}
