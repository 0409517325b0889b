/*
 * Builds the table of functions by which scripts ask about keyboard, gamepads and bound actions.
 * Small makers each take what sets one entry apart, such as a list's name, a state or a method,
 * and return the function that does the asking. Devices are looked up at each call, so an entry
 * holds no state of its own. The presets of the Haxe syntax take this table over whole.
 */
#include "backend/Controls.hpp"
#include "core/TextTools.hpp"
#include "engine/FlxG.hpp"
#include "vexillua/Callbacks.hpp"

namespace vexillua {

namespace {
// A key by its name in one of the keyboard's lists; null for a name that isn't a key.
Function key(const char* list) {
    // Reads the field by name, first the list and then the key. The list is kept as a bare
    // pointer, so it has to be text that lasts, like the literals in the table below.
    return [list](const std::string& name) { return Value(FlxG::keys).get(list).get(name); };
}

// The state is one of the FlxInputState constants, and the button's name becomes an id anew at
// each call.
Function anyGamepad(int state) {
    return [state](const std::string& name) {
        return FlxG::gamepads->anyHasState(FlxGamepadInputID::fromString(name), state);
    };
}

Function gamepad(const char* list) {
    return [list](int id, const std::string& name) {
        const auto pad = FlxG::gamepads->list[size_t(id)];
        // The comparison makes a plain false of a button name that yields null, and a missing
        // gamepad gives false as well.
        return pad && Value(pad).get(list).get(name) == Value(true);
    };
}

// Takes the method for one axis, so X and Y share this code. A missing gamepad counts as a stick
// at rest, 0, and without a second argument the left stick is asked.
Function stick(double (FlxGamepad::*axis)(int) const) {
    return [axis](int id, Or<bool, true> left) {
        const auto pad = FlxG::gamepads->list[size_t(id)];
        const int side = left ? FlxGamepadInputID::LEFT_ANALOG_STICK : FlxGamepadInputID::RIGHT_ANALOG_STICK;
        return pad ? (*pad.*axis)(side) : 0;
    };
}

// What the player does: "accept", "back", …; "left", "down", "up" and "right" are the keys for notes.
Function action(bool (backend::Controls::*ask)(const std::string&)) {
    return [ask](const std::string& name) {
        std::string wanted = toLower(name);
        // The four directions get the prefix of the note bindings: "Left" becomes "left" and then
        // "note_left", while "ACCEPT" only becomes "accept".
        if (wanted == "left" || wanted == "down" || wanted == "up" || wanted == "right") wanted = "note_" + wanted;
        return (*backend::Controls::instance.*ask)(wanted);
    };
}
} // namespace

// Each call makes a new list, which the caller owns and may extend.
Callbacks inputFunctions() {
    using backend::Controls;
    return {
        {"keyboardJustPressed", "key", "Whether the key went down in this frame: \"SPACE\", \"A\", \"F1\".",
         key("justPressed")},
        {"keyboardPressed", "key", "Whether the key is held.", key("pressed")},
        {"keyboardReleased", "key", "Whether the key went up in this frame.", key("justReleased")},
        {"anyGamepadJustPressed", "button",
         "Whether the button of any gamepad went down in this frame: \"A\", \"START\".",
         anyGamepad(FlxInputState::JUST_PRESSED)},
        {"anyGamepadPressed", "button", "Whether it is held on any gamepad.", anyGamepad(FlxInputState::PRESSED)},
        {"anyGamepadReleased", "button", "Whether it went up in this frame.", anyGamepad(FlxInputState::JUST_RELEASED)},
        {"gamepadAnalogX", "id, leftStick = true", "How far a stick leans to the right, from -1 to 1.",
         stick(&FlxGamepad::getXAxis)},
        {"gamepadAnalogY", "id, leftStick = true", "How far a stick leans down, from -1 to 1.",
         stick(&FlxGamepad::getYAxis)},
        {"gamepadJustPressed", "id, button", "Whether the button of this gamepad went down in this frame.",
         gamepad("justPressed")},
        {"gamepadPressed", "id, button", "Whether it is held.", gamepad("pressed")},
        {"gamepadReleased", "id, button", "Whether it went up in this frame.", gamepad("justReleased")},
        {"keyJustPressed", "action",
         "Whether the player just pressed what is bound to \"left\", \"down\", \"up\", \"right\", \"accept\", "
         "\"back\", \"pause\"…",
         action(&Controls::justPressed)},
        {"keyPressed", "action", "Whether it is held.", action(&Controls::pressed)},
        {"keyReleased", "action", "Whether it was let go in this frame.", action(&Controls::justReleased)},
    };
}

} // namespace vexillua
