/*
 * Gives the game's actions as yes or no questions, each getter asking for one fixed action name in
 * one input state. The names must match those in the binding maps of ClientPrefs. Asking isn't
 * free of effects: a yes also sets controllerMode, so the order in which callers ask can decide
 * its value.
 */
#pragma once

#include "backend/ClientPrefs.hpp"

namespace backend {

// Whether the player does something, by the name of the action, with keys or any gamepad. Remembers which of the two
// answered last.
class Controls : public Object {
public:
    // The one that scripts reach as a static; its maps are the preferences' maps, not copies.
    static inline Always<Controls> instance;

    // True when the key or button goes down, not while it is held.
    bool justPressed(const std::string& action);
    bool pressed(const std::string& action);
    bool justReleased(const std::string& action);
    // These take button codes directly, and a yes turns controllerMode on just as an action does.
    bool _myGamepadJustPressed(const List<int>& buttons);
    bool _myGamepadPressed(const List<int>& buttons);
    bool _myGamepadJustReleased(const List<int>& buttons);

    // With _P at the end a getter asks for the press, with _R for the release, and with neither
    // whether it is held.
    bool get_UI_UP_P() { return justPressed("ui_up"); }
    bool get_UI_DOWN_P() { return justPressed("ui_down"); }
    bool get_UI_LEFT_P() { return justPressed("ui_left"); }
    bool get_UI_RIGHT_P() { return justPressed("ui_right"); }
    bool get_NOTE_UP_P() { return justPressed("note_up"); }
    bool get_NOTE_DOWN_P() { return justPressed("note_down"); }
    bool get_NOTE_LEFT_P() { return justPressed("note_left"); }
    bool get_NOTE_RIGHT_P() { return justPressed("note_right"); }
    bool get_UI_UP() { return pressed("ui_up"); }
    bool get_UI_DOWN() { return pressed("ui_down"); }
    bool get_UI_LEFT() { return pressed("ui_left"); }
    bool get_UI_RIGHT() { return pressed("ui_right"); }
    bool get_NOTE_UP() { return pressed("note_up"); }
    bool get_NOTE_DOWN() { return pressed("note_down"); }
    bool get_NOTE_LEFT() { return pressed("note_left"); }
    bool get_NOTE_RIGHT() { return pressed("note_right"); }
    bool get_UI_UP_R() { return justReleased("ui_up"); }
    bool get_UI_DOWN_R() { return justReleased("ui_down"); }
    bool get_UI_LEFT_R() { return justReleased("ui_left"); }
    bool get_UI_RIGHT_R() { return justReleased("ui_right"); }
    bool get_NOTE_UP_R() { return justReleased("note_up"); }
    bool get_NOTE_DOWN_R() { return justReleased("note_down"); }
    bool get_NOTE_LEFT_R() { return justReleased("note_left"); }
    bool get_NOTE_RIGHT_R() { return justReleased("note_right"); }
    // These four have no ending, yet they ask for the press, so holding the key doesn't repeat
    // them.
    bool get_ACCEPT() { return justPressed("accept"); }
    bool get_BACK() { return justPressed("back"); }
    bool get_PAUSE() { return justPressed("pause"); }
    bool get_RESET() { return justPressed("reset"); }

    // The preferences' own maps, so every change of a binding counts at once.
    ClientPrefs::Bindings keyboardBinds = ClientPrefs::keyBinds, gamepadBinds = ClientPrefs::gamepadBinds;
    // A no leaves it alone, so it keeps its value while nothing is pressed.
    bool controllerMode = false;

private:
    bool ask(const std::string& action, int state);
    bool askGamepads(const List<int>& buttons, int state);
};

} // namespace backend
