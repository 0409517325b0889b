/*
 * Shows the editors as a scrolling list above a bar with the current mod directory, and opens the
 * chosen one. The constructor takes the names from the table `editors`, and `open` finds the entry
 * again by that name. `create` builds the texts and the bar first, then calls `changeDirectory`
 * and `changeSelection` without a change to bring them to their first state. The mod on show is
 * written to `Mods::currentModDirectory`, and to `chosen`, which outlives this screen.
 */
#include "states/editors/MasterEditorMenu.hpp"

#include "backend/Controls.hpp"
#include "backend/DiscordClient.hpp"
#include "backend/Mods.hpp"
#include "backend/WeekData.hpp"
#include "core/TextTools.hpp"
#include "engine/values/FlxColor.hpp"
#include "objects/Character.hpp"
#include "objects/Menus.hpp"
#include "states/FreeplayState.hpp"
#include "states/LoadingState.hpp"
#include "states/MainMenuState.hpp"
#include "states/editors/CharacterEditorState.hpp"
#include "states/editors/ChartingState.hpp"
#include "states/editors/DialogueCharacterEditorState.hpp"
#include "states/editors/DialogueEditorState.hpp"
#include "states/editors/MenuCharacterEditorState.hpp"
#include "states/editors/NoteSplashDebugState.hpp"
#include "states/editors/WeekEditorState.hpp"

namespace states::editors {

using backend::Mods;
namespace menus = objects::menus;

namespace {
constexpr int barHeight = 42;

// Gives each editor without arguments a function of the same shape, so that the table can hold
// plain pointers and an editor is made only once it is chosen.
template <class Editor> Ref<FlxState> opened() { return make<Editor>(); }

// The order here is the order on screen. The names must differ, as `open` looks for them.
const struct {
    std::string name;
    Ref<FlxState> (*make)();
    bool loads; // behind the choice of an asset folder
} editors[] = {
    {"Chart Editor", opened<ChartingState>, true},
    {"Character Editor",
     []() -> Ref<FlxState> { return make<CharacterEditorState>(objects::Character::DEFAULT_CHARACTER, false); }, true},
    {"Week Editor", opened<WeekEditorState>, false},
    {"Menu Character Editor", opened<MenuCharacterEditorState>, false},
    {"Dialogue Editor", opened<DialogueEditorState>, true},
    {"Dialogue Portrait Editor", opened<DialogueCharacterEditorState>, true},
    {"Note Splash Debug", opened<NoteSplashDebugState>, false},
};
} // namespace

MasterEditorMenu::MasterEditorMenu() {
    for (const auto& editor : editors) options.push(editor.name);
}
// Defined here because the header only declares `FlxText`.
MasterEditorMenu::~MasterEditorMenu() = default;

void MasterEditorMenu::create() {
    FlxG::get_camera()->bgColor = FlxColor::BLACK;
    backend::DiscordClient::changePresence("Editors Main Menu");
    const auto background = menus::background("menuDesat", int(0xFF353535));
    background->scrollFactor->set();
    add(background);
    addOptions();
    addDirectories();
    changeDirectory();
    changeSelection();
    FlxG::mouse->set_visible(false);
    MusicBeatState::create();
}

void MasterEditorMenu::addOptions() {
    grpTexts = make<GroupFor<objects::Alphabet>>();
    add(grpTexts);
    // On a screen 720 high, (720 - 320) / 156 gives 2 rows below the chosen one.
    const int rowsBelow = (FlxG::height - 320) / 156; // each stands further right
    for (size_t i = 0; i < options.size(); ++i) {
        const auto text = make<objects::Alphabet>(90, 320, options[i]);
        text->isMenuItem = true;
        text->targetY = int(i);
        // Narrows long names to the room that is left: with a width of 1280 and 2 rows below, 1280
        // - 110 - 40 = 1130 pixels. Shorter ones keep their scale of 1.
        text->set_scaleX(std::min(1.0, (FlxG::width - 110 - 20 * rowsBelow) / text->width));
        grpTexts->add(text);
        // Starts the text at its place in the list, without a slide from where it was made.
        text->snapToPosition();
    }
}

void MasterEditorMenu::addDirectories() {
    const auto bar = menus::shade(0, FlxG::height - barHeight, FlxG::width, barHeight);
    add(bar);
    directoryTxt = menus::text(bar->x, bar->y + 4, FlxG::width, 32, "center");
    directoryTxt->scrollFactor->set();
    add(directoryTxt);
    for (const std::string& mod : Mods::getModDirectories()) directories.push(mod);
    // `chosen` goes before the current directory, which another screen may have changed since.
    const std::string mod = chosen.value_or(Mods::currentModDirectory);
    // A mod that isn't in the list gives -1, which becomes 0, the entry for no mod.
    curDirectory = std::max(0, directories.indexOf(mod));
}

void MasterEditorMenu::changeSelection(int change) {
    menus::playSound("scrollMenu", 0.4);
    curSelected = menus::wrapped(curSelected + change, options.size());
}

void MasterEditorMenu::changeDirectory(int change) {
    menus::playSound("scrollMenu", 0.4);
    curDirectory = menus::wrapped(curDirectory + change, directories.size());
    // Has to come before the assignment below, so that the mod on show has the last word.
    backend::WeekData::setDirectoryFromWeek();
    const std::string mod = directories[size_t(curDirectory)].value_or("");
    Mods::currentModDirectory = mod;
    chosen = mod;
    directoryTxt->set_text(
        toUpper(mod.empty() ? "< No Mod Directory Loaded >" : "< Loaded Mod Directory: " + mod + " >"));
    // Starts from full size each time, as a longer name may have shrunk the text before. Then it
    // loses 2 at a time until it fits the bar, also when it wrapped into more lines.
    directoryTxt->set_size(32);
    while (directoryTxt->height > barHeight) directoryTxt->set_size(directoryTxt->size - 2);
}

void MasterEditorMenu::update(double elapsed) {
    const auto controls = get_controls();
    if (controls->get_UI_UP_P()) changeSelection(-1);
    if (controls->get_UI_DOWN_P()) changeSelection(1);
    if (controls->get_UI_LEFT_P()) changeDirectory(-1);
    if (controls->get_UI_RIGHT_P()) changeDirectory(1);
    if (controls->get_BACK()) switchState(make<MainMenuState>());
    if (controls->get_ACCEPT()) {
        open(options[size_t(curSelected)]);
        if (const Ref<FlxSound> music = FlxG::sound->music) music->set_volume(0);
        FreeplayState::destroyFreeplayVocals();
    }
    for (size_t i = 0; i < grpTexts->items.size(); ++i) {
        const auto text = grpTexts->items[i];
        // Counts from the chosen row: with row 2 chosen, row 0 gets -2 and row 3 gets 1. Done
        // before the base update, so the texts have their new targets in the same frame.
        text->targetY = int(i) - curSelected;
        text->set_alpha(text->targetY == 0 ? 1 : menus::unchosen);
    }
    MusicBeatState::update(elapsed);
}

// A name that isn't in the table opens nothing. Editors with `loads` go through `LoadingState`,
// the others are switched to directly.
void MasterEditorMenu::open(const std::string& option) const {
    for (const auto& editor : editors)
        if (editor.name == option)
            switchState(editor.loads ? LoadingState::getNextState(editor.make()) : editor.make());
}

} // namespace states::editors

CLASS(states::editors::MasterEditorMenu, "states.editors.MasterEditorMenu", backend::MusicBeatState) {
    MEMBERS(options, grpTexts, directories, curSelected, curDirectory, directoryTxt, changeSelection, changeDirectory);
}
