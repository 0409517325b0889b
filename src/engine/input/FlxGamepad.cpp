/*
 * Turns the platform's events into the state of each gamepad, kept in a list by the pad's number.
 * The manager adds and removes pads and hands the other events to the pad concerned, which also
 * makes digital buttons out of its sticks and triggers. Button changes from events go through set,
 * which updates the shared Buttons and then tells the listeners of buttonChanged. The manager also
 * follows which pad was used last.
 */
#include "engine/input/FlxGamepad.hpp"

#include "core/TextTools.hpp"
#include "engine/FlxG.hpp"

#include <cmath>

namespace {
// One table serves both directions of the lookup and the constants that scripts see.
constexpr NamedButton names[] = {{"NONE", FlxGamepadInputID::NONE},
                                 {"ANY", FlxGamepadInputID::ANY},
#define BUTTON(name, code, button) {#name, code},
                                 FOR_EACH_PAD_BUTTON(BUTTON)
#undef BUTTON
};

constexpr double deadZone = 0.15;
constexpr double directionAt = 0.5; // from there on a stick or trigger also counts as a pressed button
} // namespace

int FlxGamepadInputID::fromString(const std::string& name) { return NamedButton::codeOf(names, toUpper(name)); }

Maybe<std::string> FlxGamepadInputID::toString(int id) { return NamedButton::nameOf(names, id); }

int FlxGamepadButtonList::codeOf(std::string_view name) const { return NamedButton::codeOf(names, name); }

FlxGamepad::Axis FlxGamepad::axis(int stick) const {
    return stick == FlxGamepadInputID::LEFT_ANALOG_STICK    ? left
           : stick == FlxGamepadInputID::RIGHT_ANALOG_STICK ? right
                                                            : Axis();
}

void FlxGamepad::take(const platform::InputEvent& event) {
    using enum platform::InputEvent::Kind;
    using ID = FlxGamepadInputID;
    if (event.kind == PadDown) set(event.code, true);
    if (event.kind == PadUp) set(event.code, false);
    if (event.kind != PadAxis) return;
    const bool isLeft = event.code == ID::LEFT_ANALOG_STICK || event.code == ID::LEFT_TRIGGER;
    // A trigger sets two codes, its own and that of its button, so bindings to either work.
    if (event.code == ID::LEFT_TRIGGER || event.code == ID::RIGHT_TRIGGER) {
        set(event.code, event.x >= directionAt);
        set(isLeft ? ID::LEFT_TRIGGER_BUTTON : ID::RIGHT_TRIGGER_BUTTON, event.x >= directionAt);
        return;
    }
    // Small values become 0 so that a stick at rest gives no drift: 0.1 is dropped, while 0.2
    // stays 0.2 and isn't stretched.
    const auto settled = [](double value) { return std::abs(value) < deadZone ? 0 : value; };
    (isLeft ? left : right) = {settled(event.x), settled(event.y)};
    // Counts on the four codes of a stick following each other in this order. Up is negative y.
    const int up = isLeft ? ID::LEFT_STICK_DIGITAL_UP : ID::RIGHT_STICK_DIGITAL_UP; // then right, down, left
    set(up, event.y <= -directionAt);
    set(up + 1, event.x >= directionAt);
    set(up + 2, event.y >= directionAt);
    set(up + 3, event.x <= -directionAt);
}

void FlxGamepad::set(int code, bool down) {
    // A moving stick sends many events that leave its directions as they were; without this each
    // would reach the listeners.
    if (buttons->isDown(code) == down) return;
    // Comes before the dispatch, so listeners that ask the pad already see the new state.
    down ? buttons->press(code) : buttons->release(code);
    FlxG::gamepads->buttonChanged->dispatch(code, down);
}

bool FlxGamepad::anyInput() const {
    // Comparing with 0 is enough, as take has already flattened what lies in the dead zone.
    return pressed->ANY() || left.x != 0 || left.y != 0 || right.x != 0 || right.y != 0;
}

List<Ref<FlxGamepad>> FlxGamepadManager::get_active() const {
    List<Ref<FlxGamepad>> connected;
    for (const auto& pad : list)
        if (pad) connected.push(pad);
    return connected;
}

