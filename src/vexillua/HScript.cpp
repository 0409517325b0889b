/*
 * Starts, calls and ends scripts in the Haxe syntax, and gives Lua scripts the functions to use
 * them. A Lua script has at most one such script in its hscript field: the first runHaxeCode makes
 * it, and later calls run more code in it. Errors go to complain where a Lua script is behind
 * them, else to report, which writes on the screen or into the log.
 */
#include "vexillua/HScript.hpp"

#include "core/Trace.hpp"
#include "engine/values/FlxColor.hpp"
#include "states/PlayState.hpp"
#include "vexillua/BriskoLua.hpp"
#include "vexillua/LuaUtils.hpp"

namespace vexillua {

using states::PlayState;

// The order matters: preset uses varsToBring and parentLua, and execute runs code that may need
// all of it, so both come last.
void HScript::construct(const Value& parent, const std::string& file, const Value& brought) {
    varsToBring = brought;
    SScript::construct(file, false, false);
    parentLua = parent.to<Ref<BriskoLua>>();
    if (!parent.isNull()) {
        origin = parent.get("scriptName").to<Maybe<std::string>>();
        modFolder = parent.get("modFolder").to<Maybe<std::string>>();
    }
    // A script from a file goes by its own path in errors, in place of the parent's name, and by
    // the mod that the path lies in, if there is one.
    if (!scriptFile.empty()) {
        origin = scriptFile;
        if (const auto mod = LuaUtils::modOf(scriptFile)) modFolder = mod;
    }
    preset();
    execute();
}

// Emptying each slot in lent makes functions that Lua still holds throw an Error when called.
// Dropping the list alone would leave them working, since the holders share the slots.
void HScript::destroy() {
    origin = {};
    parentLua = nullptr;
    for (const auto& function : lent) *function = nullptr;
    lent.clear();
    SScript::destroy();
}

void HScript::report(const std::string& text, int color) {
    if (const Ref<PlayState> song = PlayState::instance) song->addTextToDebug(text, color);
    else trace(text, "Script");
}

// Null means that no function was asked for, that there is none of that name, or that it failed;
// only the last two leave a message.
Ref<ScriptCallResult> HScript::executeCode(const Maybe<std::string>& function, const List<Value>& arguments) {
    if (!function) return nullptr;
    const std::string name = origin.value_or(""); // it may end meanwhile
    // Held here for the same reason as the name: destroy clears parentLua, and the message after
    // the call still needs it.
    const Ref<BriskoLua> lua = parentLua.get();
    if (!exists(*function)) {
        complain(name + " - No HScript function named: " + *function);
        return nullptr;
    }
    const auto result = call(*function, arguments);
    if (result->succeeded) return result;
    const std::string error = result->exceptions[0]->toString();
    if (lua) complain(name + ": " + lua->lastCalledFunction + " - " + error);
    else report(name + " - " + error, FlxColor::RED);
    return nullptr;
}

Ref<ScriptCallResult> HScript::executeFunction(const Maybe<std::string>& function, const List<Value>& arguments) {
    return function ? call(*function, arguments) : nullptr;
}

// --- What Lua scripts see of it ---

void HScript::initHaxeModule(const Ref<BriskoLua>& parent) {
    // Empty code is enough to get a script with all presets, ready for later calls.
    if (!parent->hscript) initHaxeModuleCode(parent, "");
}

Ref<HScript> HScript::initHaxeModuleCode(const Ref<BriskoLua>& parent, const std::string& code,
                                         const Value& varsToBring) {
    Ref<HScript> script = parent->hscript;
    if (script) script->doString(code);
    else {
        trace("initializing haxe interp for: " + parent->scriptName);
        // The constructor already runs the code, and parent->hscript is still unset meanwhile.
        // Code that itself starts a module for the same parent thus creates a second script, which
        // has to end before this one takes the field.
        script = make<HScript>(parent, code, varsToBring);
        if (parent->hscript) parent->hscript->destroy(); // one that the code itself began
        parent->hscript = script;
    }
    // Code that can't be parsed is reported, but the script stays in place and is returned, so
    // later code can still use it.
    if (const auto error = script->parsingException)
        report("ERROR ON LOADING (" + script->origin.value_or(parent->scriptName) + "): " + error->message,
               FlxColor::RED);
    return script;
}

namespace {
Value runHaxeCode(const std::string& code, const Value& varsToBring, const Maybe<std::string>& function,
                  const List<Value>& arguments) {
    const Ref<HScript> haxe = HScript::initHaxeModuleCode(BriskoLua::caller, code, varsToBring);
    const auto result = haxe->executeCode(function, arguments);
    // Without a function the value of the code itself counts. The same value comes back when the
    // function was missing or failed, after executeCode has told of it.
    if (!result) return haxe->returnValue;
    // Kinds that come after List in the enum don't go back to Lua; they turn into null.
    return result->returnValue.kind() <= Kind::List ? result->returnValue : Value();
}

Value runHaxeFunction(const Maybe<std::string>& function, const List<Value>& arguments) {
    const Ref<HScript> haxe = BriskoLua::caller->hscript;
    // Taken before the call, because a script that ends itself in it has no origin left for the
    // message.
    const std::string name = haxe->origin.value_or("");
    const auto result = haxe->executeFunction(function, arguments);
    if (result->succeeded) return result->returnValue;
    const std::string error = result->exceptions[0]->message;
    complain("ERROR (" + name + ": " + result->calledFunction + ") - " + error.substr(0, error.find('\n')));
    return {};
}

// A class for all scripts in the Haxe syntax, those that run included.
void shareLibrary(const std::string& name, const std::string& package) {
    // A class that isn't found is passed over without a message.
    const Class* type = Class::byName(package.empty() ? name : package + "." + name);
    if (!type) return;
    const Ref<BriskoLua> script = BriskoLua::caller;
    try {
        // The global entry comes first, then the song's running scripts and the caller's own get
        // the name directly.
        HScript::globalVariables.set(name, type);
        for (const Ref<HScript>& running : PlayState::instance->hscriptArray)
            if (running) running->set(name, type);
        if (script->hscript) script->hscript->set(name, type);
    } catch (const Error& error) {
        complain(script->scriptName + ":" + script->lastCalledFunction + " - " + error.message);
    }
}
} // namespace

Callbacks HScript::implement() {
    return {
        {"runHaxeCode", "code, variables = nil, function = nil, arguments = nil",
         "Runs code in the Haxe syntax, then a function of it; returns what came out. All such code of a script shares "
         "its names; variables only come along with the first.",
         runHaxeCode},
        {"runHaxeFunction", "function, arguments = nil", "Calls a function that runHaxeCode has defined.",
         runHaxeFunction},
        {"addHaxeLibrary", "class, package = \"\"",
         "Lets such code use a class by its short name: \"FlxTrail\", "
         "\"flixel.addons.effects\".",
         shareLibrary},
    };
}

} // namespace vexillua

CLASS(vexillua::HScript, "vexillua.HScript", tea::SScript) {
    // Besides serving scripts, this list is where preset finds the methods for entries without
    // code. A method taken out here would be missing under its preset name.
    MEMBERS(modFolder, parentLua, origin, varsToBring, executeCode, executeFunction, getModSetting,
            createGlobalCallback, createCallback, addHaxeLibrary);
    STATICS(initHaxeModule, initHaxeModuleCode);
}
