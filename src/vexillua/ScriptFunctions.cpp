/*
 * Builds the table of callbacks through which a Lua script deals with other scripts, shared
 * variables, the song to load and its own end. The callbacks keep no state of their own: they work
 * on PlayState::instance, with its two script arrays and its variables, and on BriskoLua::caller,
 * the script that is calling. Both are looked up when a callback runs, so building the table needs
 * no song. A file name from a script goes through BriskoLua::findScript first, and the path it
 * yields is then compared with those of the running scripts.
 */
#include "backend/CoolUtil.hpp"
#include "backend/Highscore.hpp"
#include "backend/Song.hpp"
#include "core/TextTools.hpp"
#include "core/Trace.hpp"
#include "engine/FlxG.hpp"
#include "engine/screens/FlxCamera.hpp"
#include "engine/screens/FlxGame.hpp"
#include "engine/sound/FlxSound.hpp"
#include "states/LoadingState.hpp"
#include "states/PlayState.hpp"
#include "vexillua/BriskoLua.hpp"
#include "vexillua/Callbacks.hpp"
#include "vexillua/HScript.hpp"
#include "vexillua/LuaUtils.hpp"

#include <cstdlib>

namespace vexillua {

using states::PlayState;

namespace {
using Names = List<std::string>;

// Those to leave out, the script that calls among them if it doesn't want to hear itself.
Names leaveOut(const Names& excluded, bool ignoreSelf) {
    // A null list becomes an empty one, so there is something to push to and the broadcast gets a
    // real list.
    const Names names = excluded ? excluded : Names();
    if (ignoreSelf && !names.contains(BriskoLua::caller->scriptName)) names.push(BriskoLua::caller->scriptName);
    return names;
}

using Broadcast = Value (PlayState::*)(const std::string&, const List<Value>&, bool, const Names&, const List<Value>&);
// Captures the member pointer but not the instance, which is read anew at each call. ignoreSelf
// left out counts as true through Or<bool, true>, so an onUpdate that broadcasts onUpdate doesn't
// call itself. The true it returns says nothing about what the scripts answered.
Function callOn(Broadcast broadcast) {
    return [=](const std::string& function, const List<Value>& arguments, bool ignoreStops, Or<bool, true> ignoreSelf,
               const Names& excluded, const List<Value>& excludedValues) {
        (*PlayState::instance.*broadcast)(function, arguments, ignoreStops, leaveOut(excluded, ignoreSelf),
                                          excludedValues);
        return true;
    };
}

using Setter = void (PlayState::*)(const std::string&, const Value&, const Names&);
// Unlike in callOn, ignoreSelf is a plain bool here, false when left out: the calling script gets
// the value as well unless it asks not to.
Function setOn(Setter setter) {
    return [=](const std::string& name, const Value& value, bool ignoreSelf, const Names& excluded) {
        (*PlayState::instance.*setter)(name, value, leaveOut(excluded, ignoreSelf));
    };
}

// Returns the first match, so of two copies started from one file it finds the one nearer the
// front of luaArray. The path and the entries may be null, hence both tests before the comparison.
Ref<BriskoLua> luaScript(const Maybe<std::string>& path) {
    for (const auto& script : PlayState::instance->luaArray)
        if (path && script && script->scriptName == *path) return script;
    return {};
}

// Haxe scripts are told apart by origin, not by scriptName.
Ref<HScript> haxeScript(const Maybe<std::string>& path) {
    for (const auto& script : PlayState::instance->hscriptArray)
        if (path && script && script->origin == *path) return script;
    return {};
}

// Starts what lies at the path, unless it runs already or isn't there.
void add(const std::string& callback, const Maybe<std::string>& path, bool isRunning, const Function& start) {
    // The null test has to come first, as the other two branches read *path. The caller works out
    // isRunning and passes false when a second copy is wanted.
    if (!path) complain(callback + ": Script doesn't exist!");
    else if (isRunning) BriskoLua::luaTrace(callback + ": The script \"" + *path + "\" is already running!");
    else start(*path);
}

// The result tells the caller whether it may go on: after false the script is null and must not be
// touched.
template <class Script> bool removeScript(const std::string& callback, const std::string& file, const Script& script) {
    if (!script) complain(callback + ": Script " + file + " isn't running!");
    return bool(script);
}

// A text that reads as a number comes as one, and only plain values come at all.
Value getGlobal(const std::string& file, const std::string& name) {
    // A script that isn't running and a global that isn't set both end as nil, without a
    // complaint.
    const auto script = luaScript(BriskoLua::findScript(file));
    const Value value = script ? script->get(name) : Value();
    if (value.isNumber() || value.kind() == Kind::Bool) return value;
    // Tables, functions and the like stop here and come as nil.
    if (!value.isString()) return {};
    const std::string text(trim(value.asString()));
    char* end = nullptr;
    // strtod needs a terminated text, which is why the trimmed view was copied into a string. It
    // leaves end at the first character it couldn't use.
    const double number = std::strtod(text.c_str(), &end);
    // The whole text has to be used up: " 3.5 " becomes 3.5, while "12abc" stops at the a and
    // stays text. An empty text would pass the second test, so it is ruled out by the first. What
    // stays text is returned untrimmed.
    return !text.empty() && !*end ? Value(number) : value;
}

void loadSong(const std::string& name, Or<int, -1> difficulty) {
    if (FlxG::game->isSwitching()) return; // the song ends, and whoever left it knows where to
    // Taken before the new PlayState is made, so that the lines below still mean the song that is
    // being left.
    const Ref<PlayState> song = PlayState::instance;
    const int level = difficulty == -1 ? PlayState::storyDifficulty : int(difficulty);
    // The chart is loaded before the difficulty is stored, so if loading throws, SONG and
    // storyDifficulty still belong together.
    PlayState::SONG = backend::Song::loadChart(name.empty() ? PlayState::SONG.song() : name, level);
    PlayState::storyDifficulty = level;
    song->persistentUpdate = false;
    states::LoadingState::loadAndSwitchState(make<PlayState>());
    // The old state lives on until the switch, so its tracks are silenced by hand.
    song->tracks().pause();
    song->tracks().set_volume(0);
    FlxG::get_camera()->set_followLerp(0);
}

// A mod that is named wins over the folder of the calling script. With neither there is nothing to
// look in: the script gets a complaint and nil.
Value getModSetting(const std::string& name, const Maybe<std::string>& mod) {
    const Maybe<std::string> folder = mod ? mod : BriskoLua::caller->modFolder;
    if (folder) return LuaUtils::getModSetting(name, folder);
    complain("getModSetting: Argument #2 is null and script is not inside a packed Mod folder!");
    return {};
}

// Just sets a flag, because the script is still in the middle of the call that led here.
bool close() {
    BriskoLua::caller->closed = true;
    trace("Closing script " + BriskoLua::caller->scriptName);
    return true;
}
} // namespace

// An entry holds the name, the parameters as a script writes them, a description and the function.
// Keep the second in step with the defaults in the code, such as Or<int, -1> in loadSong.
Callbacks scriptFunctions() {
    return {
        {"getRunningScripts", "", "A list of the files of all running Lua scripts.",
         [] {
             const List<Value> names;
             for (const auto& script : PlayState::instance->luaArray)
                 if (script) names.push(script->scriptName);
             return names;
         }},
        {"setOnScripts", "variable, value, ignoreSelf = false, exclusions = {}", "Sets a global in all scripts.",
         setOn(&PlayState::setOnScripts)},
        {"setOnHScript", "variable, value, ignoreSelf = false, exclusions = {}", "Sets a global in all Haxe scripts.",
         setOn(&PlayState::setOnHScript)},
        {"setOnLuas", "variable, value, ignoreSelf = false, exclusions = {}", "Sets a global in all Lua scripts.",
         setOn(&PlayState::setOnLuas)},
        {"callOnScripts",
         "function, arguments = {}, ignoreStops = false, ignoreSelf = true, exclusions = {}, excludedValues = nil",
         "Calls that function in all scripts that have it. They answer by setVar.", callOn(&PlayState::callOnScripts)},
        {"callOnLuas",
         "function, arguments = {}, ignoreStops = false, ignoreSelf = true, exclusions = {}, excludedValues = nil",
         "Calls that function in all Lua scripts.", callOn(&PlayState::callOnLuas)},
        {"callOnHScript",
         "function, arguments = {}, ignoreStops = false, ignoreSelf = true, exclusions = {}, excludedValues = nil",
         "Calls that function in all Haxe scripts.", callOn(&PlayState::callOnHScript)},
        {"callScript", "file, function, arguments = {}", "Calls a function of one running Lua script.",
         [](const std::string& file, const std::string& function, const List<Value>& arguments) {
             // A file that isn't running is passed over silently, and what the function returns is
             // dropped.
             if (const auto script = luaScript(BriskoLua::findScript(file))) script->call(function, arguments);
         }},
        {"getGlobalFromScript", "file, variable", "A number, text or boolean from another Lua script.", getGlobal},
        {"setGlobalFromScript", "file, variable, value", "Sets a global in another Lua script.",
         [](const std::string& file, const std::string& name, const Value& value) {
             // Goes through the whole array instead of using luaScript, because several copies of
             // one file can run and each of them gets the value.
             const auto path = BriskoLua::findScript(file);
             for (const auto& script : PlayState::instance->luaArray)
                 if (path && script && script->scriptName == *path) script->set(name, value);
         }},
        {"isRunning", "file", "Whether that Lua script runs.",
         [](const std::string& file) { return bool(luaScript(BriskoLua::findScript(file))); }},
        {"setVar", "name, value",
         "Keeps a value for all scripts, of either language. Returns it. getProperty and its like then find it in "
         "place of every field of that name: \"x\" is a bad name.",
         [](const std::string& name, const Value& value) {
             // The values hang on the PlayState, so scripts of both languages share them and a new
             // PlayState doesn't take them over from here.
             PlayState::instance->variables.set(name, value);
             return value;
         }},
        {"getVar", "name", "A value that a script has kept.",
         [](const std::string& name) { return PlayState::instance->variables.get(name); }},
        {"addLuaScript", "file, ignoreAlreadyRunning = false",
         "Starts another Lua script. Once the song is set up, nothing calls its onCreatePost.",
         [](const std::string& file, bool again) {
             // With again set, the search for a running copy is skipped and add starts another
             // one.
             const auto path = BriskoLua::findScript(file);
             add("addLuaScript", path, !again && luaScript(path),
                 [](const std::string& script) { make<BriskoLua>(script); });
         }},
        {"addHScript", "file, ignoreAlreadyRunning = false",
         "Starts another Haxe script. Once the song is set up, nothing calls its onCreatePost.",
         [](const std::string& file, bool again) {
             // The ending ".hx" makes findScript look for a Haxe file; removeHScript has to pass
             // the same, or the paths wouldn't match.
             const auto path = BriskoLua::findScript(file, ".hx");
             add("addHScript", path, !again && haxeScript(path),
                 [](const std::string& script) { PlayState::instance->initHScript(script); });
         }},
        {"removeLuaScript", "file",
         "Ends a running Lua script, its own once this function has returned. Returns whether there was one.",
         [](const std::string& file, bool never) {
             // A true second argument acts as if no script had been found: nothing is ended, and
             // the complaint and false follow.
             const auto script = never ? nullptr : luaScript(BriskoLua::findScript(file));
             if (!removeScript("removeLuaScript", file, script)) return false;
             // The Ref held here keeps the object alive past stop(), so its name can still be read
             // for the trace.
             script->stop();
             trace("Closing script " + script->scriptName);
             return true;
         }},
        {"removeHScript", "file", "Ends a running Haxe script. Returns whether there was one.",
         [](const std::string& file, bool never) {
             const auto script = never ? nullptr : haxeScript(BriskoLua::findScript(file, ".hx"));
             if (!removeScript("removeHScript", file, script)) return false;
             // Here the trace comes first, so origin is read before destroy().
             trace("Closing script " + script->origin.value_or(""));
             script->destroy();
             return true;
         }},
        {"loadSong", "name = nil, difficulty = -1", "Leaves for another song; without a name for this one again.",
         loadSong},
        {"getModSetting", "setting, mod = nil", "What the player has chosen in the settings of a mod.", getModSetting},
        {"debugPrint", "text, color = \"WHITE\"", "Writes a line onto the screen.",
         [](const Value& text, const Maybe<std::string>& color) {
             PlayState::instance->addTextToDebug(text.to<std::string>(),
                                                 backend::CoolUtil::colorFromString(color.value_or("WHITE")));
         }},
        {"close", "", "Ends this script, once the function that runs has returned.", close},
    };
}

} // namespace vexillua
