/*
 * Converts values between the game and the Lua stack in both directions. toLua walks lists, maps
 * and records recursively through push, pushTable and pushEntries, while fromLua hands a stack
 * slot to a Reader that lives for one conversion. Both note a container as met before they fill
 * it, so shared tables stay shared and cycles end, and both refuse nesting deeper than
 * deepestTable. A Lua function becomes a LuaFunction, which holds a registry reference and reaches
 * its script through a weak link to the LuaState.
 */
#include "vexillua/LuaValues.hpp"

#include "interpreter/Budget.hpp"
#include "interpreter/Closure.hpp"
#include "vexillua/BriskoLua.hpp"
#include "vexillua/LuaState.hpp"

#include <lua.hpp>

namespace vexillua {

namespace {
void checkDepth(lua_State* lua, size_t depth) {
    // Depth 200 still passes and 201 throws. The recursion holds several stack slots per level, so
    // room for eight more is asked for each time; Lua doesn't grow its stack for C code by itself.
    if (depth > deepestTable || !lua_checkstack(lua, 8)) throw Error("Tables are nested too deeply");
}

// `known` is the place of a table that leads from what was met to what it became.
void push(lua_State* lua, const Value& value, int known, size_t depth);

// Expects the table to fill on top of the stack. Keys that aren't texts are turned into texts, so
// a map's key 5 is read in Lua as t["5"], not t[5].
void pushEntries(lua_State* lua, const Dict& entries, int known, size_t depth) {
    for (const Dict::Entry& entry : entries.all()) {
        if (!entry.live) continue;
        push(lua, entry.key.isString() ? entry.key : Value(entry.key.toString()), known, depth);
        push(lua, entry.value, known, depth);
        lua_rawset(lua, -3);
    }
}

void pushTable(lua_State* lua, const Value& value, int known, size_t depth) {
    checkDepth(lua, depth);
    Counted* const data = value.asReference();
    // The address of the data is the key, so two values that share the same data give the same Lua
    // table.
    lua_pushlightuserdata(lua, data);
    lua_rawget(lua, known);
    // The table found in `known` is already on top, which is just the one result that push owes.
    if (!lua_isnil(lua, -1)) return;
    lua_pop(lua, 1);

    lua_newtable(lua);
    // Entered before the contents are pushed: a list that holds itself then finds this table
    // instead of recursing until the depth check throws.
    lua_pushlightuserdata(lua, data);
    lua_pushvalue(lua, -2);
    lua_rawset(lua, known);
    if (value.kind() == Kind::Map) return pushEntries(lua, static_cast<MapData*>(data)->entries, known, depth);
    if (value.kind() == Kind::Record) return pushEntries(lua, static_cast<Record*>(data)->entries, known, depth);
    int index = 0;
    for (const Value& item : static_cast<ListData*>(data)->items) {
        // Numbering starts at 1, as Lua expects. A null still uses up its number, so a list of 7,
        // null, 9 sets keys 1 and 3 and leaves 2 unset.
        push(lua, item, known, depth);
        lua_rawseti(lua, -2, ++index);
    }
}

void push(lua_State* lua, const Value& value, int known, size_t depth) {
    switch (value.kind()) {
    case Kind::Bool:
        return lua_pushboolean(lua, value.asBool());
    case Kind::Int:
    case Kind::Float:
        return lua_pushnumber(lua, value.asNumber());
    case Kind::String:
        return lua_pushlstring(lua, value.asString().data(), value.asString().size());
    case Kind::List:
    case Kind::Map:
    case Kind::Record:
        return pushTable(lua, value, known, depth + 1);
    default:
        return lua_pushnil(lua);
    }
}

// A function of a Lua script that the game or another script keeps.
class LuaFunction : public FunctionData {
public:
    // The function must be on top of the stack; luaL_ref pops it and keeps it from Lua's collector
    // until the reference is given back.
    explicit LuaFunction(lua_State* lua)
        : state(&LuaState::of(lua))
        , reference(luaL_ref(lua, LUA_REGISTRYINDEX)) {}
    ~LuaFunction() override {
        // The Lua state may be gone before the last holder of this function, and its registry with
        // it, so there is nothing to give back then.
        if (const auto lua = state.get()) lua->forget(reference);
    }

    // Only a script can do something about an error. One that the game gets ends here, and a dead function is none.
    Value call(Arguments arguments) override {
        const auto lua = state.get();
        const auto script = lua ? lua->script.get() : nullptr;
        // Decides who hears of a failure: above depth zero the error is thrown to the caller, at
        // zero it is reported and the call yields null.
        const bool fromScript = interpreter::Budget::depth() > 0;
        if (!script || script->closed) {
            if (fromScript) throw Error("The script of this function has ended");
            return {};
        }
        LuaState::Answer answer = lua->call(reference, arguments);
        if (!answer.error) return answer.value;
        if (fromScript) throw Error(*answer.error);
        BriskoLua::lastCalledScript = script;
        complain("ERROR: " + *answer.error);
        return {};
    }

private:
    Weak<LuaState> state;
    int reference;
};

// What it makes may hold itself, so the collector of the other script language looks after it.
class Reader {
public:
    explicit Reader(lua_State* lua)
        : lua(lua) {}

