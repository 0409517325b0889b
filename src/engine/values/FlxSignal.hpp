#pragma once

#include "core/Class.hpp"

// Something that happens, and who wants to hear of it.
class FlxSignal : public Object {
public:
    void add(const Function& listener);
    void addOnce(const Function& listener); // only for the next time
    void remove(const Function& listener) {
        listeners.remove(listener);
        once.remove(listener);
    }
    void removeAll() {
        listeners.clear();
        once.clear();
    }
    bool has(const Function& listener) const { return listeners.contains(listener); }
    void dispatch(const Value& a = {}, const Value& b = {}, const Value& c = {}, const Value& d = {});
    void destroy() override { removeAll(); }

private:
    List<Function> listeners, once; // those of the second list are in the first, too
};