bool FlxGamepadManager::anyHasState(int id, int state) const {
    for (const auto& pad : list)
        if (pad && pad->buttons->has(id, state)) return true;
    return false;
}

bool FlxGamepadManager::anyInput() const {
    for (const auto& pad : list)
        if (pad && pad->anyInput()) return true;
    return false;
}

void FlxGamepadManager::take(const platform::InputEvent& event) {
    using enum platform::InputEvent::Kind;
    // Relies on the order of the kinds: those before PadAdded don't concern gamepads.
    if (event.kind < PadAdded) return;
    const size_t id = size_t(event.pad);
    if (event.kind == PadAdded) {
        const auto pad = make<FlxGamepad>();
        pad->id = event.pad;
        pad->model = event.text == "PS4"      ? FlxGamepadModel::PS4
                     : event.text == "XINPUT" ? FlxGamepadModel::XINPUT
                                              : FlxGamepadModel::UNKNOWN;
        // A new pad goes on to the last line below, where it becomes the last used one if there
        // was none. Its own take ignores this event.
        list.set(id, pad);
    }
    const Ref<FlxGamepad> pad = list[id];
    if (!pad) return;
    if (event.kind == PadRemoved) {
        // Whoever still holds the pad or one of its lists must not see buttons held forever.
        // Releasing marks them as just released, so the changes are forgotten after it. Listeners
        // hear nothing of this, as it goes past set.
        pad->buttons->releaseAll();
        pad->buttons->forgetChanges();
        // Emptied before get_firstActive is asked, so that the pad just removed can't be its
        // answer.
        list.set(id, nullptr);
        if (last == pad) {
            last = get_firstActive();
            lost = true;
        }
        return;
    }
    pad->take(event);
    // A pad takes over only while something on it is held or tilted; letting go of its last button
    // doesn't make it the last used one.
    if (!last || pad->anyInput()) last = pad;
}

void FlxGamepadManager::forgetChanges() {
    // The loss of the pad in use is news until this runs, just like the changes of the buttons.
    lost = false;
    for (const auto& pad : list)
        if (pad) pad->buttons->forgetChanges();
}

ENUM(FlxGamepadModel, "flixel.input.gamepad.FlxGamepadModel", PS4, XINPUT, UNKNOWN)
CLASS(FlxGamepadInputID, "flixel.input.gamepad.FlxGamepadInputID") {
    for (const auto& [name, code] : names) table.constant(name, code);
    STATICS(fromString, toString);
}
CLASS(FlxGamepadButtonList, "flixel.input.gamepad.lists.FlxGamepadButtonList", Object) {}
CLASS(FlxGamepad, "flixel.input.gamepad.FlxGamepad", Object) {
    MEMBERS(id, model, pressed, justPressed, justReleased, firstJustPressed, firstJustReleased, getXAxis, getYAxis);
    METHOD(checkStatus, [](FlxGamepad& self, int id, int state) { return self.buttons->has(id, state); });
    METHOD(anyPressed, [](FlxGamepad& self, const List<Value>& ids) { return self.pressed->hasAny(ids); });
    METHOD(anyJustPressed, [](FlxGamepad& self, const List<Value>& ids) { return self.justPressed->hasAny(ids); });
    METHOD(anyJustReleased, [](FlxGamepad& self, const List<Value>& ids) { return self.justReleased->hasAny(ids); });
}
CLASS(FlxGamepadManager, "flixel.input.gamepad.FlxGamepadManager", Object) {
    MEMBERS(list, active, firstActive, lastActive, anyHasState, anyInput);
    GETTER(numActiveGamepads, [](FlxGamepadManager& self) { return int(self.get_active().size()); });
    METHOD(getByID, [](FlxGamepadManager& self, int id) { return self.list[size_t(id)]; });
    METHOD(anyPressed, [](FlxGamepadManager& self, int id) { return self.anyHasState(id, FlxInputState::PRESSED); });
    METHOD(anyJustPressed,
           [](FlxGamepadManager& self, int id) { return self.anyHasState(id, FlxInputState::JUST_PRESSED); });
    METHOD(anyJustReleased,
           [](FlxGamepadManager& self, int id) { return self.anyHasState(id, FlxInputState::JUST_RELEASED); });
}
