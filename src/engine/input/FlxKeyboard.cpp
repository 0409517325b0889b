/*
 * Feeds key events into one shared button state and answers questions about keys by code or by
 * name. Presses and releases arrive through take, and the lists pressed, justPressed and
 * justReleased read the same state. A single table of names serves the lookups in both directions,
 * the constants of FlxKey and the lists' lookup by name.
 */
#include "engine/input/FlxKeyboard.hpp"

#include "core/TextTools.hpp"

namespace {
// Built from FOR_EACH_KEY like the enum, so a key added there is found here too. NONE and ANY are
// not in that macro and are put in front by hand.
constexpr NamedButton names[] = {{"NONE", FlxKey::NONE},
                                 {"ANY", FlxKey::ANY},
#define KEY(name, code, key) {#name, code},
                                 FOR_EACH_KEY(KEY)
#undef KEY
};
} // namespace

// Upper case is what makes "space" and "SPACE" equal, so the names in the table have to be upper
// case.
int FlxKey::fromString(const std::string& name) { return NamedButton::codeOf(names, toUpper(name)); }

Maybe<std::string> FlxKey::toString(int code) { return NamedButton::nameOf(names, code); }

// Unlike fromString, this passes the name on as written.
int FlxKeyList::codeOf(std::string_view name) const { return NamedButton::codeOf(names, name); }

bool FlxKeyboard::checkKeyArrayState(const List<int>& keys, int state) const {
    // A null list counts as no keys held.
    if (!keys) return false;
    for (const int key : keys)
        if (checkStatus(key, state)) return true;
    return false;
}

void FlxKeyboard::take(const platform::InputEvent& event) {
    using enum platform::InputEvent::Kind;
    // Set before the kind is looked at, so events that change no key update it as well.
    waited = event.waited;
    // Repeats sent while a key is held are dropped, or holding it would look like a series of new
    // presses.
    if (event.kind == KeyDown && !event.repeated) buttons->press(event.code);
    if (event.kind == KeyUp) buttons->release(event.code);
}

CLASS(FlxKey, "flixel.input.keyboard.FlxKey") {
    for (const auto& [name, code] : names) table.constant(name, code);
    STATICS(fromString, toString);
}
CLASS(FlxKeyList, "flixel.input.keyboard.FlxKeyList", Object) {}
CLASS(FlxKeyboard, "flixel.input.keyboard.FlxKeyboard", Object) {
    MEMBERS(pressed, justPressed, justReleased, checkStatus, checkKeyArrayState, firstJustPressed, firstJustReleased,
            suppressedKeys);
    METHOD(firstPressed, [](FlxKeyboard& self) { return self.buttons->first(FlxInputState::PRESSED); });
    METHOD(anyPressed, [](FlxKeyboard& self, const List<Value>& keys) { return self.pressed->hasAny(keys); });
    METHOD(anyJustPressed, [](FlxKeyboard& self, const List<Value>& keys) { return self.justPressed->hasAny(keys); });
    METHOD(anyJustReleased, [](FlxKeyboard& self, const List<Value>& keys) { return self.justReleased->hasAny(keys); });
}
