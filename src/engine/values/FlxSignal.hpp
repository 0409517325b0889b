#pragma once

#include "core/Class.hpp"

// Something that happens, and who wants to hear of it.
class FlxSignal : public Object {
public:
    void add(const Function& listener);
    void remove(const Function& listener) { listeners.remove(listener); }
    void dispatch(const Value& a = {}, const Value& b = {}, const Value& c = {}, const Value& d = {});
    void destroy() override { listeners.clear(); }

private:
    List<Function> listeners;
};
