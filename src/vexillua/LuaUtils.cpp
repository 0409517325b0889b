/*
 * Turns the texts and loose values that scripts hand over into things of the engine: tween types,
 * easing curves, blend modes, cameras, atlas frames, animation indices and shader sources. Unknown
 * names of types, curves, blend modes and cameras fall back to a default instead of failing. The
 * tag functions work on maps held by PlayState::instance, so the song must exist before they are
 * called. tweenPrepare frees a tag before it looks up the new target, and addAnimByIndices relies
 * on readIndices for its frames and on playFirstAnimation to show the result.
 */
#include "vexillua/LuaUtils.hpp"

#include "backend/Paths.hpp"
#include "core/Files.hpp"
#include "core/TextTools.hpp"
#include "engine/objects/FlxSpriteGroup.hpp"
#include "engine/text/FlxText.hpp"
#include "engine/time/FlxTimer.hpp"
#include "platform/Gpu.hpp"
#include "states/PlayState.hpp"
#include "vexillua/BriskoLua.hpp"

#include <lua.hpp>

namespace vexillua {

using backend::Paths, states::PlayState;

namespace {
// Trims first and then lowers the case, so " PingPong " and "pingpong" name the same thing.
std::string plain(const std::string& name) { return toLower(trim(name)); }

// Ends what a tag stands for and frees the tag.
template <class T> void endTimed(const Map<Ref<T>>& tags, const std::string& tag) {
    if (!tags.has(tag)) return;
    // This reference keeps the object alive until the function ends, also after the map has let go
    // of it.
    const Ref<T> timed = tags.get(tag);
    timed->cancel();
    timed->destroy();
    tags.remove(tag);
}

// As endTimed, but a sprite is also on display: it is killed, taken out of the song and only then
// destroyed, so the song doesn't keep a destroyed member. A tag that isn't in the map is left
// alone, so callers needn't check.
template <class T> void endSprite(const Map<Ref<T>>& tags, const std::string& tag) {
    if (!tags.has(tag)) return;
    const Ref<T> sprite = tags.get(tag);
    sprite->kill();
    PlayState::instance->remove(sprite, true);
    sprite->destroy();
    tags.remove(tag);
}
} // namespace

std::string LuaUtils::typeToString(int type) {
    switch (type) {
    case LUA_TBOOLEAN:
        return "boolean";
    case LUA_TNUMBER:
        return "number";
    case LUA_TSTRING:
        return "string";
    case LUA_TTABLE:
        return "table";
    case LUA_TFUNCTION:
        return "function";
    default:
        // LUA_TNONE is -1 and LUA_TNIL is 0, so a missing argument reads as "nil" too. Userdata
        // and threads end up as "unknown".
        return type <= LUA_TNIL ? "nil" : "unknown";
    }
}

// --- Tags ---

Value LuaUtils::tweenPrepare(const std::string& tag, const std::string& path) {
    // The old tween ends even if the path then leads to no object.
    cancelTween(tag);
    return findObject(path);
}

Ref<Record> LuaUtils::getLuaTween(const Value& options) {
    // Options that are an empty table pass; only a null is refused, before any field is read.
    if (options.isNull()) throw Error("The tween's options are missing, {} will do");
    return new Record{
        {"type", getTweenTypeByString(options.get("type").to<std::string>())},
        {"startDelay", options.get("startDelay")},
        {"onUpdate", options.get("onUpdate")},
        {"onStart", options.get("onStart")},
        {"onComplete", options.get("onComplete")},
        {"loopDelay", options.get("loopDelay")},
        {"ease", getTweenEaseByString(options.get("ease").to<std::string>())},
    };
}

FlxTweenType LuaUtils::getTweenTypeByString(const std::string& name) {
    // " Loop " becomes "loop" and gives LOOPING, while a name that matches none of these plays
    // once.
    const std::string type = plain(name);
    if (type == "backward") return FlxTweenType::BACKWARD;
    if (type == "loop" || type == "looping") return FlxTweenType::LOOPING;
    if (type == "persist") return FlxTweenType::PERSIST;
    if (type == "pingpong") return FlxTweenType::PINGPONG;
    return FlxTweenType::ONESHOT;
}

// The engine's curves by their names in small letters.
Function LuaUtils::getTweenEaseByString(const std::string& name) {
    // Built on the first call and kept, with lowered keys, so "QuadOut" is found as "quadout".
    // Later calls cost one lookup.
    static const auto curves = [] {
        std::unordered_map<std::string, Function> all;
        const Class& eases = classOf<FlxEase>();
        for (const Member& ease : eases.statics())
            all[toLower(ease.name)] = Value(Kind::Class, &eases).get(ease.name).to<Function>();
        return all;
    }();
    const auto found = curves.find(plain(name));
    // The fallback uses at(), which throws if FlxEase has no static named "linear".
    return found == curves.end() ? curves.at("linear") : found->second;
}

void LuaUtils::cancelTween(const std::string& tag) { endTimed(PlayState::instance->modchartTweens, tag); }
void LuaUtils::cancelTimer(const std::string& tag) { endTimed(PlayState::instance->modchartTimers, tag); }
void LuaUtils::resetSpriteTag(const std::string& tag) { endSprite(PlayState::instance->modchartSprites, tag); }
void LuaUtils::resetTextTag(const std::string& tag) { endSprite(PlayState::instance->modchartTexts, tag); }

// --- Sprites and cameras ---

Ref<FlxGraphic> LuaUtils::findImage(const std::string& name, bool allowGPU) {
    const auto graphic = Paths::image(name, "", allowGPU);
    // A missing picture only gives a hint; the null still goes back, so the caller has to check
    // it.
    if (!graphic) hint("There is no picture images/" + name + ".png");
    return graphic;
}

void LuaUtils::loadFrames(const Ref<FlxSprite>& sprite, const std::string& image, const std::string& kind) {
    const std::string format = plain(kind);
    // Three spellings choose the packer format. Whatever else is given, a misspelt kind included,
    // is read as a Sparrow atlas.
    const bool packer = format == "packer" || format == "packeratlas" || format == "pac";
    sprite->set_frames(packer ? Paths::getPackerAtlas(image) : Paths::getSparrowAtlas(image));
    // The sprite itself is asked, after the frames were set, whether it got any.
    if (!sprite->frames) hint("There is no atlas images/" + image);
}

List<int> LuaUtils::readIndices(const Value& indices) {
    // No indices at all means frame 0, whereas a value that is neither list nor text gives an
    // empty list.
    if (indices.isNull()) return {0};
    const List<int> frames;
    if (indices.kind() == Kind::List) return indices.to<List<int>>();
    if (!indices.isString()) return frames;
    // A part that isn't a number counts as frame 0 rather than being dropped, so "0,x,4" gives 0,
    // 0, 4 and the later frames keep their places.
    for (const std::string_view index : split(trim(indices.asString()), ",")) frames.push(parseInt(index).value_or(0));
    return frames;
}

bool LuaUtils::addAnimByIndices(const std::string& object, const std::string& name, const std::string& prefix,
                                const Value& indices, Or<int, 24> framerate, bool loop) {
    // Texts are left out of the search. False comes back when there is no such object or it has no
    // animation controller.
    const Value sprite = getObjectDirectly(object, false);
    if (sprite.isNull()) return false;
    const auto controller = sprite.get("animation").to<Ref<FlxAnimationController>>();
    if (!controller) return false;
    controller->addByIndices(name, prefix, readIndices(indices), "", double(framerate), loop);
    playFirstAnimation(sprite, name);
    return true;
}

void LuaUtils::playFirstAnimation(const Value& sprite, const std::string& name) {
    const auto controller = sprite.get("animation").to<Ref<FlxAnimationController>>();
    // An animation that is already current stays, so adding more of them doesn't interrupt it. The
    // controller isn't checked here: callers must pass a sprite that has one.
    if (controller->curAnim) return;
    // playAnim goes first because it also applies the offset kept for that name, which the
    // controller knows nothing of.
    if (sprite.has("playAnim")) sprite.call("playAnim", {name, true});
    else controller->play(name, true);
}

BlendMode LuaUtils::blendModeFromString(const std::string& name) {
    const std::string mode = plain(name);
    // Names are compared in small letters, and the index of the matching case is cast to the enum,
    // so both must keep the same numbering.
    for (const auto& one : classOf<BlendMode>().cases())
        if (toLower(one->name) == mode) return BlendMode(one->index);
    return BlendMode::NORMAL;
}

Ref<FlxCamera> LuaUtils::cameraFromString(const std::string& name) {
    const PlayState& song = *PlayState::instance;
    // Only the case is evened out here, spaces are not trimmed. "HUD" gives camHUD, and a name not
    // listed gives the game camera.
    const std::string camera = toLower(name);
    if (camera == "camhud" || camera == "hud") return song.camHUD;
    if (camera == "camother" || camera == "other") return song.camOther;
    return song.camGame;
}

// Compiled at once, because who wears it first may come in the middle of a song.
List<Value> LuaUtils::readShader(const std::string& path) {
    // Null covers both a file that isn't found and one that can't be read.
    const auto read = [&](const char* extension) -> Value {
        const auto file = backend::Paths::find(path + extension);
        const auto source = file ? files::read(*file) : std::nullopt;
        return source ? Value(*source) : Value();
    };
    const Value fragment = read(".frag"), vertex = read(".vert");
    // The list itself is null here, not a list of two nulls, so callers can test the list alone.
    if (fragment.isNull() && vertex.isNull()) return List<Value>(Null());
    // Without a current GPU nothing is compiled ahead. A compile error is only reported: the
    // sources are still returned.
    if (const auto gpu = platform::Gpu::current()) {
        const auto program = gpu->program(fragment.to<std::string>(), vertex.to<std::string>(), false);
        if (!program->error().empty()) complain("Shader " + path + " doesn't compile: " + program->error());
    }
    return {fragment, vertex};
}

} // namespace vexillua

CLASS(vexillua::LuaUtils, "vexillua.LuaUtils") {
    STATICS(Function_Stop, Function_Continue, Function_StopLua, Function_StopHScript, Function_StopAll, getModSetting,
            getVarInArray, setVarInArray, isMap, setGroupStuff, getGroupStuff, getPropertyLoop, getObjectDirectly,
            getTextObject, isOfTypes, getTargetInstance, getLowestCharacterGroup, addAnimByIndices, loadFrames,
            resetTextTag, resetSpriteTag, cancelTween, tweenPrepare, cancelTimer, getTweenTypeByString,
            getTweenEaseByString, blendModeFromString, typeToString, cameraFromString, getLuaTween, getBuildTarget);
}
