/*
 * Lists the game's actions with two bindings each and lets the player change them, for the
 * keyboard or for a gamepad. createTexts rebuilds the rows from the options table for the current
 * mode, and updateText scrolls them and marks the chosen one. In update, input goes to browsing
 * or, while binding is set, to the listener, whose key ends up in bind. The groups share one
 * order: entry n of grpOptions owns the names and boxes 2n and 2n + 1, and the selection finds
 * them by that rule.
 */
#include "options/ControlsSubState.hpp"

#include "backend/ClientPrefs.hpp"
#include "backend/DiscordClient.hpp"
#include "backend/InputFormatter.hpp"
#include "backend/Paths.hpp"
#include "engine/FlxG.hpp"
#include "engine/time/FlxTween.hpp"
#include "engine/values/FlxColor.hpp"
#include "objects/AttachedText.hpp"
#include "objects/Menus.hpp"
#include "options/MovingGrid.hpp"

namespace options {

using backend::ClientPrefs, backend::InputFormatter, backend::Paths;
using objects::Alphabet, objects::AttachedSprite;
using Pad = FlxGamepadInputID;
namespace menus = objects::menus;

namespace {
// Names may be 20 narrower than their boxes, which leaves 10 on each side.
constexpr int boxWidth = 250, boxHeight = 78, nameWidth = 230;
constexpr double columns[] = {350, 650}; // from the label
double edge() { return FlxG::width / 2.0 - 440; }

// Without these nobody could leave the menus, or get back here.
constexpr std::string_view essential[] = {"accept", "back", "ui_up", "ui_down"};

// Reads fixed keys and buttons, not the player's bindings, so that this menu can be worked
// whatever is bound.
bool tapped(std::initializer_list<int> keys, std::initializer_list<int> buttons) {
    constexpr int state = FlxInputState::JUST_PRESSED;
    return std::ranges::any_of(keys, [&](int key) { return FlxG::keys->checkStatus(key, state); }) ||
           std::ranges::any_of(buttons, [&](int button) { return FlxG::gamepads->anyHasState(button, state); });
}

Ref<Alphabet> entry(double x, double y, const std::string& words, bool bold, int place) {
    const auto text = make<Alphabet>(x, y, words, bold);
    text->isMenuItem = true;
    text->changeX = false;
    text->distancePerItem->set_y(60);
    text->targetY = place;
    return text;
}

// It glides up from below the screen.
void bringIn(Alphabet& text) {
    // Snapping comes first, as it would undo the shift below.
    text.snapToPosition();
    text.set_y(text.y + FlxG::height * 2);
}
} // namespace

ControlsSubState::ControlsSubState() = default;
ControlsSubState::~ControlsSubState() = default;

void ControlsSubState::construct() {
    // A row holds whether it also shows for gamepads, then its label, its action and the name for
    // the prompt. The flag alone makes a gap, and two values make a heading, or the reset entry if
    // the label is defaultKey. Rows with an action have to stay ahead of the reset entry, because
    // names and boxes are counted in pairs and it has none.
    options = {{true, "NOTES"},
               {true, "Left", "note_left", "Note Left"},
               {true, "Down", "note_down", "Note Down"},
               {true, "Up", "note_up", "Note Up"},
               {true, "Right", "note_right", "Note Right"},
               {true},
               {true, "UI"},
               {true, "Left", "ui_left", "UI Left"},
               {true, "Down", "ui_down", "UI Down"},
               {true, "Up", "ui_up", "UI Up"},
               {true, "Right", "ui_right", "UI Right"},
               {true},
               {true, "Reset", "reset", "Reset"},
               {true, "Accept", "accept", "Accept"},
               {true, "Back", "back", "Back"},
               {true, "Pause", "pause", "Pause"},
               {false},
               {false, "VOLUME"},
               {false, "Mute", "volume_mute", "Volume Mute"},
               {false, "Up", "volume_up", "Volume Up"},
               {false, "Down", "volume_down", "Volume Down"},
               {false},
               {false, "DEBUG"},
               {false, "Key 1", "debug_1", "Debug Key #1"},
               {false, "Key 2", "debug_2", "Debug Key #2"},
               {true},
               {true},
               {true, defaultKey}};
    MusicBeatSubstate::construct();
    backend::DiscordClient::changePresence("Controls Menu");

    add(bg = menus::background("menuDesat", keyboardColor));
    add(make<MovingGrid>());
    add(grpDisplay = make<GroupFor<Alphabet>>());
    add(grpOptions = make<GroupFor<Alphabet>>());
    add(grpBlacks = make<GroupFor<AttachedSprite>>());
    selectSpr = make<AttachedSprite>();
    selectSpr->makeGraphic(boxWidth, boxHeight);
    selectSpr->copyAlpha = false;
    selectSpr->set_alpha(0.75);
    add(selectSpr);
    // Added after the boxes and the selection, so that the names are drawn over them.
    add(grpBinds = make<GroupFor<Alphabet>>());

    controllerSpr = make<FlxSprite>(50, 40)->loadGraphic(Paths::image("controllertype"), true, 82, 60);
    controllerSpr->antialiasing = ClientPrefs::data->antialiasing;
    controllerSpr->animation->add("keyboard", {0}, 1, false);
    controllerSpr->animation->add("gamepad", {1}, 1, false);
    add(controllerSpr);
    const auto key = make<Alphabet>(60, 90, "CTRL", false);
    key->set_alignment(objects::Alignment::CENTERED);
    key->setScale(0.4);
    add(key);
    // Comes last, since it fills the groups and gives selectSpr its box.
    createTexts();
}

void ControlsSubState::createTexts() {
    curOptions = {};
    curOptionsValid = {};
    for (const Ref<FlxTypedGroup>& group :
         std::initializer_list<Ref<FlxTypedGroup>>{grpDisplay, grpBlacks, grpOptions, grpBinds}) {
        group->forEachAlive([](const Ref<FlxBasic>& old) { old->destroy(); });
        group->clear();
    }
    int place = 0;
    for (size_t i = 0; i < options.size(); ++i) {
        const List<Value> row = options[i];
        // Skipped rows take up no place: the reset entry, row 27 of the table counted from 0, sits
        // at place 27 for the keyboard and at 18 for gamepads.
        if (!onKeyboardMode && !row[0].to<bool>()) continue;
        if (row.size() > 1) {
            const std::string label = row[1].toString();
            const bool isCentered = row.size() < 3, isHeading = isCentered && label != defaultKey;
            const auto text = entry(edge(), 300, label, !isHeading, place);
            text->ID = lastID = place;
            (isHeading ? grpDisplay : grpOptions)->add(text);
            if (!isHeading) {
                // curOptions leads from the selection to the row in the table, curOptionsValid to
                // its place in the list.
                curOptions.push(int(i));
                curOptionsValid.push(place);
            }
            if (isCentered) addCenteredText(text, row, place);
            else addKeyText(text, row, place);
            bringIn(*text);
        }
        ++place;
    }
    updateText();
}

void ControlsSubState::addCenteredText(const Ref<Alphabet>& text, const List<Value>&, int) {
    text->screenCenter(FlxAxes::X);
    text->set_y(text->y - 55);
    text->startPosition->set_y(text->startPosition->y - 55);
}

void ControlsSubState::addKeyText(const Ref<Alphabet>& text, const List<Value>& row, int place) {
    for (size_t column = 0; column < std::size(columns); ++column) {
        const auto name = entry(edge() + 10 + columns[column], 248, nameOf(row[2].toString(), column), false, place);
        // Both names of a row share an ID, the index of their label in grpOptions: lengths 0 and 1
        // give 0, 2 and 3 give 1.
        name->ID = grpBinds->get_length() / 2;
        bringIn(*name);
        fitKeyName(name, nameWidth);
        grpBinds->add(name);

        const auto box = make<AttachedSprite>();
        box->makeGraphic(boxWidth, boxHeight, FlxColor::BLACK);
        box->alphaMult = 0.4;
        box->sprTracker = text;
        box->xAdd = columns[column];
        box->yAdd = -6;
        grpBlacks->add(box);
    }
}

// bind changes the list it gets from here and writes nothing back, so it relies on this being the
// stored one.
List<int> ControlsSubState::bindingsOf(const std::string& action) const {
    return (onKeyboardMode ? ClientPrefs::keyBinds : ClientPrefs::gamepadBinds).get(action);
}

std::string ControlsSubState::nameOf(const std::string& action, size_t column) const {
    const List<int> codes = bindingsOf(action);
    const int code = codes && column < codes.size() ? codes[column] : FlxKey::NONE;
    return onKeyboardMode ? InputFormatter::getKeyName(code) : InputFormatter::getGamepadName(code);
}

// The list scrolls, but not beyond its ends.
void ControlsSubState::updateText(int move) {
    curSelected = menus::wrapped(curSelected + move, curOptions.size());
    const int chosen = curOptionsValid[size_t(curSelected)];
    // Near either end the list stands still and the selection moves. With lastID 27, place 1 gives
    // a shift of 2 and place 27 one of -4, so the targets are ID - 3 at the top and ID - 23 at the
    // bottom. Places 3 to 23 need no shift.
    const int shift = chosen < 3 ? 3 - chosen : std::min(0, lastID - chosen - 4);
    for (const auto& group : {grpDisplay, grpOptions})
        for (const auto& text : group->items) {
            text->targetY = text->ID - chosen - shift;
            // Headings keep their alpha, as they cannot be chosen.
            if (group == grpOptions) text->set_alpha(text->ID == chosen ? 1 : menus::unchosen);
        }
    for (const auto& name : grpBinds->items) {
        const auto label = grpOptions->items[size_t(name->ID)];
        name->targetY = label->targetY;
        name->set_alpha(label->alpha);
    }
    updateAlt();
    menus::playSound("scrollMenu");
}

void ControlsSubState::updateAlt(bool swap) {
    if (swap) {
        curAlt = !curAlt;
        menus::playSound("scrollMenu");
    }
    // The reset entry has no box, so the selection hides there. On the keyboard 17 entries with 34
    // boxes come before it, and its index is 34 or 35, past the last box.
    selectSpr->sprTracker = grpBlacks->items[size_t(curSelected * 2 + curAlt)];
    selectSpr->visible = bool(selectSpr->sprTracker);
}

void ControlsSubState::updateBind(int num, const std::string& text) {
    const auto name = grpBinds->items[size_t(num)];
    name->set_text(text);
    fitKeyName(name, nameWidth);
}

void ControlsSubState::swapMode() {
    // A fade still running would go on setting the colour against the new one.
    if (colorTween) colorTween->cancel();
    // This reads the mode before it flips, hence the colour of the other one.
    colorTween = FlxTween::color(bg, 0.5, bg->color, onKeyboardMode ? gamepadColor : keyboardColor);
    onKeyboardMode = !onKeyboardMode;
    // The two lists differ in length, so an old selection might point at another entry.
    curSelected = 0;
    curAlt = false;
    controllerSpr->animation->play(onKeyboardMode ? "keyboard" : "gamepad");
    createTexts();
}

void ControlsSubState::update(double elapsed) {
    // The order matters: no input counts until the wait is over, and a prompt gets Escape before
    // the menu can close on it.
    if (timeForMoving > 0) timeForMoving = std::max(0.0, timeForMoving - elapsed);
    else if (binding) listen(elapsed);
    else if (tapped({FlxKey::ESCAPE}, {Pad::B})) return close();
    else browse();
    MusicBeatSubstate::update(elapsed);
}

void ControlsSubState::browse() {
    if (tapped({FlxKey::CONTROL}, {Pad::LEFT_SHOULDER, Pad::RIGHT_SHOULDER})) swapMode();
    if (tapped({FlxKey::LEFT, FlxKey::RIGHT},
               {Pad::DPAD_LEFT, Pad::DPAD_RIGHT, Pad::LEFT_STICK_DIGITAL_LEFT, Pad::LEFT_STICK_DIGITAL_RIGHT}))
        updateAlt(true);
    if (tapped({FlxKey::UP}, {Pad::DPAD_UP, Pad::LEFT_STICK_DIGITAL_UP})) updateText(-1);
    else if (tapped({FlxKey::DOWN}, {Pad::DPAD_DOWN, Pad::LEFT_STICK_DIGITAL_DOWN})) updateText(1);
    if (tapped({FlxKey::ENTER}, {Pad::START, Pad::A})) activate();
}

void ControlsSubState::activate() {
    // Only the reset entry, which has no action to bind, goes on to the lines after this block.
    if (chosenRow()[1] != Value(defaultKey)) {
        ask(*this, chosenRow()[3].toString(), onKeyboardMode ? keyboardColor : gamepadColor);
        binding = true;
        return;
    }
    ClientPrefs::resetKeys(!onKeyboardMode);
    ClientPrefs::reloadVolumeKeys();
    // Names in several rows may have changed, so they are all built anew. curSelected is kept and
    // stays on the reset entry.
    createTexts();
    menus::playSound("cancelMenu");
}

void ControlsSubState::bind(int key) {
    const std::string action = chosenRow()[2].toString();
    const List<int> codes = bindingsOf(action);
    while (codes.size() < 2) codes.push(FlxKey::NONE);
    const int other = codes[!curAlt];
    // An essential action keeps its last key: if accept has ENTER in the first column and NONE in
    // the second, clearing the first changes nothing. Clearing works if the other column has a
    // key, and for gamepads.
    const bool stays = onKeyboardMode && other == FlxKey::NONE && std::ranges::count(essential, action);
    if (key != FlxKey::NONE || !stays) {
        codes.set(curAlt, key);
        // The same key in both columns would be a duplicate, so the other column is emptied.
        if (other == key) codes.set(!curAlt, FlxKey::NONE);
    }
    ClientPrefs::clearInvalidKeys(action);
    // Both names are renewed, since the other column may have been emptied too.
    for (int column = 0; column < 2; ++column) updateBind(curSelected * 2 + column, nameOf(action, size_t(column)));
}

void ControlsSubState::closeBinding() {
    binding = false;
    stopAsking(*this);
}

} // namespace options

CLASS(GroupFor<objects::AttachedSprite>, "flixel.group.FlxTypedGroup<objects.AttachedSprite>", FlxTypedGroup) {}
CLASS(options::ControlsSubState, "options.ControlsSubState", backend::MusicBeatSubstate) {
    STATICS(defaultKey);
    MEMBERS(curSelected, curAlt, options, curOptions, curOptionsValid, bg, grpDisplay, grpBlacks, grpOptions, grpBinds,
            selectSpr, keyboardColor, gamepadColor, onKeyboardMode, controllerSpr, lastID, binding, holdingEsc,
            bindingBlack, bindingText, bindingText2, timeForMoving, colorTween, createTexts, addCenteredText,
            addKeyText, updateText, updateAlt, updateBind, swapMode, playstationCheck, closeBinding);
}
