#pragma once

#include "engine/input/ButtonList.hpp"
#include "engine/values/FlxSignal.hpp"
#include "platform/Codes.hpp"
#include "platform/Input.hpp"

enum class FlxGamepadModel { PS4, XINPUT, UNKNOWN };

// The numbers of a pad's buttons, as bindings keep them.
class FlxGamepadInputID {
public:
    enum Code {
        NONE = Buttons::NONE,
        ANY = Buttons::ANY,
#define BUTTON(name, code, button) name = code,
        FOR_EACH_PAD_BUTTON(BUTTON)
#undef BUTTON
    };
    static int fromString(const std::string& name); // in any case, -1 for an unknown one
    static Maybe<std::string> toString(int id);
};

class FlxGamepadButtonList : public ButtonList {
public:
#define BUTTON(name, code, button)                                                                                     \
    bool name() const { return has(code); }
    FOR_EACH_PAD_BUTTON(BUTTON)
#undef BUTTON

private:
    int codeOf(std::string_view name) const override;
};

class FlxGamepad : public Object {
public:
    int firstJustPressed() const { return buttons->first(FlxInputState::JUST_PRESSED); }
    int firstJustReleased() const { return buttons->first(FlxInputState::JUST_RELEASED); }
    double getXAxis(int stick) const { return axis(stick).x; }
    double getYAxis(int stick) const { return axis(stick).y; }

    void take(const platform::InputEvent& event);
    bool anyInput() const; // a button is held or a stick is off centre

    int id = 0;
    FlxGamepadModel model = FlxGamepadModel::UNKNOWN;
    const std::shared_ptr<Buttons> buttons = std::make_shared<Buttons>();
    const Ref<FlxGamepadButtonList> pressed = ButtonList::of<FlxGamepadButtonList>(buttons, FlxInputState::PRESSED),
                                    justPressed =
                                        ButtonList::of<FlxGamepadButtonList>(buttons, FlxInputState::JUST_PRESSED),
                                    justReleased =
                                        ButtonList::of<FlxGamepadButtonList>(buttons, FlxInputState::JUST_RELEASED);

private:
    struct Axis {
        double x = 0, y = 0;
    };
    Axis axis(int stick) const;
    void set(int code, bool down);
    Axis left, right;
};

class FlxGamepadManager : public Object {
public:
    List<Ref<FlxGamepad>> get_active() const; // those connected, in order
    Ref<FlxGamepad> get_firstActive() const { return get_active()[0]; }
    Ref<FlxGamepad> get_lastActive() const { return last; }
    bool anyHasState(int id, int state) const;
    bool anyInput() const;

    void take(const platform::InputEvent& event);
    void forgetChanges();

    List<Ref<FlxGamepad>> list; // by id, with gaps
    bool lost = false;          // the one used last was unplugged since the last frame
    // Called with a button's number and whether it went down, the moment it does.
    const Ref<FlxSignal> buttonChanged = make<FlxSignal>();

private:
    Ref<FlxGamepad> last; // the one used last
};
