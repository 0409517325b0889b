/*
 * Answers whether an action is happening by asking its keys first and then its gamepad buttons,
 * and notes in controllerMode which of them last said yes. The public methods differ in the input
 * state they pass on. Those that start with _myGamepad take buttons instead of an action and leave
 * the keys out.
 */
#include "backend/Controls.hpp"

#include "engine/FlxG.hpp"

namespace backend {

bool Controls::justPressed(const std::string& action) { return ask(action, FlxInputState::JUST_PRESSED); }
bool Controls::pressed(const std::string& action) { return ask(action, FlxInputState::PRESSED); }
bool Controls::justReleased(const std::string& action) { return ask(action, FlxInputState::JUST_RELEASED); }

bool Controls::_myGamepadJustPressed(const List<int>& buttons) {
    return askGamepads(buttons, FlxInputState::JUST_PRESSED);
}
bool Controls::_myGamepadPressed(const List<int>& buttons) { return askGamepads(buttons, FlxInputState::PRESSED); }
bool Controls::_myGamepadJustReleased(const List<int>& buttons) {
    return askGamepads(buttons, FlxInputState::JUST_RELEASED);
}

// The order is behaviour: keys come first, and only a yes changes the mode.
bool Controls::ask(const std::string& action, int state) {
    // A matching key ends the search, so the keyboard wins when both devices are used at once.
    if (!FlxG::keys->checkKeyArrayState(keyboardBinds.get(action), state))
        return askGamepads(gamepadBinds.get(action), state);
    controllerMode = false;
    return true;
}

bool Controls::askGamepads(const List<int>& buttons, int state) {
    // No list means no buttons, and the mode stays as it was.
    if (!buttons) return false;
    // An assignment, not a comparison: it sets the mode and returns true in one go.
    for (const int button : buttons)
        if (FlxG::gamepads->anyHasState(button, state)) return controllerMode = true;
    return false;
}

} // namespace backend

CLASS(backend::Controls, "backend.Controls", Object) {
    STATICS(instance);
    MEMBERS(keyboardBinds, gamepadBinds, controllerMode, UI_UP_P, UI_DOWN_P, UI_LEFT_P, UI_RIGHT_P, NOTE_UP_P,
            NOTE_DOWN_P, NOTE_LEFT_P, NOTE_RIGHT_P, UI_UP, UI_DOWN, UI_LEFT, UI_RIGHT, NOTE_UP, NOTE_DOWN, NOTE_LEFT,
            NOTE_RIGHT, UI_UP_R, UI_DOWN_R, UI_LEFT_R, UI_RIGHT_R, NOTE_UP_R, NOTE_DOWN_R, NOTE_LEFT_R, NOTE_RIGHT_R,
            ACCEPT, BACK, PAUSE, RESET, justPressed, pressed, justReleased, _myGamepadJustPressed, _myGamepadPressed,
            _myGamepadJustReleased);
}