    Value read(int index, size_t depth = 0) {
        switch (lua_type(lua, index)) {
        case LUA_TBOOLEAN:
            return bool(lua_toboolean(lua, index));
        case LUA_TNUMBER:
            return lua_tonumber(lua, index);
        case LUA_TSTRING:
            return text(index);
        case LUA_TTABLE:
            // Walking a table pushes keys and values, which would shift the meaning of a negative
            // index. With 5 slots in use, -1 becomes 5 and stays right.
            return table(index < 0 ? lua_gettop(lua) + index + 1 : index, depth + 1);
        case LUA_TFUNCTION:
            // luaL_ref pops what it takes, so it gets a copy and the original slot stays for the
            // caller.
            lua_pushvalue(lua, index);
            return Value(Kind::Function, new LuaFunction(lua));
        default:
            return {};
        }
    }

private:
    std::string text(int index) {
        // The length is taken along because Lua strings may contain zero bytes. Call this for real
        // strings only: lua_tolstring turns a number into a string in place, which would confuse
        // lua_next when it is a key.
        size_t length = 0;
        const char* const characters = lua_tolstring(lua, index, &length);
        return {characters, length};
    }

    Value table(int index, size_t depth) {
        checkDepth(lua, depth);
        const void* const identity = lua_topointer(lua, index);
        if (const auto found = known.find(identity); found != known.end()) return found->second;
        const int length = lengthOf(index);
        // The reference into `known` stays valid while nested tables are added, since an
        // unordered_map doesn't move its elements when it grows.
        return length < 0 ? record(index, known[identity], depth) : list(index, length, known[identity], depth);
    }

    // -1 for what isn't a list: an empty table, or one with other keys than whole numbers from 0 on.
    int lengthOf(int index) {
        double last = -1;
        for (lua_pushnil(lua); lua_next(lua, index); lua_pop(lua, 1)) {
            const double key = lua_type(lua, -2) == LUA_TNUMBER ? lua_tonumber(lua, -2) : -1;
            if (key < 0 || key != std::floor(key)) {
                // Leaving the loop early means dropping both key and value, or the stack would
                // stay two slots higher.
                lua_pop(lua, 2);
                return -1;
            }
            last = std::max(last, key);
        }
        // Counts the highest key, not the filled slots, and sums over all lists of the conversion.
        // A table with the single key 2000000 is therefore refused before any memory is set aside
        // for it.
        if ((entries += std::max(last, 0.0)) > mostEntries)
            throw Error("A list can't have more than a million entries");
        return int(last);
    }

    Value list(int index, int length, Value& place, size_t depth) {
        // Stored before the items are read, so a table that contains itself gets this very list
        // back.
        place = interpreter::MadeList::make();
        auto& items = place.to<Ref<ListData>>()->items;
        // Sized to the highest key because lua_next gives no promised order. Keys 1, 2 and 4 make
        // four items, the third without a value from Lua.
        items.resize(length);
        for (lua_pushnil(lua); lua_next(lua, index); lua_pop(lua, 1))
            if (const auto key = size_t(lua_tonumber(lua, -2))) items[key - 1] = read(-1, depth);
        return place;
    }

    Value record(int index, Value& place, size_t depth) {
        place = interpreter::MadeRecord::make();
        const auto record = place.to<Ref<Record>>();
        for (lua_pushnil(lua); lua_next(lua, index); lua_pop(lua, 1)) {
            const int type = lua_type(lua, -2);
            // Number keys become texts through numberText, leaving the key on the stack untouched
            // for lua_next. Entries with other keys, such as booleans, are left out.
            if (type == LUA_TSTRING) record->set(text(-2), read(-1, depth));
            else if (type == LUA_TNUMBER) record->set(numberText(lua_tonumber(lua, -2)), read(-1, depth));
        }
        return place;
    }

    lua_State* const lua;
    std::unordered_map<const void*, Value> known; // tables met in this conversion
    double entries = 0;                           // of all lists among them
};
} // namespace

void toLua(lua_State* lua, const Value& value) {
    // Plain values never look at `known`, so 0 will do and no helper table is made.
    if (value.kind() != Kind::List && value.kind() != Kind::Map && value.kind() != Kind::Record)
        return push(lua, value, 0, 0);
    lua_newtable(lua);
    const int known = lua_gettop(lua);
    push(lua, value, known, 0);
    // Takes the helper table from under the result, leaving exactly one new slot.
    lua_remove(lua, known);
}

Value fromLua(lua_State* lua, int index) { return Reader(lua).read(index); }

} // namespace vexillua
