/*
 * Keeps listeners by event type and calls them in the order in which they were added.
 */
#include "engine/window/EventDispatcher.hpp"

void EventDispatcher::addEventListener(const std::string& type, const Function& listener) {
    if (!listener) return;
    auto& heard = listeners[type];
    if (std::ranges::find(heard, listener) == heard.end()) heard.push_back(listener);
}

void EventDispatcher::removeEventListener(const std::string& type, const Function& listener) {
    const auto heard = listeners.find(type);
    if (heard == listeners.end()) return;
    std::erase(heard->second, listener);
    // hasListener asks only whether the type is there, so an empty list must not stay behind.
    if (heard->second.empty()) listeners.erase(heard);
}

// Listeners may come and go meanwhile.
void EventDispatcher::dispatchEvent(const Ref<Event>& event) {
    const auto heard = listeners.find(event->type);
    if (heard == listeners.end()) return;
    // Looping over a copy stays valid when a listener changes the list; one that is removed during
    // the round still hears this event.
    for (const Function& listener : std::vector(heard->second)) listener(event);
}

CLASS(Event, "openfl.events.Event", Object) { MEMBERS(type, milliseconds); }
CLASS(KeyboardEvent, "openfl.events.KeyboardEvent", Event) { MEMBERS(keyCode); }
CLASS(EventDispatcher, "openfl.events.EventDispatcher", Object) {
    MEMBERS(addEventListener, removeEventListener, dispatchEvent);
}
ALSO_CLASS(EventDispatcher, "EventDispatcher")
