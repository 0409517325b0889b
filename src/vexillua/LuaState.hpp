#pragma once

#include "core/Class.hpp"

struct lua_State;
struct lua_Debug;

namespace vexillua {

class BriskoLua;

// The Lua world of one script. It ends when its script and the last call into it have let go of it. Whatever the code
// in it does, an error comes back as text.
class LuaState : public Object {
public:
    struct Answer {
        Value value;
        Maybe<std::string> error;
    };

    ~LuaState() override;
    void construct(const Ref<BriskoLua>& script = {});

    Answer run(const std::string& code, const std::string& name);
    Answer get(const std::string& global);
    Answer set(const std::string& global, const Value& value);
    Answer call(const std::string& function, Arguments arguments); // nothing where there is no such function
    Answer call(int reference, Arguments arguments);
    void addCallback(const std::string& name); // the global by which Lua code reaches what Lua_helper has for it

    std::string place() const; // "file:12: " of the code that has called the game

    static LuaState& of(lua_State* lua);
    void forget(int reference); // of a function that nobody keeps any more

    Weak<BriskoLua> script;

private:
    // Runs this inside of a protected call. An error of Lua ends it past its destructors, so it should hold nothing.
    // Reading and writing a global still works where no further call does.
    template <class F> Maybe<std::string> enter(const F& code, bool isCall = true);
    static std::string getErrorMessage(lua_State* lua, int status);
    static void* allocate(void* state, void* block, size_t oldSize, size_t size);
    void interrupt();
    static int dispatch(lua_State* lua);
    int answer(lua_State* lua);

    lua_State* main = nullptr;
    lua_State* running = nullptr;                // the coroutine that has called the game, else `main`
    bool stopped = false;                        // for taking too much
    static inline LuaState* innermost = nullptr; // of those that run
    ptrdiff_t memory = 0;
    void* (*allocateRaw)(void*, void*, size_t, size_t) = nullptr;
    void* allocateData = nullptr;
};

} // namespace vexillua
