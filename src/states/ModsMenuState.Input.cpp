/*
 * Turns keyboard, gamepad and mouse into moves through the mods menu. The focus is either on the
 * list, when hoveringOnMods is set, or on a button named by curSelectedButton: 0 and up for the
 * selected mod's buttons, -1 for enabling or disabling everything, -2 for reload. update() handles
 * the mouse press, then the list, then the buttons, and skips the later step if the focus has just
 * moved. A drag runs through press(), drag() and drop(), reordering by moveModToPosition(). With
 * no mods at all, update() looks for new ones instead.
 */
#include "states/ModsMenuState.hpp"

#include "backend/Controls.hpp"
#include "backend/Mods.hpp"
#include "core/Trace.hpp"
#include "engine/values/FlxColor.hpp"
#include "objects/Menus.hpp"
#include "states/MenuButton.hpp"
#include "states/ModItem.hpp"

#include <numbers>

namespace states {

namespace menus = objects::menus;

namespace {
bool padPressed(int button, int state = FlxInputState::JUST_PRESSED) {
    return FlxG::gamepads->anyHasState(button, state);
}
} // namespace

// One chain in a fixed order: no press does two things.
void ModsMenuState::update(double elapsed) {
    if (leaving) return;
    const auto controls = get_controls();
    // Back leaves the menu from the list alone; from a button navigateButtons() uses it to return
    // to the list.
    if (controls->get_BACK() && hoveringOnMods) return leave();
    followDevice();
    // Letting go resets the time, so the next hold has to wait again before it repeats.
    if (controls->get_UI_DOWN_R() || controls->get_UI_UP_R()) holdTime = 0;
    if (folders("all").empty()) lookForMods(elapsed);
    else {
        // A controller can't carry a row, so one held by the mouse goes back into its place.
        if (controls->controllerMode && holdingMod) drop();
        // Remembers where the focus was. If a press moved it in this frame, the same press must
        // not also work on the side it arrived at.
        const bool wasOnMods = hoveringOnMods;
        if (folders("all").size() > 1) {
            if (FlxG::mouse->get_justPressed()) press();
            if (hoveringOnMods) navigateList(elapsed);
        }
        if (hoveringOnMods == wasOnMods) {
            if (!hoveringOnMods) navigateButtons();
            else if (controls->get_UI_RIGHT_P()) goToButton(0);
        }
    }
    // The steps above may have begun a reload or another switch.
    if (!leaving) MusicBeatState::update(elapsed);
}

void ModsMenuState::followDevice() {
    const auto controls = get_controls();
    const auto& mouse = FlxG::mouse;
    // A move of more than 10 pixels in a frame gives control back to the mouse, while a slight
    // shake of it leaves the controller in charge.
    if (std::abs(mouse->get_deltaScreenX()) > 10 || std::abs(mouse->get_deltaScreenY()) > 10) {
        controls->controllerMode = false;
        if (!mouse->visible) mouse->set_visible(true);
    }
    if (controls->controllerMode == _lastControllerMode) return;
    _lastControllerMode = controls->controllerMode;
    if (_lastControllerMode) mouse->set_visible(false);
}

void ModsMenuState::lookForMods(double elapsed) {
    // The phase is in degrees and grows by 180 a second, so the text pulses every two seconds:
    // full at 0, gone after half a second, full again after one.
    noModsSine += 180 * elapsed;
    noModsTxt->set_alpha(1 - std::sin(std::numbers::pi * noModsSine / 180));
    // Reading the mods folder is limited to about once a second.
    nextAttempt -= elapsed;
    if (nextAttempt >= 0) return;
    nextAttempt = 1;
    backend::Mods::updateModList();
    modsList = backend::Mods::parseList();
    if (folders("all").empty()) return;
    trace("mod(s) found! reloading");
    reload();
}

// For -1 this is whichever of the two buttons is enabled, so the answer can change after a mod is
// switched. Without buttons for the mod, an index of 0 or more also leads to reload.
Ref<MenuButton> ModsMenuState::getButton() const {
    if (curSelectedButton == -1) return buttonEnableAll->enabled ? buttonEnableAll : buttonDisableAll;
    if (curSelectedButton == -2 || buttons.empty()) return buttonReload;
    return buttons[size_t(std::clamp(curSelectedButton, 0, int(buttons.size()) - 1))];
}

void ModsMenuState::mark(bool marked) const {
    const auto button = getButton();
    // While the keys hold the focus the pointer must not take it away; clearing the mark gives the
    // button back to the pointer.
    button->ignoreCheck = marked;
    button->set_onFocus(marked);
}

void ModsMenuState::changeSelectedButton(int steps) {
    // The mark is taken off before the index changes, because mark() finds its button by that
    // index. With five buttons the index stays between -2 and 4.
    mark(false);
    curSelectedButton = std::clamp(curSelectedButton + steps, -2, int(buttons.size()) - 1);
    mark(true);
    if (const auto item = row(curSelectedMod)) item->mark(false);
    const bool ofMod = curSelectedButton >= 0;
    bgButtons->set_color(ofMod ? FlxColor::WHITE : FlxColor::BLACK);
    bgButtons->set_alpha(ofMod ? 0.8 : 0.2);
    menus::playSound("scrollMenu", 0.6);
}

void ModsMenuState::goToButton(int index) {
    hoveringOnMods = false;
    // Clears the button of the old index first; changeSelectedButton() then marks the new one with
    // a step of 0.
    mark(false);
    curSelectedButton = index;
    changeSelectedButton();
}

void ModsMenuState::goToList() {
    // Set first, because changeSelectedMod() marks the row just when the list has the focus.
    hoveringOnMods = true;
    mark(false);
    changeSelectedMod();
}

void ModsMenuState::changeSelectedMod(int steps, bool fromWheel) {
    const int last = int(folders("all").size()) - 1;
    if (last < 0) return;
    if (hoveringOnMods) mark(false);
    const int wanted = curSelectedMod + steps;
    // A single step past either end goes on to the buttons. The wheel and steps of four stop at
    // the end instead: with ten mods, 4 further from index 8 is limited to 9.
    if ((wanted < 0 || wanted > last) && !fromWheel && std::abs(steps) == 1) {
        hoveringOnMods = false;
        curSelectedButton = steps < 0 ? -1 : -2; // the column lies under the list and leads back to its top
        return changeSelectedButton();
    }
    curSelectedMod = std::clamp(wanted, 0, last);
    holdingMod = false;
    holdingElapsed = 0;
    // Ends a drag that is under way; the mouse has to be pressed anew before a row can be carried.
    gottaClickAgain = true;
    updateModDisplayData();
    menus::playSound("scrollMenu", 0.6);
    if (!hoveringOnMods) return;
    row(curSelectedMod)->mark(true);
    bgButtons->set_color(FlxColor::BLACK);
    bgButtons->set_alpha(0.2);
}

void ModsMenuState::navigateList(double elapsed) {
    const auto controls = get_controls();
    const auto& pressed = FlxG::keys->justPressed;
    const bool fast = FlxG::keys->pressed->SHIFT() ||
                      padPressed(FlxGamepadInputID::LEFT_SHOULDER, FlxInputState::PRESSED) ||
                      padPressed(FlxGamepadInputID::RIGHT_SHOULDER, FlxInputState::PRESSED);
    const int step = fast ? 4 : 1;
    const bool toEnd = pressed->END() || padPressed(FlxGamepadInputID::RIGHT_TRIGGER);
    const auto& mouse = FlxG::mouse;
    if (controls->get_UI_DOWN_P()) changeSelectedMod(step);
    else if (controls->get_UI_UP_P()) changeSelectedMod(-step);
    else if (mouse->wheel != 0) changeSelectedMod(-mouse->wheel * step, true);
    else if (toEnd || pressed->HOME() || padPressed(FlxGamepadInputID::LEFT_TRIGGER)) {
        // The index is set directly, and the call with a step of 0 then redraws and marks.
        curSelectedMod = toEnd ? int(folders("all").size()) - 1 : 0;
        changeSelectedMod();
    } else if (controls->get_UI_UP() || controls->get_UI_DOWN()) {
        const double before = holdTime;
        // Repeats eight times a second by watching the eighths pass: from 0.62 to 0.63 seconds the
        // product goes from 4.96 to 5.04, which makes one step. heldFor() has to come first, as it
        // moves holdTime on.
        if (menus::heldFor(holdTime, elapsed) > 0 && std::floor(before * 8) != std::floor(holdTime * 8))
            changeSelectedMod(controls->get_UI_UP() ? -step : step);
    } else if (mouse->get_pressed() || mouse->get_justReleased()) drag(elapsed);
}

void ModsMenuState::navigateButtons() {
    const auto controls = get_controls();
    const auto toTop = [this] {
        curSelectedMod = 0;
        goToList();
    };
    if (controls->get_BACK()) return goToList();
    if (controls->get_ACCEPT()) {
        // The local copy holds the callback while it runs, even if the click ends this menu.
        if (const Function click = getButton()->onClick) click();
        return;
    }
    // Up and down run in a ring: top of the list, -1, -2 and the top again going up, the reverse
    // going down. Left from button 0 also arrives at -1.
    const bool up = controls->get_UI_UP_P(), down = controls->get_UI_DOWN_P(), right = controls->get_UI_RIGHT_P();
    if (curSelectedButton >= 0) {
        if (controls->get_UI_LEFT_P()) changeSelectedButton(-1);
        else if (right) changeSelectedButton(1);
    } else if (right) goToButton(0);
    else if (curSelectedButton == -2) {
        if (up) toTop();
        else if (down) changeSelectedButton(1);
    } else if (up) changeSelectedButton(-1);
    else if (down) toTop();
}

Ref<ModItem> ModsMenuState::rowUnderPointer(int except) const {
    // Looks at the five rows around centerMod. A carried row lies under the pointer itself, so
    // drag() excludes it to find the one beneath.
    for (int i = centerMod - 2; i <= centerMod + 2; ++i)
        if (const auto item = row(i); i != except && item && item->visible && FlxG::mouse->overlaps(item)) return item;
    return nullptr;
}

// Anywhere, it gives the list the focus; a button under the pointer keeps its own and acts.
void ModsMenuState::press() {
    // Gives the button back to the pointer. If the pointer is on it, the focus stays so that the
    // button's own update() can see the click.
    const auto release = [this] {
        hoveringOnMods = true;
        const auto button = getButton();
        button->ignoreCheck = false;
        if (!FlxG::mouse->overlaps(button)) button->set_onFocus(false);
    };
    if (const auto item = rowUnderPointer()) {
        release();
        // Keeps where the row was gripped, so that it doesn't jump to the pointer when the drag
        // begins.
        mouseOffsets->set(FlxG::mouse->get_x() - item->x, FlxG::mouse->get_y() - item->y);
        curSelectedMod = folders("all").indexOf(item->folder);
        changeSelectedMod();
    }
    release();
    // Must follow changeSelectedMod(), which sets the flag; otherwise this press could not start a
    // drag.
    gottaClickAgain = false;
}

void ModsMenuState::drop() {
    holdingMod = false;
    holdingElapsed = 0;
    updateItemPositions();
}

void ModsMenuState::drag(double elapsed) {
    const auto& mouse = FlxG::mouse;
    if (!mouse->get_pressed() || gottaClickAgain) {
        if (mouse->get_justReleased() && holdingMod) drop();
        return;
    }
    const auto held = row(curSelectedMod);
    if (!held) return;
    // Once carried, the row stays carried even if a quick move takes the pointer off it.
    holdingMod = holdingMod || (mouse->get_moved() && mouse->overlaps(held));
    if (!holdingMod) return;
    if (const auto other = rowUnderPointer(curSelectedMod))
        moveModToPosition({}, folders("all").indexOf(other->folder));
    else scrollWhileHolding(elapsed);
    // Comes last, so that the row ends up under the pointer after a move in the list.
    held->setPosition(mouse->get_x() - mouseOffsets->x, mouse->get_y() - mouseOffsets->y);
}

// Above or below the list the row goes on by itself, the faster the further away.
void ModsMenuState::scrollWhileHolding(double elapsed) {
    // One of these is positive when the pointer is outside the list. With a list from 100 to 600,
    // a pointer at 620 gives 20 below and a wait of 0.3 seconds per step; from 30 pixels on it is
    // the shortest, 0.2.
    const double above = bgList->y - FlxG::mouse->get_y(), below = -above - bgList->height;
    const double distance = std::max(above, below);
    if (distance <= 0) return;
    holdingElapsed += elapsed;
    if (holdingElapsed < std::clamp(0.5 - distance / 100, 0.2, 0.5)) return;
    holdingElapsed = 0;
    const int next = curSelectedMod + (above > 0 ? -1 : 1);
    // Limited here because moveModToPosition() wraps its position, and a row held past the top
    // would otherwise come out at the bottom. At the end the position stays the same and nothing
    // moves.
    moveModToPosition({}, std::clamp(next, 0, modsGroup->get_length() - 1));
}

} // namespace states
