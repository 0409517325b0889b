/*
 * Finds, starts and calls the song's scripts, Lua ones in luaArray and Haxe-syntax ones in
 * hscriptArray. A hook goes through callOnScripts to the Lua scripts first and, if they gave no
 * answer that counts, on to the others; values go to both kinds through setOnScripts. Scripts can
 * start or close others while a hook runs, so each walk fixes its count at the start and HookWalk
 * puts off the removal of closed Lua scripts. Errors end up in addTextToDebug, and the shaders and
 * objects that scripts ask for by name are looked up here as well.
 */
#include "states/PlayState.hpp"

#include "backend/ClientPrefs.hpp"
#include "backend/Mods.hpp"
#include "backend/Paths.hpp"
#include "core/Files.hpp"
#include "core/TextTools.hpp"
#include "core/Trace.hpp"
#include "engine/FlxG.hpp"
#include "engine/pictures/Shader.hpp"
#include "engine/text/FlxText.hpp"
#include "engine/values/FlxColor.hpp"
#include "interpreter/Budget.hpp"
#include "vexillua/BriskoLua.hpp"
#include "vexillua/DebugLuaText.hpp"
#include "vexillua/HScript.hpp"
#include "vexillua/LuaUtils.hpp"

namespace states {

using backend::ClientPrefs;
using backend::Mods;
using backend::Paths;
using vexillua::BriskoLua;
using vexillua::HScript;
using vexillua::LuaUtils;

namespace {
// The mods' own before the game's.
std::optional<std::string> findScript(const std::string& file) {
    if (const auto own = Paths::find(Paths::modFolders(file))) return own;
    return Paths::find(Paths::getSharedPath(file));
}

// The first line of an error, with its end; the rest says where it passed.
std::string summary(const std::string& text) { return text.substr(0, text.find('\n')); }

// Each language has a stop of its own that ends the walk over its scripts; Function_StopAll does
// so in both.
bool isStop(const Value& value, const Value& ofThisKind) {
    return value == ofThisKind || value == LuaUtils::Function_StopAll;
}

// Hooks run within hooks. Closed scripts leave the list when nobody walks it any more.
class HookWalk {
public:
    explicit HookWalk(const List<Ref<BriskoLua>>& scripts)
        : scripts(scripts) {
        ++depth;
    }
    ~HookWalk() {
        // An inner walk must not erase, because the outer one still goes by index and would skip a
        // script once the list had shifted.
        if (--depth > 0) return;
        // From the back, so that an erased entry doesn't move those still to be looked at.
        for (size_t i = scripts.size(); i-- > 0;)
            if (scripts[i] && scripts[i]->closed) scripts.erase(i);
    }

private:
    const List<Ref<BriskoLua>> scripts;
    // Shared by all walks, which is how an inner one knows that it is nested.
    static inline int depth = 0;
};

// So that the song goes on.
void endScripts(PlayState& song) {
    for (const auto& script : song.luaArray)
        if (script) script->stop();
    for (const auto& script : song.hscriptArray)
        if (script) script->destroy();
    song.hscriptArray.clear();
    song.addTextToDebug("The scripts of this song were stopped because they take too much memory", FlxColor::RED);
}
} // namespace

void PlayState::startScriptsIn(const std::string& folder) {
    // Asked for its effect alone: an old report would otherwise make the first hook of this song
    // end its scripts.
    interpreter::Budget::wasExhausted(); // by the last song, which is over
    for (const std::string& place : Mods::directoriesWithFile(Paths::getSharedPath(), folder))
        for (const std::string& name : files::list(place)) {
            // The lower-case name serves just to tell the ending, so "A.LUA" is found too; the
            // path keeps its spelling.
            const std::string path = place + (place.ends_with('/') ? "" : "/") + name, lower = toLower(name);
            if (lower.ends_with(".lua")) make<BriskoLua>(path);
            else if (lower.ends_with(".hx")) initHScript(path);
        }
}

bool PlayState::startLuasNamed(const std::string& file) {
    const auto path = findScript(file);
    if (!path) return false;
    // One script per path. False therefore means either that no such file was found or that it
    // runs already.
    for (const auto& script : luaArray)
        if (script && script->scriptName == *path) return false;
    make<BriskoLua>(*path);
    return true;
}

bool PlayState::startHScriptsNamed(const std::string& file) {
    const auto path = findScript(file);
    if (!path) return false;
    for (const auto& script : hscriptArray)
        if (script && script->origin == *path) return false;
    initHScript(*path);
    return true;
}

void PlayState::startCharacterScripts(const std::string& name) {
    startLuasNamed("characters/" + name + ".lua");
    startHScriptsNamed("characters/" + name + ".hx");
}

void PlayState::initHScript(const std::string& file) {
    const auto script = make<HScript>(Value(), file);
    if (script->parsingException) {
        addTextToDebug("ERROR ON LOADING: " + script->parsingException->message, FlxColor::RED);
        return script->destroy();
    }
    // Listed before onCreate, so that hooks and values set off by onCreate reach this script too.
    // If onCreate fails, it is taken out again below.
    hscriptArray.push(script);
    if (!script->exists("onCreate")) return;
    const auto result = script->call("onCreate");
    if (result->succeeded) return trace("initialized tea interp successfully: " + file);
    for (const auto& error : result->exceptions)
        if (error) addTextToDebug("ERROR (" + file + ": onCreate) - " + summary(error->message), FlxColor::RED);
    script->destroy();
    hscriptArray.remove(script);
    trace("failed to initialize tea interp!!! (" + file + ")");
}

// The Haxe-syntax scripts hear of a hook only if no Lua script had an answer.
Value PlayState::callOnScripts(const std::string& hook, const List<Value>& arguments, bool ignoreStops,
                               const List<std::string>& exclusions, const List<Value>& excludedValues) {
    if (luaArray.empty() && hscriptArray.empty()) return LuaUtils::Function_Continue;
    const List<Value> given = arguments ? arguments : List<Value>();
    // Answers in this list count as no answer. Without one given, that is Function_Continue alone.
    const List<Value> ignored = excludedValues ? excludedValues : List<Value>{LuaUtils::Function_Continue};
    const Value result = callOnLuas(hook, given, ignoreStops, exclusions, ignored);
    if (!result.isNull() && !ignored.contains(result)) return result;
    return callOnHScript(hook, given, ignoreStops, exclusions, ignored);
}

Value PlayState::callOnLuas(const std::string& hook, const List<Value>& arguments, bool ignoreStops,
                            const List<std::string>& exclusions, const List<Value>& excludedValues) {
    Value result = LuaUtils::Function_Continue;
    // Checked before the walk begins, so no script is stopped here by this call while its own loop
    // is still going through them.
    if (interpreter::Budget::wasExhausted()) endScripts(*this);
    if (luaArray.empty()) return result;
    const List<Value> given = arguments ? arguments : List<Value>();
    const List<Value> ignored = excludedValues ? excludedValues : List<Value>{LuaUtils::Function_Continue};
    const HookWalk walk(luaArray);
    const size_t count = luaArray.size(); // those started meanwhile don't hear of it
    for (size_t i = 0; i < count; ++i) {
        // A reference of its own keeps the script alive through the call, even if the hook changes
        // the list.
        const auto script = luaArray[i];
        if (!script || script->closed || (exclusions && exclusions.contains(script->scriptName))) continue;
        const Value value = script->call(hook, given);
        if (value.isNull() || ignored.contains(value)) continue;
        // The last answer that counts wins. If three scripts answer 5, Function_StopLua and 7, the
        // result is Function_StopLua and the third isn't called; with ignoreStops all three are
        // called and the result is 7.
        result = value;
        if (!ignoreStops && isStop(value, LuaUtils::Function_StopLua)) break;
    }
    return result;
}

Value PlayState::callOnHScript(const std::string& hook, const List<Value>& arguments, bool ignoreStops,
                               const List<std::string>& exclusions, const List<Value>& excludedValues) {
    Value result = LuaUtils::Function_Continue;
    const size_t count = hscriptArray.size(); // those started meanwhile don't hear of it
    for (size_t i = 0; i < count; ++i) {
        const auto script = hscriptArray[i];
        if (!script || !script->hasFunction(hook) || (exclusions && exclusions.contains(script->origin.value_or(""))))
            continue;
        const auto answer = script->call(hook, arguments);
        if (!answer->succeeded) {
            // A script that fails in a hook is reported with its first error and passed over; it
            // stays in the list and the others still get their turn.
            if (const auto error = answer->exceptions[0])
                addTextToDebug("ERROR (" + answer->calledFunction + ") - " + summary(error->message), FlxColor::RED);
            continue;
        }
        const Value& value = answer->returnValue;
        // Unlike in callOnLuas, Function_Continue is dropped here even if the caller's own list of
        // excluded values lacks it.
        if (value.isNull() || value == LuaUtils::Function_Continue) continue;
        if (excludedValues && excludedValues.contains(value)) continue;
        if (!ignoreStops && isStop(value, LuaUtils::Function_StopHScript)) return value;
        result = value;
    }
    return result;
}

void PlayState::setOnScripts(const std::string& name, const Value& value, const List<std::string>& exclusions) {
    setOnLuas(name, value, exclusions);
    setOnHScript(name, value, exclusions);
}

void PlayState::setOnLuas(const std::string& name, const Value& value, const List<std::string>& exclusions) {
    for (const auto& script : luaArray)
        if (script && !(exclusions && exclusions.contains(script->scriptName))) script->set(name, value);
}

void PlayState::setOnHScript(const std::string& name, const Value& value, const List<std::string>& exclusions) {
    for (const auto& script : hscriptArray) {
        if (!script || (exclusions && exclusions.contains(script->origin.value_or("")))) continue;
        // Noted once per name, however many scripts receive the value.
        if (!instancesExclude.contains(name)) instancesExclude.push(name);
        script->set(name, value);
    }
}

// Newest on top, below the frame counter: every line moves down by the height of the new one. What repeats only counts
// up, so that its cause stays on the screen.
void PlayState::addTextToDebug(const std::string& text, int color) {
    using vexillua::DebugLuaText;
    // The log comes first, since messages can arrive before placeStage has made the group that
    // shows them.
    writeLog(text);
    if (!luaDebugGroup) return;
    for (const auto& other : luaDebugGroup->members)
        if (const auto line = other.as<DebugLuaText>(); line && line->repeats(text)) return;
    const auto line = luaDebugGroup->recycle(&classOf<DebugLuaText>()).as<DebugLuaText>();
    line->show(text, color);
    // The counter's space shrinks as the scale grows: at scale 2 the top is 20, at scale 5 the 8
    // is raised to 10.
    const double counter = 40 / FlxG::fit.scale, top = ClientPrefs::data->showFPS ? std::max(10.0, counter) : 10;
    // One step above its place, because the move below includes the new line: with a top of 10 and
    // a height of 20 it starts at -12 and 22 more bring it to 10.
    line->setPosition(10, top - 2 - line->height);
    luaDebugGroup->forEachAlive(
        [height = line->height + 2](const Ref<FlxText>& other) { other->set_y(other->y + height); });
    luaDebugGroup->add(line);
}

// What scripts know by that tag.
Value PlayState::getLuaObject(const std::string& tag, Or<bool, true> text) {
    // A sprite hides a text of the same tag, and both hide a variable. With text false, texts are
    // passed over.
    if (modchartSprites.has(tag)) return modchartSprites.get(tag);
    if (text && modchartTexts.has(tag)) return modchartTexts.get(tag);
    return variables.get(tag).to<Ref<FlxSprite>>();
}

bool PlayState::initLuaShader(const std::string& name, Or<int, 120>) {
    if (!ClientPrefs::data->shaders) return false;
    if (runtimeShaders.has(name)) {
        FlxG::log->warn("Shader " + name + " was already initialized!");
        return true;
    }
    for (const std::string& folder : Mods::directoriesWithFile(Paths::getSharedPath(), "shaders/")) {
        // Nothing found here means that the next folder is tried; the first folder with the shader
        // wins.
        const List<Value> halves = LuaUtils::readShader(folder + "/" + name);
        if (!halves) continue;
        runtimeShaders.set(name, halves);
        return true;
    }
    addTextToDebug("Missing shader " + name + " .frag AND .vert files!", FlxColor::RED);
    return false;
}

Value PlayState::createRuntimeShader(const std::string& name) {
    // Callers get a shader in every case: a plain one if shaders are off or the sources can't be
    // found.
    if (!ClientPrefs::data->shaders) return make<FlxRuntimeShader>();
    // The lookup comes first because initLuaShader warns about a name it already knows.
    if (!runtimeShaders.has(name) && !initLuaShader(name)) {
        FlxG::log->warn("Shader " + name + " is missing!");
        return make<FlxRuntimeShader>();
    }
    const List<Value> sources = runtimeShaders.get(name);
    return make<FlxRuntimeShader>(sources[0].to<Maybe<std::string>>(), sources[1].to<Maybe<std::string>>());
}

} // namespace states
