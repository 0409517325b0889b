/*
 * Defines events and the objects that send them: an event carries its type, and dispatchEvent uses
 * that to choose the listeners.
 */
#pragma once

#include "core/Class.hpp"

#include <map>

class Event : public Object {
public:
    void construct(const std::string& name = "") { type = name; }

    std::string type;
    double milliseconds = 0; // since the last frame, of "enterFrame"
};

class KeyboardEvent : public Event {
public:
    void construct(const std::string& name = "", int code = 0) {
        Event::construct(name);
        keyCode = code;
    }

    int keyCode = 0;
};

class EventDispatcher : public Object {
public:
    void addEventListener(const std::string& type, const Function& listener);
    void removeEventListener(const std::string& type, const Function& listener);
    void dispatchEvent(const Ref<Event>& event);
    bool hasListener(const std::string& type) const { return listeners.contains(type); }
    // The list is emptied first and its functions are released afterwards, so whatever their
    // release sets off finds no listeners here.
    void destroy() override { const auto last = std::exchange(listeners, {}); } // they may hold this object

private:
    // No type is kept with an empty list.
    std::map<std::string, std::vector<Function>> listeners;
};
