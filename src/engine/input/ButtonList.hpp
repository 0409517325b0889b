#pragma once

#include "core/Class.hpp"

class FlxInputState {
public:
    static constexpr int JUST_PRESSED = 2, PRESSED = 1, RELEASED = 0, JUST_RELEASED = -1;
};

// Which keys or buttons are down, and what happened to them since the end of the last frame's update. A tap between two
// frames counts as just pressed, held and just released in the next one.
class Buttons {
public:
    static constexpr int NONE = -1, ANY = -2;

    void press(int code);
    void release(int code);
    void releaseAll();
    void forgetChanges(); // what is held stays held
    bool has(int code, int state) const;
    bool isDown(int code) const; // at this moment
    int first(int state) const;  // NONE when there is none

private:
    struct Button {
        int code;
        bool down = false, pressed = false, released = false;
        bool is(int state) const;
    };
    Button& at(int code);
    std::vector<Button> buttons; // in the order in which they were first used
};

// A button's name as scripts and settings know it, and the code that bindings keep.
struct NamedButton {
    std::string_view name;
    int code;

    static int codeOf(std::span<const NamedButton> buttons, std::string_view name); // NONE for an unknown one
    static Maybe<std::string> nameOf(std::span<const NamedButton> buttons, int code);
};

// All buttons that are in one state, each as a property by its name. C++ asks `justPressed->ENTER()`.
class ButtonList : public Object {
public:
    template <class List> static Ref<List> of(const std::shared_ptr<Buttons>& buttons, int state) {
        const auto list = make<List>();
        list->buttons = buttons;
        list->state = state;
        return list;
    }
    bool has(int code) const { return buttons->has(code, state); }
    bool hasAny(const List<Value>& wanted) const; // by codes or names
    bool ANY() const { return has(Buttons::ANY); }
    bool NONE() const { return false; }
    bool readOther(std::string_view name, Value& value) const override;

protected:
    virtual int codeOf(std::string_view name) const = 0; // -1 when it isn't one

private:
    std::shared_ptr<Buttons> buttons;
    int state = 0;
};
