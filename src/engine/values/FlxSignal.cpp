#include "engine/values/FlxSignal.hpp"

#include "core/Trace.hpp"

void FlxSignal::add(const Function& listener) {
    constexpr size_t most = 1000; // each of them may add another in every frame
    if (!listener || listeners.size() == most || listeners.contains(listener)) return;
    listeners.push(listener);
    if (listeners.size() == most)
        trace("1000 functions listen to one signal, and no more will: is one added in every frame?");
}

void FlxSignal::addOnce(const Function& listener) {
    if (listeners.contains(listener)) return; // for good, perhaps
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
