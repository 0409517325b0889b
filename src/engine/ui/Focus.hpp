#pragma once

#include "engine/screens/FlxCamera.hpp"
#include "platform/Input.hpp"

class FlxState;
class FlxUIInputText;
class Widget;

// Looks for the topmost widget at a place of the screen, in logical pixels.
struct WidgetSearch {
    double x, y;
    Widget* found = nullptr;
    FlxCamera* camera = nullptr; // on which it was found
    int layer = -1;
    bool sawActive = false; // the one with the focus is on show
};

// Tells the widgets what the player does: the pointer's acts to the topmost one under it, letters to the one that has
// the focus.
class Focus {
public:
    // Waits for the next update of the screen on top.
    static void take(const platform::InputEvent& event);
    static void deliver(FlxState& screen);
    // While there is one, it lies over the whole game, and its widgets alone hear anything.
    static inline Weak<FlxState> window;

    // A field that has the keyboard, or a drop-down with an open list. Only a click or the program moves the focus.
    static void give(Widget* widget);
    static bool has(const Widget& widget);
    // Who has it, or null. What was typed before this call is in the text of a field.
    static Ref<Widget> holder();
    static bool isTyping();
    // What the player holds down or else has given the keyboard to, or null.
    static Ref<Widget> inHand();

    static bool isOver(const Widget& widget);
    static bool isHeld(const Widget& widget);
    static Ref<FlxCamera> camera() { return view.get(); } // which shows the widget under the pointer, or the one held

private:
    struct Act {
        platform::InputEvent event;
        bool shift, control;
        bool isTyped() const;
    };
    static Act next();
    static void type(const Act& act);
    static void point(FlxState& screen, const Act& act);
    static void look(FlxState& screen, double x, double y);

    static inline std::vector<Act> acts;
    static inline Weak<Widget> active, over, held;
    static inline Weak<FlxCamera> view;
};
