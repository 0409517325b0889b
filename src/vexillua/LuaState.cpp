/*
 * Hosts the Lua world of one script: compiles and calls its code, reads and writes its globals,
 * and lets it call functions of the game. Every way in from the game that can fail goes through
 * `enter`, which makes a protected call and turns an error into text. The way back is `dispatch`,
 * which stands behind each callback and lets `answer` find the game's function by name. `running`
 * and `innermost` are swapped on the way in and put back on the way out, so scripts and game can
 * call each other in turn. Time is limited through Budget and a hook, memory through `allocate`.
 */
#include "vexillua/LuaState.hpp"

#include "core/Files.hpp"
#include "core/Stack.hpp"
#include "core/TextTools.hpp"
#include "core/Trace.hpp"
#include "interpreter/Budget.hpp"
#include "interpreter/Host.hpp"
#include "vexillua/BriskoLua.hpp"
#include "vexillua/LuaPatterns.hpp"
#include "vexillua/LuaPrelude.hpp"
#include "vexillua/LuaUtils.hpp"
#include "vexillua/LuaValues.hpp"
#include "vexillua/Lua_helper.hpp"

#include <filesystem>
#include <lua.hpp>

namespace vexillua {

namespace {
using interpreter::Budget;

char registryKey; // its address is the key of the LuaState

// Passes errors of C++ on to Lua, once all that stands on the stack is gone.
template <class F> int guarded(lua_State* lua, const char* prefix, const F& code) {
    try {
        return code();
    } catch (const std::exception& error) {
        // Level 1 is the code that called this C function, so the script's own line comes first:
        // "file:12: ", then the prefix, then the message.
        luaL_where(lua, 1);
        lua_pushstring(lua, prefix);
        lua_pushstring(lua, error.what());
        lua_concat(lua, 3);
    }
    return lua_error(lua);
}

// Calls its upvalue, unless calls within calls have filled the stack.
int callGuarded(lua_State* lua) {
    guarded(lua, "", [] { return checkStack(), 0; });
    lua_pushvalue(lua, lua_upvalueindex(1));
    // The function has to lie beneath its arguments. With 3 arguments the stack is now 4 high, so
    // the call gets 4 - 1 = 3. It removes all of them, and what the stack holds afterwards are the
    // results.
    lua_insert(lua, 1);
    lua_call(lua, lua_gettop(lua) - 1, LUA_MULTRET);
    return lua_gettop(lua);
}

int guard(lua_State* lua) {
    lua_pushcclosure(lua, callGuarded, 1);
    return 1;
}

int inside(lua_State* lua) {
    return guarded(lua, "", [lua] {
        const std::string path = luaL_checkstring(lua, 1);
        const Ref<BriskoLua> outer = std::exchange(BriskoLua::caller, LuaState::of(lua).script.get());
        const auto plain = files::reachable(path);
        BriskoLua::caller = outer;
        // A file that doesn't exist yet keeps its plain path, so that a script can create it. What
        // exists but is no file, such as a folder, is refused below.
        const std::string file = plain ? files::find(*plain).value_or(*plain) : "";
        files::forget(); // it may be made, renamed or removed next
        if (plain && (files::isFile(file) || !std::filesystem::exists(file)))
            return lua_pushstring(lua, file.c_str()), 1;
        lua_pushnil(lua);
        lua_pushstring(lua, (path + ": Scripts only reach files in assets/ and mods/").c_str());
        return 2;
    });
}

void pushAll(lua_State* lua, Arguments arguments) {
    // One slot for each argument and a few more to work with. This throws inside of `enter`, where
    // `guarded` makes a Lua error of it.
    if (!lua_checkstack(lua, int(arguments.size()) + 4)) throw Error("Too many arguments");
    for (const Value& argument : arguments) toLua(lua, argument);
}
} // namespace

// The compiler of LuaJIT is off: compiled loops run no hook, so nothing would stop them. Without a hook Lua runs
// faster, so it only gets one when it has to end.
void LuaState::construct(const Ref<BriskoLua>& owner) {
    script = owner;
    main = running = luaL_newstate();
    if (!main) throw Error("Not enough memory for a script");
    // Lua's own allocator does the real work for `allocate`, so it has to be known before that
    // takes over. Blocks from before the change were never counted, which is why `memory` is
    // signed: freeing them can take it below zero.
    allocateRaw = lua_getallocf(main, &allocateData);
    lua_setallocf(main, allocate, this);
    const auto error = enter([this](lua_State* lua) {
        luaL_openlibs(lua);
        luaJIT_setmode(lua, 0, LUAJIT_MODE_ENGINE | LUAJIT_MODE_OFF);
        lua_pushlightuserdata(lua, &registryKey);
        lua_pushlightuserdata(lua, this);
        lua_rawset(lua, LUA_REGISTRYINDEX);
        if (luaL_loadstring(lua, luaPrelude)) lua_error(lua);
        lua_pushcfunction(lua, guard);
        lua_pushcfunction(lua, inside);
        lua_pushcfunction(lua, [](lua_State* lua) { return guarded(lua, "", [lua] { return searchPattern(lua); }); });
        lua_call(lua, 3, 1);
        luaL_ref(lua, LUA_REGISTRYINDEX); // a library that no script may reach, but which has to stay
    });
    if (error) throw Error(*error);
    // One handler serves all states. It stops the innermost; those further out stop themselves
    // when the callback they wait for returns, in `~Call`.
    Budget::onProblem = [] {
        if (innermost) innermost->interrupt();
    };
}

LuaState::~LuaState() {
    if (!main) return;
    // Closing frees every block, and with the first allocator back in place that no longer passes
    // through this object.
    lua_setallocf(main, allocateRaw, allocateData);
    lua_close(main);
}

template <class F> Maybe<std::string> LuaState::enter(const F& code, bool isCall) {
    constexpr int deepest = 200;
    if (isCall && Budget::depth() >= deepest) return "Scripts call each other without end";
    const Ref<LuaState> untilTheEnd = this; // the script may close itself
    lua_State* const lua = running;
    const Budget::Call call;
    if (Budget::problem()) return Budget::problem();
    // A state that was stopped in an earlier call may run again, but only after the check above
    // has found no problem. The hook goes, or the first instruction would fail.
    if (std::exchange(stopped, false)) lua_sethook(main, nullptr, 0, 0);
    LuaState* const outer = std::exchange(innermost, this);
    // A protected C call hands back no values, so `code` leaves its results in variables it has
    // captured. It also returns here after an error, so `innermost` is put back either way.
    const int status = lua_cpcall(
        lua,
        [](lua_State* inner) {
            const F& inside = *static_cast<const F*>(lua_touserdata(inner, 1));
            lua_settop(inner, 0);
            return guarded(inner, "", [&] { return inside(inner), 0; });
        },
        const_cast<F*>(&code));
    innermost = outer;
    if (status == 0) return {};
    return getErrorMessage(lua, status);
}

std::string LuaState::getErrorMessage(lua_State* lua, int status) {
    // Only what is a text already: making one might fail.
    std::string message;
    if (lua_type(lua, -1) == LUA_TSTRING) message = lua_tostring(lua, -1);
    else if (lua_type(lua, -1) == LUA_TNUMBER) message = numberText(lua_tonumber(lua, -1));
    lua_pop(lua, 1);
    message = trim(message);
    if (!message.empty()) return message;
    // Reached when the error was no text or number, or a blank text: `error({})` becomes "Runtime
    // Error".
    switch (status) {
    case LUA_ERRRUN:
        return "Runtime Error";
    case LUA_ERRMEM:
        return "Memory Allocation Error";
    case LUA_ERRERR:
        return "Critical Error";
    default:
        return "Unknown Error";
    }
}

LuaState::Answer LuaState::run(const std::string& code, const std::string& name) {
    return {{}, enter([&](lua_State* lua) {
                // When compiling fails, the message is on top of the stack, and `lua_error` passes
                // on just that. The mode "t" accepts source text only.
                if (luaL_loadbufferx(lua, code.data(), code.size(), name.c_str(), "t")) lua_error(lua);
                lua_call(lua, 0, 0);
            })};
}

LuaState::Answer LuaState::get(const std::string& global) {
    Answer answer;
    answer.error = enter(
        [&](lua_State* lua) {
            // This can run a metamethod that the script has set on its globals, so even reading
            // needs the protected call.
            lua_getfield(lua, LUA_GLOBALSINDEX, global.c_str());
            answer.value = fromLua(lua, -1);
        },
        false);
    return answer;
}

LuaState::Answer LuaState::set(const std::string& global, const Value& value) {
    return {{},
            enter(
                [&](lua_State* lua) {
                    toLua(lua, value);
                    lua_setfield(lua, LUA_GLOBALSINDEX, global.c_str());
                },
                false)};
}

LuaState::Answer LuaState::call(const std::string& function, Arguments arguments) {
    Answer answer;
    // Tells three cases apart. If `enter` refuses before the code below runs, this is still a
    // function and the error is reported. If the global is nil or can't be read, the answer stays
    // empty. A value of another type gives "attempt to call a …".
    int type = LUA_TFUNCTION;
    const auto error = enter([&](lua_State* lua) {
        type = LUA_TNIL; // where reading the name already fails, there is no such function
        lua_getfield(lua, LUA_GLOBALSINDEX, function.c_str());
        type = lua_type(lua, -1);
        if (type != LUA_TFUNCTION) return;
        pushAll(lua, arguments);
        lua_call(lua, int(arguments.size()), 1);
        answer.value = fromLua(lua, -1);
    });
    if (type == LUA_TFUNCTION) answer.error = error;
    else if (type != LUA_TNIL) answer.error = "attempt to call a " + LuaUtils::typeToString(type) + " value";
    return answer;
}

LuaState::Answer LuaState::call(int reference, Arguments arguments) {
    Answer answer;
    answer.error = enter([&](lua_State* lua) {
        lua_rawgeti(lua, LUA_REGISTRYINDEX, reference);
        pushAll(lua, arguments);
        lua_call(lua, int(arguments.size()), 1);
        answer.value = fromLua(lua, -1);
    });
    return answer;
}

void LuaState::addCallback(const std::string& name) {
    enter([&](lua_State* lua) {
        // The closure keeps only the name, as its upvalue. `answer` looks the function up at each
        // call, so one that is replaced later needs no new global.
        lua_pushlstring(lua, name.data(), name.size());
        lua_pushcclosure(lua, dispatch, 1);
        lua_setfield(lua, LUA_GLOBALSINDEX, name.c_str());
    });
}

std::string LuaState::place() const {
    // Level 0 is the callback itself, level 1 the code that called it. Where that has no line, the
    // text is empty.
    luaL_where(running, 1);
    const std::string where = lua_tostring(running, -1);
    lua_pop(running, 1);
    return where;
}

LuaState& LuaState::of(lua_State* lua) {
    // Coroutines share the registry of their state, so this works from any of them.
    lua_pushlightuserdata(lua, &registryKey);
    lua_rawget(lua, LUA_REGISTRYINDEX);
    auto* const state = static_cast<LuaState*>(lua_touserdata(lua, -1));
    lua_pop(lua, 1);
    return *state;
}

// Lua may give the same number to another value afterwards, so the reference must not be called
// again.
void LuaState::forget(int reference) { luaL_unref(main, LUA_REGISTRYINDEX, reference); }

void* LuaState::allocate(void* self, void* block, size_t oldSize, size_t size) {
    LuaState& state = *static_cast<LuaState*>(self);
    // Growing a block from 100 to 300 bytes counts as 200 more. If that goes over the limit, null
    // makes Lua raise a memory error. Shrinking and freeing are never refused.
    const ptrdiff_t more = ptrdiff_t(size) - ptrdiff_t(oldSize);
    if (more > 0 && state.memory + more > ptrdiff_t(interpreter::host.mostMemory)) return nullptr;
    void* const place = state.allocateRaw(state.allocateData, block, oldSize, size);
    // A failed request leaves the old block as it was, so nothing is counted. Freeing also returns
    // null, but with size 0, and is subtracted.
    if (place || size == 0) state.memory += more;
    return place;
}

// From now on every instruction fails, so that no pcall of the script goes on.
void LuaState::interrupt() {
    // Tells `enter` to take the hook away next time. In LuaJIT a hook belongs to the whole state,
    // so setting it on `main` reaches coroutines too.
    stopped = true;
    lua_sethook(
        main, [](lua_State* lua, lua_Debug*) { luaL_error(lua, "%s", Budget::problem()); }, LUA_MASKCOUNT, 1);
}

int LuaState::dispatch(lua_State* lua) {
    return guarded(lua, "CALLBACK ERROR! ", [&] {
        try {
            return of(lua).answer(lua);
        } catch (const std::exception& error) {
            // Either the script gets the error, with the prefix from `guarded`, or it is only
            // traced and the script goes on with no result.
            if (Lua_helper::sendErrorsToLua) throw;
            trace(error.what());
            return 0;
        }
    });
}

int LuaState::answer(lua_State* lua) {
    // While the game's function runs, this is where and for whom it runs.
    struct Call {
        Call(LuaState& state, lua_State* lua)
            : state(state)
            , outer(std::exchange(state.running, lua))
            , outerCaller(std::exchange(BriskoLua::caller, state.script.get())) {}
        ~Call() {
            state.running = outer;
            BriskoLua::caller = outerCaller;
            if (Budget::problem()) state.interrupt(); // another script may have run when it arose
        }
        LuaState& state;
        lua_State* outer;
        Ref<BriskoLua> outerCaller;
        const Budget::Service service;
    };
    checkStack();

    size_t length = 0;
    const char* const characters = lua_tolstring(lua, lua_upvalueindex(1), &length);
    const std::string_view name(characters, length);
    const Call call(*this, lua);
    Function function;
    // The script's own callbacks come before those that all scripts share, so it can have its own
    // version under the same name.
    if (BriskoLua::caller && BriskoLua::caller->callbacks.size()) function = BriskoLua::caller->callbacks.get(name);
    if (!function) function = Lua_helper::callbacks.get(name);
    if (!function) return 0;

    std::vector<Value> arguments(lua_gettop(lua));
    for (size_t i = 0; i < arguments.size(); ++i) arguments[i] = fromLua(lua, int(i) + 1);
    toLua(lua, function.call(arguments)); // nil without a result: `type(…)` wants to see something
    return 1;
}

} // namespace vexillua

CLASS(vexillua::LuaState, "LuaState", Object) {}
