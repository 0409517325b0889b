#include "engine/values/FlxSignal.hpp"

void FlxSignal::add(const Function& listener) {
    if (listener && !listeners.contains(listener)) listeners.push(listener);
}

void FlxSignal::addOnce(const Function& listener) {
    add(listener);
    once.push(listener);
}

// Listeners may come and go meanwhile: this round is for those who were there.
void FlxSignal::dispatch(const Value& a, const Value& b, const Value& c, const Value& d) {
    if (listeners.empty()) return;
    const Value arguments[] = {a, b, c, d};
    const std::vector<Value> now = listeners.data->items;
    for (const Function& listener : once) listeners.remove(listener);
    once.clear();
    for (const Value& listener : now) listener.invoke(arguments);
}

CLASS(FlxSignal, "flixel.util.FlxSignal", Object) { MEMBERS(add, addOnce, remove, removeAll, has, dispatch); }
