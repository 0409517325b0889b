/*
 * Declares the key codes, the named lists of keys and the keyboard that owns their state. Events
 * go through take into buttons, and checkStatus, the first... queries and the three lists read
 * from there. forgetChanges ends the period in which a key counts as just pressed or just
 * released, so it has to come after the code that asks about that.
 */
#pragma once

#include "engine/input/ButtonList.hpp"
#include "platform/Codes.hpp"
#include "platform/Input.hpp"

// The codes of the keys, as bindings keep them.
class FlxKey {
public:
    enum Code {
        NONE = Buttons::NONE,
        ANY = Buttons::ANY,
// The same macro list makes the codes here, the methods of FlxKeyList and the table of names,
// which keeps the three in step.
#define KEY(name, code, key) name = code,
        FOR_EACH_KEY(KEY)
#undef KEY
    };
    static int fromString(const std::string& name); // in any case, -1 for an unknown one
    static Maybe<std::string> toString(int code);
};

class FlxKeyList : public ButtonList {
public:
#define KEY(name, code, key)                                                                                           \
    bool name() const { return has(code); }
    FOR_EACH_KEY(KEY)
#undef KEY

private:
    int codeOf(std::string_view name) const override;
};

class FlxKeyboard : public Object {
public:
    bool checkStatus(int key, int state) const { return buttons->has(key, state); }
    bool checkKeyArrayState(const List<int>& keys, int state) const;
    int firstJustPressed() const { return buttons->first(FlxInputState::JUST_PRESSED); }
    int firstJustReleased() const { return buttons->first(FlxInputState::JUST_RELEASED); }

    void take(const platform::InputEvent& event);
    void forgetChanges() {
        buttons->forgetChanges();
        // Reset as well, so that the wait of an old event isn't taken for that of a later one.
        waited = 0;
    }

    // Has to stay above the three lists: members are initialised in the order of declaration, and
    // the lists are made from this pointer.
    const std::shared_ptr<Buttons> buttons = std::make_shared<Buttons>();
    const Ref<FlxKeyList> pressed = ButtonList::of<FlxKeyList>(buttons, FlxInputState::PRESSED),
                          justPressed = ButtonList::of<FlxKeyList>(buttons, FlxInputState::JUST_PRESSED),
                          justReleased = ButtonList::of<FlxKeyList>(buttons, FlxInputState::JUST_RELEASED);
    List<int> suppressedKeys;
    double waited = 0; // seconds that the event being heard, of whatever device, had to wait for the last frame
};
