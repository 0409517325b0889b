/*
 * Runs one Lua script from loading to closing and carries calls and variables between it and the
 * game. construct enters the script in the play state's list, gives it globals and callbacks, and
 * only then runs its code and calls onCreate. A null lua means that the script failed or was
 * stopped, and call, set and get then return early. caller and lastCalledScript tell the functions
 * for messages which script a problem belongs to.
 */
#include "vexillua/BriskoLua.hpp"

#include "backend/ClientPrefs.hpp"
#include "backend/Mods.hpp"
#include "backend/Paths.hpp"
#include "core/Files.hpp"
#include "core/TextTools.hpp"
#include "core/Trace.hpp"
#include "engine/screens/FlxCamera.hpp"
#include "engine/values/FlxColor.hpp"
#include "interpreter/Execution.hpp"
#include "platform/Machine.hpp"
#include "states/PlayState.hpp"
#include "vexillua/Callbacks.hpp"
#include "vexillua/HScript.hpp"
#include "vexillua/LuaState.hpp"
#include "vexillua/LuaUtils.hpp"
#include "vexillua/Lua_helper.hpp"

namespace vexillua {

using backend::Mods, backend::Paths;
using states::PlayState;

// See files::reachable. Code without a file of its own belongs to the Lua script that has it run.
static bool runsElsewhere(const std::string& folder) {
    const std::string lua = BriskoLua::caller ? BriskoLua::caller->scriptName : "";
    const std::string haxe = interpreter::Execution::get().place();
    const bool hasFile = haxe.find('/') != haxe.npos;
    // For the folder "mods/a/", a Lua script at "mods/b/x.lua" runs elsewhere. Haxe code whose
    // place has no slash is judged only when no Lua script is calling. With neither running, the
    // answer is false.
    return (!lua.empty() && !lua.starts_with(folder)) ||
           (!haxe.empty() && !haxe.starts_with(folder) && (hasFile || lua.empty()));
}
// Installs the check while static variables are set up. The bool is only there to carry the
// assignment.
static const bool asksForScripts = (files::isForeign = runsElsewhere, true);

BriskoLua::BriskoLua() = default;
BriskoLua::~BriskoLua() = default;

void BriskoLua::construct(const std::string& file) {
    const Ref<PlayState> song = PlayState::instance;
    if (!song) throwNull();
    lua = make<LuaState>(this);
    scriptName = trim(file);
    // Comes before load, so a script that fails is in the list too, where hasFailedBefore can find
    // it.
    song->luaArray.push(this);
    modFolder = LuaUtils::modOf(scriptName);
    setGlobals(file);
    addCallbacks();
    if (load(file)) call("onCreate");
}

void BriskoLua::addCallbacks() {
    // A name registered without a function is passed over.
    for (const auto& [name, function] : customFunctions.all())
        if (function) Lua_helper::add_callback(lua, name, function);
    for (const CallbackFamily& family : callbackFamilies())
        for (const Callback& callback : family.callbacks) Lua_helper::add_callback(lua, callback.name, callback.call);
}

// What isn't a file is the code itself.
bool BriskoLua::load(const std::string& file) {
    const bool isFile = files::isFile(file) && files::inside(file);
    const auto code = isFile ? files::read(file) : file;
    // Lua takes a chunk name that begins with "@" for a file name and shows it as such in errors.
    const auto error = code ? lua->run(*code, isFile ? "@" + file : file).error : "Couldn't read " + file;
    if (error) {
        // No state while closed is still false marks a script that failed, as opposed to one that
        // was stopped. hasFailedBefore goes by this.
        lua = nullptr;
        trace(*error);
        if (!hasFailedBefore()) platform::Machine::current().alert(*error, "Error on lua script!");
        return false;
    }
    // If the script was closed while its code ran, its state is released only now that the run is
    // over.
    if (closed) stop();
    trace("lua file loaded succesfully:" + (isFile ? file : "unknown"));
    return true;
}

// One that starts itself over and over fails as often, but the player hears of it once.
bool BriskoLua::hasFailedBefore() const {
    for (const auto& other : PlayState::instance->luaArray)
        if (other && other != this && !other->lua && !other->closed && other->scriptName == scriptName) return true;
    return false;
}

Value BriskoLua::call(const std::string& function, const List<Value>& arguments) {
    if (closed) return LuaUtils::Function_Continue;
    // Keeps the script alive to the end of the call, even if the function makes others let go of
    // it.
    const Ref<BriskoLua> self = this;
    lastCalledFunction = function;
    lastCalledScript = self;
    if (!lua) return LuaUtils::Function_Continue;
    const LuaState::Answer answer = lua->call(function, arguments ? Arguments(arguments.data->items) : Arguments());
    if (answer.error) {
        lastCalledScript = self; // others may have run meanwhile, but its own author wants to see this
        complain("ERROR (" + function + "): " + *answer.error);
    }
    if (closed) stop();
    // A function that returns nothing counts as one that lets the game continue, so callers don't
    // get null.
    return answer.value.isNull() ? LuaUtils::Function_Continue : answer.value;
}

void BriskoLua::set(const std::string& variable, const Value& value) {
    if (!lua) return;
    if (const auto error = lua->set(variable, value).error) complain("ERROR (" + variable + "): " + *error);
}

Value BriskoLua::get(const std::string& variable) const { return lua ? lua->get(variable).value : Value(); }

// What still runs of it goes on to its end; only then its state goes.
void BriskoLua::stop() {
    closed = true;
    if (!lua) return;
    lua = nullptr;
    // The field is emptied before destroy runs, so a stop set off by it doesn't destroy the same
    // object twice.
    if (hscript) std::exchange(hscript, nullptr)->destroy();
}

void BriskoLua::addLocalCallback(const std::string& name, const Function& call) {
    // The state is given only the name, so the function has to be stored here first.
    callbacks.set(name, call);
    if (lua) lua->addCallback(name);
}

Maybe<std::string> BriskoLua::findScript(const std::string& file, const std::string& extension) {
    const std::string name = file.ends_with(extension) ? file : file + extension;
    // The name as given comes first, then the mod folders, then the shared path. With the
    // extension ".lua", both "a" and "a.lua" look for "a.lua".
    for (const std::string& path : {name, Paths::modFolders(name), Paths::getSharedPath(name)})
        if (const auto found = Paths::find(path); found && files::isFile(*found)) return *found;
    return {};
}

bool BriskoLua::getBool(const std::string& variable) {
    const auto script = lastCalledScript.get();
    // Compared as text, so the string "true" counts as well. A missing script or variable gives
    // false.
    return script && script->get(variable).toString() == "true";
}

// ignoreCheck passes over the debug mode only; a deprecated message still needs
// luaDeprecatedWarnings. Without a play state the text is dropped.
void BriskoLua::luaTrace(const std::string& text, bool ignoreCheck, bool deprecated, Or<int, -1> color) {
    if (!ignoreCheck && !getBool("luaDebugMode")) return;
    if (deprecated && !getBool("luaDeprecatedWarnings")) return;
    if (const Ref<PlayState> song = PlayState::instance) song->addTextToDebug(text, color);
}

void complain(const std::string& problem) {
    // The debug mode has just been checked, hence the true for ignoreCheck.
    if (BriskoLua::getBool("luaDebugMode")) BriskoLua::luaTrace(problem, true, false, FlxColor::RED);
    else logProblem(problem);
}

void logProblem(const std::string& problem) {
    const Ref<BriskoLua> script = BriskoLua::caller ? BriskoLua::caller : BriskoLua::lastCalledScript.get();
    // Each script remembers the hashes of its problems, so one that recurs in every frame is
    // logged once. Without a script there is no such memory, and each is logged.
    if (script && !script->toldProblems.insert(std::hash<std::string>()(problem)).second) return;
    const bool saysWhere = !script || problem.find(script->scriptName) != problem.npos;
    writeLog(saysWhere ? problem : script->scriptName + ": " + problem);
}

bool wantsHints() {
    const Ref<BriskoLua> script = BriskoLua::caller;
    // hint relies on this check when it uses caller and its state without asking again.
    return script && script->lua && script->get("luaDebugMode") == Value(true);
}

void hint(const std::string& problem) {
    if (!wantsHints()) return;
    const Ref<BriskoLua> script = BriskoLua::caller;
    // The place is part of what is remembered, so the same hint can show once for each spot in the
    // script.
    const std::string line = script->lua->place() + problem;
    if (script->toldProblems.insert(std::hash<std::string>()(line)).second)
        BriskoLua::luaTrace(line, true, false, FlxColor::RED);
}

// The last global mod first, then the current one, then what lies in mods/ itself.
bool BriskoLua::initLuaShader(const std::string& name, Or<int, 120>) {
    if (!backend::ClientPrefs::data->shaders) return false;
    if (runtimeShaders.has(name)) {
        luaTrace("Shader " + name + " was already initialized!");
        return true;
    }
    std::vector<std::string> folders{"mods/shaders/"};
    if (!Mods::currentModDirectory.empty()) folders.push_back("mods/" + Mods::currentModDirectory + "/shaders/");
    for (const std::string& mod : Mods::globalMods) folders.push_back("mods/" + mod + "/shaders/");
    // Goes from back to front: with the global mods A and B and the current mod C, the order is B,
    // A, C, mods/shaders/. The first folder with the shader wins, and its halves are kept so that
    // they needn't be read again.
    for (size_t i = folders.size(); i-- > 0;) {
        const List<Value> halves = LuaUtils::readShader(folders[i] + name);
        if (!halves) continue;
        runtimeShaders.set(name, halves);
        return true;
    }
    complain("Missing shader " + name + " .frag AND .vert files!");
    return false;
}

} // namespace vexillua

CLASS(vexillua::BriskoLua, "vexillua.BriskoLua", Object) {
    MEMBERS(lua, camTarget, scriptName, modFolder, closed, hscript, callbacks, lastCalledFunction, runtimeShaders, set,
            stop, call, initLuaShader, addLocalCallback);
    STATICS(customFunctions, lastCalledScript, findScript, getBool, oldTweenFunction, luaTrace);
}
