#pragma once

#include "core/Class.hpp"
#include "engine/time/FlxTween.hpp"

class FlxAnimationController;
class FlxCamera;
class FlxGraphic;
class FlxSprite;
class FlxSpriteGroup;
class FlxText;
enum class BlendMode;

namespace vexillua {

// What both script hosts share: the return markers, objects by name, and texts that stand for things of the engine.
class LuaUtils {
public:
    // What a hook returns to say how to go on.
    static inline const Value Function_Stop = "##VEXILLUA_FUNCTIONSTOP";
    static inline const Value Function_Continue = "##VEXILLUA_FUNCTIONCONTINUE";
    static inline const Value Function_StopLua = "##VEXILLUA_FUNCTIONSTOPLUA";
    static inline const Value Function_StopHScript = "##VEXILLUA_FUNCTIONSTOPHSCRIPT";
    static inline const Value Function_StopAll = "##VEXILLUA_FUNCTIONSTOPALL";

    // Names. Who uses which:
    //
    //     getProperty, setProperty               getPath, setPath: "boyfriend.scale.x", "unspawnNotes[3].strumTime"
    //     loadGraphic, getObjectOrder, shaders…  findObject: tag or field, or a path; texts count
    //     scaleObject, setObjectCamera…          findSprite: a tag as it stands, else findObject
    //     playAnim, makeGraphic…                 getObjectDirectly without texts: never a path
    //     updateHitbox, objectsOverlap           getLuaObject, else getField
    //
    // All but getField and getGroupStuff look into the song's `variables` before an object's own fields.
    static Value getPath(const std::string& path, bool allowMaps = false);
    static Value setPath(const std::string& path, const Value& value, bool allowMaps = false); // returns the value
    static Value findObject(const std::string& path);
    static Ref<FlxSprite> findSprite(const std::string& name);
    static Value getField(const std::string& name); // of the current target

    static Value getTargetInstance(); // the song, or the game-over screen while it is up
    static Value getObjectDirectly(const std::string& name, Or<bool, true> texts = {}, bool allowMaps = false);
    static Value getPropertyLoop(const List<std::string>& segments, Or<bool, true> texts = {},
                                 Or<bool, true> stopBeforeLast = {}, bool allowMaps = false);
    static Value getVarInArray(const Value& owner, const std::string& segment, bool allowMaps = false);
    static Value setVarInArray(const Value& owner, const std::string& segment, const Value& value,
                               bool allowMaps = false);
    static Value getGroupStuff(const Value& owner, const std::string& path, bool allowMaps = false);
    static Value setGroupStuff(const Value& owner, const std::string& path, const Value& value, bool allowMaps = false);
    static bool isMap(const Value& value);
    static bool isOfTypes(const Value& value, const List<const Class*>& types);
    static Ref<FlxText> getTextObject(const std::string& name);
    static Ref<FlxSpriteGroup> getLowestCharacterGroup();
    static std::string typeToString(int type);

    // Tags: one object each. A new one ends the old one.
    static Value tweenPrepare(const std::string& tag, const std::string& path);
    static Ref<Record> getLuaTween(const Value& options);
    static FlxTweenType getTweenTypeByString(const std::string& name = "");
    static Function getTweenEaseByString(const std::string& name = "");
    static void cancelTween(const std::string& tag);
    static void cancelTimer(const std::string& tag);
    static void resetSpriteTag(const std::string& tag);
    static void resetTextTag(const std::string& tag);

    static Ref<FlxGraphic> findImage(const std::string& name, bool allowGPU = true);
    static void loadFrames(const Ref<FlxSprite>& sprite, const std::string& image, const std::string& kind);
    static bool addAnimByIndices(const std::string& object, const std::string& name, const std::string& prefix,
                                 const Value& indices = {}, Or<int, 24> framerate = {}, bool loop = false);
    // Plays it if it is the sprite's first one, with its offset if the sprite keeps any.
    static void playFirstAnimation(const Value& sprite, const std::string& name);
    static List<int> readIndices(const Value& indices); // a list or "0, 2, 4"; without any the first frame
    static BlendMode blendModeFromString(const std::string& name);
    static Ref<FlxCamera> cameraFromString(const std::string& name);
    static std::string getBuildTarget() { return "linux"; }
    // The fragment and the vertex half of a shader at that path, each null without its file; no list without both.
    static List<Value> readShader(const std::string& path);

    static Maybe<std::string> modOf(const std::string& script); // "mods/this/…", if that mod is on
    // A player's choice in the settings of a mod, else what the mod gives as default.
    static Value getModSetting(const std::string& key, const Maybe<std::string>& mod = {});
};

} // namespace vexillua
