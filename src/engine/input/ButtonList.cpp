/*
 * Remembers for each button whether it is down and whether it went down or up since forgetChanges
 * last ran, and answers by code, state or name. forgetChanges belongs after whatever reads a
 * frame's changes: left out, a press would count as new again and again. A ButtonList is a view of
 * shared Buttons with one fixed state, so it holds no button states itself.
 */
#include "engine/input/ButtonList.hpp"

#include "core/TextTools.hpp"

// Adding a button may move the others, so the reference is only good until the next call with a
// new code.
Buttons::Button& Buttons::at(int code) {
    const auto found = std::ranges::find(buttons, code, &Button::code);
    return found != buttons.end() ? *found : buttons.emplace_back(Button{code});
}

void Buttons::press(int code) {
    Button& button = at(code);
    // Pressing what is already down changes nothing, so a repeating key counts as just pressed
    // once.
    if (!std::exchange(button.down, true)) button.pressed = true;
}

void Buttons::release(int code) {
    Button& button = at(code);
    if (std::exchange(button.down, false)) button.released = true;
}

void Buttons::releaseAll() {
    for (Button& button : buttons) release(button.code);
}

void Buttons::forgetChanges() {
    for (Button& button : buttons) button.pressed = button.released = false;
}

bool Buttons::Button::is(int state) const {
    switch (state) {
    case FlxInputState::JUST_PRESSED:
        return pressed;
    case FlxInputState::PRESSED:
        return down || pressed;
    case FlxInputState::RELEASED:
        return !down || released;
    case FlxInputState::JUST_RELEASED:
        return released;
    default:
        return false;
    }
}

bool Buttons::has(int code, int state) const {
    if (code == ANY) return first(state) != NONE;
    if (code == NONE) return false;
    const auto found = std::ranges::find(buttons, code, &Button::code);
    // A button that was never used has no entry and is judged as one that is up: RELEASED is true,
    // the other states are false.
    return (found == buttons.end() ? Button{code} : *found).is(state);
}

bool Buttons::isDown(int code) const {
    const auto found = std::ranges::find(buttons, code, &Button::code);
    return found != buttons.end() && found->down;
}

int Buttons::first(int state) const {
    const auto found = std::ranges::find_if(buttons, [&](const Button& button) { return button.is(state); });
    return found == buttons.end() ? NONE : found->code;
}

int NamedButton::codeOf(std::span<const NamedButton> buttons, std::string_view name) {
    const auto found = std::ranges::find(buttons, name, &NamedButton::name);
    return found == buttons.end() ? Buttons::NONE : found->code;
}

Maybe<std::string> NamedButton::nameOf(std::span<const NamedButton> buttons, int code) {
    const auto found = std::ranges::find(buttons, code, &NamedButton::code);
    return found == buttons.end() ? Maybe<std::string>() : std::string(found->name);
}

bool ButtonList::hasAny(const List<Value>& wanted) const {
    return wanted && std::ranges::any_of(wanted.data->items, [this](const Value& one) {
               // Names are found in capitals or not. An unknown one becomes -1, which is NONE and
               // never in any state.
               return has(one.isString() ? codeOf(toUpper(one.asString())) : one.to<int>());
           });
}

bool ButtonList::readOther(std::string_view name, Value& value) const {
    // These two come before codeOf, since a list's own names may include them, as those of
    // gamepads do.
    if (name == "ANY") value = ANY();
    else if (name == "NONE") value = false;
    else if (const int code = codeOf(name); code >= 0) value = has(code);
    else return false;
    return true;
}

CLASS(FlxInputState, "flixel.input.FlxInputState") { STATICS(JUST_PRESSED, PRESSED, RELEASED, JUST_RELEASED); }
