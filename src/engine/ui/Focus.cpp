/*
 * Queues input events as they arrive and hands them to widgets when the listening screen is
 * updated. Pointer acts go to the widget found by look(), or to the one held since the press;
 * typed ones go to the widget with the focus. Handlers may open a window, move the focus or fetch
 * queued letters through holder(), so this state is checked again between acts.
 */
#include "engine/ui/Focus.hpp"

#include "engine/FlxG.hpp"
#include "engine/ui/FlxUIInputText.hpp"

using InputKind = platform::InputEvent::Kind;

bool Focus::Act::isTyped() const { return event.kind == InputKind::KeyDown || event.kind == InputKind::Text; }

void Focus::take(const platform::InputEvent& event) {
    if (Widget::count == 0 || event.kind == InputKind::KeyUp || event.kind >= InputKind::PadAdded) return;
    const auto moves = [](const platform::InputEvent& one) { return one.kind == InputKind::PointerMove; };
    // Only the last of several moves in a row is kept; a press or key between two moves keeps
    // both, so the order of acts stays true.
    if (moves(event) && !acts.empty() && moves(acts.back().event)) acts.pop_back();
    const Buttons& keys = *FlxG::keys->buttons;
    const bool isCommand = keys.isDown(FlxKey::CONTROL) && !keys.isDown(FlxKey::ALT); // both together type signs
    if (event.kind == InputKind::Text && isCommand) return; // some layouts send the letter, too
    // The modifiers are stored now, since they may have been released by the time of delivery.
    acts.push_back({event, keys.isDown(FlxKey::SHIFT), keys.isDown(FlxKey::CONTROL)});
}

Focus::Act Focus::next() {
    const Act act = acts.front();
    // The act leaves the queue before it is handled, so a handler that calls holder() cannot run
    // it twice. The queue must not be empty.
    acts.erase(acts.begin());
    return act;
}

void Focus::deliver(FlxState& screen) {
    const auto listens = [&] { return !window || window.get() == &screen; }; // until a click opens one
    if (!listens()) return;
    if (Widget::count == 0) return acts.clear();
    // If a click opens a window, the remaining acts stay queued for that window.
    while (!acts.empty() && listens()) {
        const Act act = next();
        act.isTyped() ? type(act) : point(screen, act);
    }
    // Widgets can move or vanish without any event, so what lies under the pointer is looked up
    // again.
    if (listens()) look(screen, FlxG::mouse->screenX, FlxG::mouse->screenY);
}

void Focus::type(const Act& act) {
    if (const auto widget = active.get()) widget->type(act.event, act.shift, act.control);
}

void Focus::look(FlxState& screen, double x, double y) {
    WidgetSearch search{x, y};
    FlxBasic::enclosing = nullptr;
    screen.findWidget(search);
    over = search.found;
    // While a widget is held its camera stays fixed, and drag places keep the same frame of
    // reference.
    if (!held) view = search.camera;
    if (!search.sawActive) give(nullptr);
}

void Focus::point(FlxState& screen, const Act& act) {
    const platform::InputEvent& event = act.event;
    if (event.kind == InputKind::Wheel) {
        if (const auto widget = over.get()) widget->wheel(int(event.y));
        return;
    }
    if (event.kind != InputKind::PointerMove && event.code != 0) return;
    look(screen, event.x, event.y);
    if (event.kind == InputKind::PointerDown) {
        held = over;
        // The old widget's leave() runs here, before the new one's press().
        if (active.get() != over.get()) give(nullptr);
    }
    const auto widget = held.get();
    const auto camera = view.get();
    // Cleared before click() runs; the local reference still leads to the widget.
    if (event.kind == InputKind::PointerUp) held = nullptr;
    if (!widget || !camera) return;
    const auto [x, y] = widget->placeOn(*camera, event.x, event.y);
    if (event.kind == InputKind::PointerDown) widget->press(x, y, act.shift);
    else if (event.kind == InputKind::PointerMove) widget->drag(x, y);
    else if (isOver(*widget)) widget->click(x, y);
}

void Focus::give(Widget* widget) {
    const auto before = active.get();
    if (before == widget) return;
    // Set before leave(), in which has() is therefore already false for the old widget.
    active = widget;
    if (before) before->leave();
}

bool Focus::has(const Widget& widget) { return active.get() == &widget; }
bool Focus::isOver(const Widget& widget) { return over.get() == &widget; }
bool Focus::isHeld(const Widget& widget) { return held.get() == &widget; }
bool Focus::isTyping() { return bool(active.get().as<FlxUIInputText>()); }
Ref<Widget> Focus::inHand() { return held ? held.get() : active.get(); }

// Delivers letters waiting at the front of the queue, but stops at the first pointer act, as that
// may move the focus. Returns who had the focus at the call, even if a letter has just ended it.
Ref<Widget> Focus::holder() {
    const auto widget = active.get();
    while (isTyping() && !acts.empty() && acts.front().isTyped()) type(next());
    return widget;
}
