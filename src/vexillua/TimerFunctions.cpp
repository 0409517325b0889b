/*
 * Runs timers for scripts and tells them the state of the mouse buttons. runTimer keeps a timer
 * under its tag in the song's modchartTimers, after cancelling the one that had it, and each round
 * calls onTimerCompleted until the last one frees the tag. The mouse calls share button, which
 * picks one of three FlxMouse states by name.
 */
#include "engine/FlxG.hpp"
#include "engine/time/FlxTimer.hpp"
#include "states/PlayState.hpp"
#include "vexillua/Callbacks.hpp"
#include "vexillua/LuaUtils.hpp"

namespace vexillua {

using states::PlayState;

namespace {
void runTimer(const std::string& tag, Or<double, 1.0> time, Or<int, 1> loops) {
    LuaUtils::cancelTimer(tag);
    const auto tell = [tag](const Ref<FlxTimer>& timer) {
        const Ref<PlayState> song = PlayState::instance;
        // Freed before the scripts are told, so a timer that they start under the same tag keeps
        // its entry. With 3 loops the tag stays for two rounds and goes in the third.
        if (timer->finished) song->modchartTimers.remove(tag);
        song->callOnLuas("onTimerCompleted", {tag, *timer->loops, timer->get_loopsLeft()});
    };
    PlayState::instance->modchartTimers.set(tag, make<FlxTimer>()->start(time, tell, loops));
}

using State = bool (FlxMouse::*)() const;
Function button(State left, State middle, State right) {
    return [=](const std::string& name) {
        // An empty or unknown name means the left button. The mouse is read at each call, not when
        // the callbacks are made.
        const State state = name == "middle" ? middle : name == "right" ? right : left;
        return (*FlxG::mouse.*state)();
    };
}
} // namespace

Callbacks timerFunctions() {
    return {
        {"runTimer", "tag, time = 1, loops = 1",
         "Waits so many seconds, once or more often, 0 without end. onTimerCompleted(tag, loops, loopsLeft) tells of "
         "each time.",
         runTimer},
        {"cancelTimer", "tag", "Stops a timer. Nothing tells of it.", LuaUtils::cancelTimer},
        {"mouseClicked", "button = \"left\"", "Whether \"left\", \"middle\" or \"right\" went down in this frame.",
         button(&FlxMouse::get_justPressed, &FlxMouse::get_justPressedMiddle, &FlxMouse::get_justPressedRight)},
        {"mousePressed", "button = \"left\"", "Whether the button is down.",
         button(&FlxMouse::get_pressed, &FlxMouse::get_pressedMiddle, &FlxMouse::get_pressedRight)},
        {"mouseReleased", "button = \"left\"", "Whether the button went up in this frame.",
         button(&FlxMouse::get_justReleased, &FlxMouse::get_justReleasedMiddle, &FlxMouse::get_justReleasedRight)},
    };
}

} // namespace vexillua
