/*
 * Fills the scope of a script in the Haxe syntax before its code runs. HScript::construct calls
 * preset, which sets classes, functions, constants and parts of the current state, and last the
 * variables that the starter brought along. Functions that the script offers to Lua go through
 * lend: both the script and the receiver hold one shared slot, and HScript::destroy empties it, so
 * a late call ends in an error instead of reaching a dead script.
 */
#include "vexillua/HScript.hpp"
#include "core/TextTools.hpp"
#include "engine/FlxG.hpp"
#include "engine/values/FlxColor.hpp"
#include "states/PlayState.hpp"
#include "vexillua/BriskoLua.hpp"
#include "vexillua/CustomSubstate.hpp"
#include "vexillua/LuaUtils.hpp"
#include "vexillua/Lua_helper.hpp"

// What every script in the Haxe syntax finds when it begins.
namespace vexillua {

using states::PlayState;

// The short name for scripts, then the full name that preset hands to Class::byName. The two need
// not agree: FlxColor stands for vexillua.CustomFlxColor.
const std::vector<std::pair<const char*, const char*>> HScript::presetClasses = {
    {"FlxG", "flixel.FlxG"},
    {"FlxMath", "flixel.math.FlxMath"},
    {"FlxSprite", "flixel.FlxSprite"},
    {"FlxCamera", "flixel.FlxCamera"},
    {"VexilCamera", "backend.VexilCamera"},
    {"FlxTimer", "flixel.util.FlxTimer"},
    {"FlxTween", "flixel.tweens.FlxTween"},
    {"FlxEase", "flixel.tweens.FlxEase"},
    {"FlxColor", "vexillua.CustomFlxColor"},
    {"Countdown", "backend.Countdown"},
    {"PlayState", "states.PlayState"},
    {"Paths", "backend.Paths"},
    {"Conductor", "backend.Conductor"},
    {"ClientPrefs", "backend.ClientPrefs"},
    {"Achievements", "backend.Achievements"},
    {"Character", "objects.Character"},
    {"Alphabet", "objects.Alphabet"},
    {"Note", "objects.Note"},
    {"CustomSubstate", "vexillua.CustomSubstate"},
    {"FlxRuntimeShader", "flixel.addons.display.FlxRuntimeShader"},
    {"ShaderFilter", "openfl.filters.ShaderFilter"},
    {"StringTools", "StringTools"},
    {"FlxAnimate", "flxanimate.FlxAnimate"},
};

// Built once, on the first call, and shared by all scripts, so nothing in it may belong to a
// single script. An entry that needs the script itself has {} in place of code, and preset puts
// the script's own method there. PlayState::instance is read at each call, not when the list is
// made.
const Callbacks& HScript::presetFunctions() {
    static const Callbacks functions = [] {
        Callbacks list{
            {"setVar", "name, value", "Keeps a value under a name that all scripts of the song know.",
             [](const std::string& name, const Value& value) {
                 PlayState::instance->variables.set(name, value);
                 return value;
             }},
            {"getVar", "name", "Such a value.",
             [](const std::string& name) { return PlayState::instance->variables.get(name); }},
            {"removeVar", "name", "Forgets such a value; false when there was none.",
             [](const std::string& name) { return PlayState::instance->variables.remove(name); }},
            {"debugPrint", "text, color = white", "Writes a line onto the screen.",
             [](const std::string& text, Or<int, FlxColor::WHITE> color) { report(text, color); }},
            {"getModSetting", "setting, mod = this one", "What the player chose in a mod's settings.", {}},
        };
        for (const Callback& one : inputFunctions()) list.push_back(one);
        list.insert(
            list.end(),
            {
                {"createGlobalCallback", "name, function", "Gives all Lua scripts a function of that name.", {}},
                {"createCallback",
                 "name, function, script = the one it belongs to",
                 "Gives one Lua script a function.",
                 {}},
                {"addHaxeLibrary", "class, package = \"\"", "Makes a class known by its short name.", {}},
            });
        return list;
    }();
    return functions;
}

// Runs after construct has set parentLua, origin and modFolder, since parentLua is handed out here
// by value.
void HScript::preset() {
    SScript::preset();
    for (const auto& [name, type] : presetClasses) set(name, Class::byName(type));
    const Value self = this, state = *FlxG::state;
    // An entry without code is looked up by name among the members of this script. It therefore
    // needs a method of the same name in the MEMBERS list of HScript.cpp, as getModSetting has.
    for (const Callback& one : presetFunctions()) set(one.name, one.call ? Value(one.call) : self.get(one.name));

    set("parentLua", parentLua);
    set("this", self);
    set("game", state);
    set("buildTarget", LuaUtils::getBuildTarget());
    set("customSubstate", CustomSubstate::instance);
    set("customSubstateName", CustomSubstate::name);
    set("Function_Stop", LuaUtils::Function_Stop);
    set("Function_Continue", LuaUtils::Function_Continue);
    set("Function_StopLua", LuaUtils::Function_StopLua);
    set("Function_StopHScript", LuaUtils::Function_StopHScript);
    set("Function_StopAll", LuaUtils::Function_StopAll);
    for (const char* name : {"add", "insert", "remove"}) set(name, state.get(name));

    // Empty in any state other than a PlayState; such scripts go without the three addBehind
    // functions.
    if (const auto song = state.to<Ref<PlayState>>()) {
        for (const char* name : {"addBehindGF", "addBehindDad", "addBehindBF"}) set(name, state.get(name));
        setSpecialObject(song, false, song->instancesExclude);
    }
    // The exchange empties varsToBring, so the script doesn't hold on to the object afterwards.
    // This step comes last, so a field named "game" is set after the preset of that name.
    if (const Value brought = std::exchange(varsToBring, {}); !brought.isNull())
        for (const Value& field : Value(Class::byName("Reflect")).call("fields", {brought}).to<List<Value>>()) {
            const std::string name(trim(field.toString()));
            set(name, brought.get(name));
        }
}

// A mod that is named goes before the script's own folder. With neither, a red line appears and
// the result is null.
Value HScript::getModSetting(const std::string& setting, const Maybe<std::string>& mod) const {
    if (mod || modFolder) return LuaUtils::getModSetting(setting, mod ? mod : modFolder);
    report("getModSetting: Argument #2 is null and script is not inside a packed Mod folder!", FlxColor::RED);
    return {};
}

namespace {
// A script's function in the hands of others, who may keep it for longer than the script lives.
class Lent : public FunctionData {
public:
    Lent(std::string name, std::shared_ptr<Function> function)
        : name(std::move(name))
        , function(std::move(function)) {}
    // Calls a copy of the function, because the script may end during its own call, and destroy
    // then empties the slot while the function still runs.
    Value call(Arguments arguments) override {
        if (!*function) throw Error("The script that offered " + name + " has ended");
        return Function(*function).call(arguments);
    }

private:
    std::string name;
    std::shared_ptr<Function> function; // empty once its script has ended
};
} // namespace

// The list lent keeps the slot within reach of destroy, while the returned object keeps it alive
// for whoever still holds the function.
Function HScript::lend(const std::string& name, const Function& call) {
    const auto shared = std::make_shared<Function>(call);
    lent.push_back(shared);
    return Ref<FunctionData>(new Lent(name, shared));
}

// One lent function serves all Lua scripts, so they all lose it together when this script ends.
// Scripts without a Lua state or already closed are passed over.
void HScript::createGlobalCallback(const std::string& name, const Function& call) {
    const Function shared = lend(name, call);
    for (const Ref<BriskoLua>& script : PlayState::instance->luaArray)
        if (script && script->lua && !script->closed) Lua_helper::add_callback(script->lua, name, shared);
    BriskoLua::customFunctions.set(name, shared);
}

// Without a script given, the Lua script that this one belongs to gets the function. A script
// started from a file of its own may have neither, which ends in a complaint.
void HScript::createCallback(const std::string& name, const Function& call, const Ref<BriskoLua>& script) {
    if (const Ref<BriskoLua> owner = script ? script : parentLua.get()) owner->addLocalCallback(name, lend(name, call));
    else complain("createCallback (" + name + "): 3rd argument is null");
}

// "FlxTrail" with "flixel.addons.effects" looks up "flixel.addons.effects.FlxTrail" and sets it as
// FlxTrail. The try spans the whole body, so an Error becomes a message and doesn't stop the
// script.
void HScript::addHaxeLibrary(const std::string& name, const std::string& package) try {
    set(name, Class::byName(package.empty() ? name : package + "." + name));
} catch (const Error& error) {
    // Keeps the first line of the message only; without a line break, find gives npos and substr
    // takes all of it.
    const std::string what = error.message.substr(0, error.message.find('\n')), place = origin.value_or("");
    const Ref<BriskoLua> lua = parentLua.get();
    if (!lua) return report(place + " - " + what, FlxColor::RED);
    BriskoLua::lastCalledScript = lua;
    complain(place + ": " + lua->lastCalledFunction + " - " + what);
}

} // namespace vexillua
