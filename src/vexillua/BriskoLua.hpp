#pragma once

#include "core/Class.hpp"

namespace vexillua {

// A running Lua script. It enters the play state's list by itself.
class BriskoLua : public Object {
public:
    void construct(const std::string& file = "");

    // The continue marker where there is no such function or nothing comes back.
    virtual Value call(const std::string& function, const List<Value>& arguments);
    virtual void set(const std::string& variable, const Value& value);
    void stop() { closed = true; }

    static void luaTrace(const std::string& /*text*/, bool /*ignoreCheck*/ = false, bool /*deprecated*/ = false,
                         Or<int, -1> /*color*/ = {}) {}

    std::string scriptName; // the path it was started with
    bool closed = false;

    static inline Map<Function> customFunctions; // that other scripts offer to all of them
};

} // namespace vexillua
