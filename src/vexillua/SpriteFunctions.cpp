/*
 * Lets scripts make sprites, fill them with images or atlas frames, and define and play
 * animations. makeLuaSprite and makeAnimatedLuaSprite both go through makeSprite, which stores the
 * result under its tag in the running song's modchartSprites; showing it is a separate call. The
 * other calls take the name of an object, resolve it through LuaUtils and work on what they find.
 * addAnimationByPrefix, addAnimation and addOffset answer false when the object cannot take them.
 */
#include "backend/CoolUtil.hpp"
#include "backend/Paths.hpp"
#include "core/TextTools.hpp"
#include "engine/objects/FlxSprite.hpp"
#include "states/PlayState.hpp"
#include "vexillua/Callbacks.hpp"
#include "vexillua/LuaUtils.hpp"
#include "vexillua/ModchartSprite.hpp"

namespace vexillua {

using backend::Paths, states::PlayState;

namespace {
// A tag has no periods, which would make it a path. It ends the sprite that had it.
Ref<ModchartSprite> makeSprite(std::string tag, double x, double y, const std::function<void(ModchartSprite&)>& load) {
    // Cleaned first, because the reset and the set below must agree on the key: "a.b" is "ab" in
    // both.
    tag = replaceAll(std::move(tag), ".", "");
    LuaUtils::resetSpriteTag(tag);
    const auto sprite = make<ModchartSprite>(x, y);
    // Loaded before it is stored: if loading throws, the tag leads to no half-made sprite, though
    // the former one is already reset.
    load(*sprite);
    PlayState::instance->modchartSprites.set(tag, sprite);
    return sprite;
}

// The animations of the object with that whole name, texts left out.
Ref<FlxAnimationController> animationsOf(const Value& object) {
    // Null is passed on, so callers need a single test for a missing object and for one without
    // animations.
    return object.isNull() ? nullptr : object.get("animation").to<Ref<FlxAnimationController>>();
}

// Tries three ways in order: the object's own playAnim method, which comes first because it can
// apply offsets, then the player in its anim field, then the plain animation controller. Each gets
// the same four arguments.
bool playAnim(const std::string& name, const std::string& animation, bool forced, bool reverse, int startFrame) {
    const Value object = LuaUtils::getObjectDirectly(name, false);
    const std::initializer_list<Value> how{animation, forced, reverse, startFrame};
    if (object.has("playAnim")) object.call("playAnim", how);
    else if (const Value atlas = object.get("anim"); !atlas.isNull()) atlas.call("play", how);
    else object.get("animation").call("play", how);
    return true;
}
} // namespace

Callbacks spriteFunctions() {
    return {
        {"loadGraphic", "object, image, gridX = 0, gridY = 0",
         "Gives a sprite another image, cut into frames if a size is given.",
         [](const std::string& object, const std::string& image, int width, int height) {
             const auto sprite = LuaUtils::findObject(object).to<Ref<FlxSprite>>();
             // One nonzero size is enough to cut the image: 150 and 0 pass true, 0 and 0 pass
             // false and use it whole. An empty image name leaves the sprite as it is.
             if (sprite && !image.empty())
                 sprite->loadGraphic(LuaUtils::findImage(image), width != 0 || height != 0, width, height);
         }},
        {"loadFrames", "object, image, type = \"sparrow\"", "Gives a sprite the frames of an atlas.",
         [](const std::string& object, const std::string& image, const std::string& type) {
             const auto sprite = LuaUtils::findObject(object).to<Ref<FlxSprite>>();
             if (sprite && !image.empty()) LuaUtils::loadFrames(sprite, image, type);
         }},
        {"makeLuaSprite", "tag, image = nil, x = 0, y = 0", "Makes a sprite; addLuaSprite shows it.",
         [](const std::string& tag, const std::string& image, double x, double y) {
             makeSprite(tag, x, y, [&](ModchartSprite& sprite) {
                 // Without an image the sprite is stored bare, and makeGraphic or loadGraphic can
                 // fill it later.
                 if (!image.empty()) sprite.loadGraphic(LuaUtils::findImage(image));
             });
         }},
        {"makeAnimatedLuaSprite", "tag, image = nil, x = 0, y = 0, type = \"sparrow\"",
         "Makes a sprite with the frames of an atlas; addLuaSprite shows it.",
         [](const std::string& tag, const std::string& image, double x, double y, const std::string& type) {
             makeSprite(tag, x, y, [&](ModchartSprite& sprite) { LuaUtils::loadFrames(&sprite, image, type); });
         }},
        {"makeGraphic", "object, width = 256, height = 256, color = \"FFFFFF\"", "Makes a sprite a plain rectangle.",
         [](const std::string& object, Or<int, 256> width, Or<int, 256> height, const Maybe<std::string>& color) {
             // A colour that is not given becomes white.
             if (const auto sprite = LuaUtils::getObjectDirectly(object, false).to<Ref<FlxSprite>>())
                 sprite->makeGraphic(width, height, backend::CoolUtil::colorFromString(color.value_or("FFFFFF")));
         }},
        {"addAnimationByPrefix", "object, name, prefix, framerate = 24, loop = true",
         "Adds an animation of all frames whose names begin so. The first one plays at once.",
         [](const std::string& name, const std::string& animation, const std::string& prefix, Or<int, 24> framerate,
            Or<bool, true> loop) {
             // Kept as a Value, since playFirstAnimation needs the object itself and not only its
             // controller.
             const Value object = LuaUtils::getObjectDirectly(name, false);
             const auto animations = animationsOf(object);
             if (!animations) return false;
             animations->addByPrefix(animation, prefix, double(framerate), loop);
             LuaUtils::playFirstAnimation(object, animation);
             return true;
         }},
        {"addAnimation", "object, name, frames, framerate = 24, loop = true",
         "Adds an animation of frames by number, the first is 0. The first one plays at once.",
         [](const std::string& name, const std::string& animation, const List<int>& frames, Or<int, 24> framerate,
            Or<bool, true> loop) {
             const auto animations = animationsOf(LuaUtils::getObjectDirectly(name, false));
             if (!animations) return false;
             // A list that the script left out becomes an empty one, so add gets a real list.
             animations->add(animation, frames ? frames : List<int>(), double(framerate), loop);
             // Only when no animation is current; a later one is added without disturbing what
             // plays.
             if (!animations->curAnim) animations->play(animation, true);
             return true;
         }},
        {"addAnimationByIndices", "object, name, prefix, indices, framerate = 24, loop = false",
         "Adds an animation of some of the frames whose names begin so: \"0, 1, 5\" or a list.",
         LuaUtils::addAnimByIndices},
        {"playAnim", "object, name, forced = false, reverse = false, startFrame = 0",
         "Plays an animation, with its offset if the object keeps any.", playAnim},
        {"addOffset", "object, animation, x, y", "Moves the picture while that animation plays.",
         [](const std::string& name, const std::string& animation, double x, double y) {
             const Value object = LuaUtils::getObjectDirectly(name, false);
             // Asked first, because not every object keeps offsets; the script learns of it by
             // false.
             if (object.isNull() || !object.has("addOffset")) return false;
             object.call("addOffset", {animation, x, y});
             return true;
         }},
    };
}

} // namespace vexillua
