/*
 * Keeps the old callback names working. Each function names its replacement in a warning on the
 * screen and then does the work itself, except the two for music, which warn afterwards. Those for
 * Lua sprites reach their sprite through withSprite and leave everything as it is when the tag is
 * unknown. The others look for a character, the music or any object by name.
 */
#include "backend/CoolUtil.hpp"
#include "core/TextTools.hpp"
#include "engine/FlxG.hpp"
#include "objects/Character.hpp"
#include "states/PlayState.hpp"
#include "vexillua/BriskoLua.hpp"
#include "vexillua/Callbacks.hpp"
#include "vexillua/LuaUtils.hpp"
#include "vexillua/ModchartSprite.hpp"

namespace vexillua {

using states::PlayState;

namespace {
// The false leaves it to the script's own settings whether the line appears, and the true marks it
// as a deprecation.
void warn(const std::string& old, const std::string& instead) {
    BriskoLua::luaTrace(old + " is deprecated! Use " + instead, false, true);
}

// Does it with the sprite of that tag; false when there is none.
template <class Call> bool withSprite(const std::string& tag, const Call& call) {
    // The sprite is passed by reference and only for the time of the call. What the call returns
    // is dropped, so a caller that wants a result has to carry it out through a captured variable,
    // as getPropertyLuaSprite does.
    const auto sprites = PlayState::instance->modchartSprites;
    if (!sprites.has(tag)) return false;
    call(*sprites.get(tag).as<ModchartSprite>());
    return true;
}

// Starts an animation only when the sprite has none yet. The first one added therefore shows at
// once, and adding further ones doesn't interrupt it.
void playFirst(const FlxSprite& sprite, const std::string& animation) {
    if (!sprite.animation->curAnim) sprite.animation->play(animation, true);
}

bool addAnimationByIndicesLoop(const std::string& tag, const std::string& name, const std::string& prefix,
                               const Value& indices, Or<int, 24> framerate) {
    warn("addAnimationByIndicesLoop", "addAnimationByIndices instead");
    // The last argument is what the old name promises: the animation loops.
    return LuaUtils::addAnimByIndices(tag, name, prefix, indices, framerate, true);
}

bool objectPlayAnimation(const std::string& tag, const std::string& name, bool forced, int frame) {
    warn("objectPlayAnimation", "playAnim instead");
    // Objects made by scripts come first. Only when none has this tag is it read as the name of a
    // field, so a script's sprite hides a field of the same name.
    auto sprite = PlayState::instance->getLuaObject(tag, false).to<Ref<FlxSprite>>();
    if (!sprite) sprite = LuaUtils::getField(tag).to<Ref<FlxSprite>>();
    // The false means forwards; frame is where it starts, 0 when the script gives none.
    if (sprite) sprite->animation->play(name, forced, false, frame);
    // Tells whether a sprite was found, not whether it has an animation of that name.
    return bool(sprite);
}

void characterPlayAnim(const std::string& who, const std::string& name, bool forced) {
    warn("characterPlayAnim", "playAnim instead");
    const Ref<PlayState> song = PlayState::instance;
    const std::string wanted = toLower(who);
    // Case doesn't matter, and every name other than these three means the player.
    const auto character = wanted == "dad"                            ? song->dad
                           : wanted == "gf" || wanted == "girlfriend" ? song->gf
                                                                      : song->boyfriend;
    // The girlfriend may be missing, so the pointer is tested first. An animation without an entry
    // among the offsets is passed over silently.
    if (character && character->animOffsets.has(name)) character->playAnim(name, forced);
}

void luaSpriteMakeGraphic(const std::string& tag, int width, int height, const std::string& color) {
    warn("luaSpriteMakeGraphic", "makeGraphic instead");
    // The answer of withSprite is ignored, so a wrong tag leaves the script with the warning alone
    // and no error.
    withSprite(tag, [&](ModchartSprite& sprite) {
        sprite.makeGraphic(width, height, backend::CoolUtil::colorFromString(color));
    });
}

// Missing values count as 24 frames a second and a looping animation. An animation added this way
// starts by itself if it is the sprite's first.
void luaSpriteAddAnimationByPrefix(const std::string& tag, const std::string& name, const std::string& prefix,
                                   Or<int, 24> framerate, Or<bool, true> loop) {
    warn("luaSpriteAddAnimationByPrefix", "addAnimationByPrefix instead");
    withSprite(tag, [&](ModchartSprite& sprite) {
        sprite.animation->addByPrefix(name, prefix, double(framerate), loop);
        playFirst(sprite, name);
    });
}

void luaSpriteAddAnimationByIndices(const std::string& tag, const std::string& name, const std::string& prefix,
                                    const std::string& indices, Or<int, 24> framerate) {
    warn("luaSpriteAddAnimationByIndices", "addAnimationByIndices instead");
    withSprite(tag, [&](ModchartSprite& sprite) {
        // The indices arrive as one text here and have to be split into numbers first. The final
        // false makes the animation play once, unlike the one by prefix, which loops unless told
        // otherwise.
        sprite.animation->addByIndices(name, prefix, LuaUtils::readIndices(indices), "", double(framerate), false);
        playFirst(sprite, name);
    });
}

void luaSpritePlayAnimation(const std::string& tag, const std::string& name, bool forced) {
    warn("luaSpritePlayAnimation", "playAnim instead");
    withSprite(tag, [&](ModchartSprite& sprite) { sprite.animation->play(name, forced); });
}

bool setLuaSpriteCamera(const std::string& tag, const std::string& camera) {
    warn("setLuaSpriteCamera", "setObjectCamera instead");
    // The list is replaced, not extended: afterwards the sprite is drawn by this one camera only.
    if (withSprite(tag, [&](ModchartSprite& sprite) { sprite.cameras = {LuaUtils::cameraFromString(camera)}; }))
        return true;
    BriskoLua::luaTrace("Lua sprite with tag: " + tag + " doesn't exist!");
    return false;
}

// Returns false for an unknown tag but writes no line about it, unlike setLuaSpriteCamera.
bool setLuaSpriteScrollFactor(const std::string& tag, double x, double y) {
    warn("setLuaSpriteScrollFactor", "setScrollFactor instead");
    return withSprite(tag, [&](ModchartSprite& sprite) { sprite.scrollFactor->set(x, y); });
}

bool scaleLuaSprite(const std::string& tag, double x, double y) {
    warn("scaleLuaSprite", "scaleObject instead");
    return withSprite(tag, [&](ModchartSprite& sprite) {
        sprite.scale->set(x, y);
        // Has to follow the scaling, because the hitbox is computed from it: a frame 100 wide at
        // scale 2 gets a width of 200. Before it, the box would keep the old size.
        sprite.updateHitbox();
    });
}

Value getPropertyLuaSprite(const std::string& tag, const std::string& path) {
    warn("getPropertyLuaSprite", "getProperty instead");
    // Stays null when there is no such sprite, so the script gets nil, just as it does for a field
    // that holds null.
    Value found;
    withSprite(tag, [&](ModchartSprite& sprite) { found = LuaUtils::getGroupStuff(&sprite, path); });
    return found;
}

bool setPropertyLuaSprite(const std::string& tag, const std::string& path, const Value& value) {
    warn("setPropertyLuaSprite", "setProperty instead");
    // True means that the sprite exists and the value was handed on.
    if (withSprite(tag, [&](ModchartSprite& sprite) { LuaUtils::setGroupStuff(&sprite, path, value); })) return true;
    BriskoLua::luaTrace("setPropertyLuaSprite: Lua sprite with tag: " + tag + " doesn't exist!");
    return false;
}

// Needs music to be loaded, since the fade goes straight to it. A missing start counts as silence
// and a missing target as full volume.
void musicFadeIn(double duration, double from, Or<double, 1.0> to) {
    FlxG::sound->music->fadeIn(duration, from, to);
    warn("musicFadeIn", "soundFadeIn instead.");
}

// A missing target is 0, so by default the music fades to silence.
void musicFadeOut(double duration, double to) {
    FlxG::sound->music->fadeOut(duration, to);
    warn("musicFadeOut", "soundFadeOut instead.");
}
} // namespace

// The defaults in the texts have to match the signatures. A plain bool, number or string turns a
// missing argument into false, 0 or an empty text; the defaults of 24, true and 1 exist only
// because those parameters are declared with Or<…>. Changing one means changing both.
Callbacks deprecatedFunctions() {
    return {
        {"addAnimationByIndicesLoop", "tag, name, prefix, indices, framerate = 24", "Now addAnimationByIndices.",
         addAnimationByIndicesLoop},
        {"objectPlayAnimation", "tag, name, forced = false, startFrame = 0", "Now playAnim.", objectPlayAnimation},
        {"characterPlayAnim", "character, name, forced = false", "Now playAnim.", characterPlayAnim},
        {"luaSpriteMakeGraphic", "tag, width, height, color", "Now makeGraphic.", luaSpriteMakeGraphic},
        {"luaSpriteAddAnimationByPrefix", "tag, name, prefix, framerate = 24, loop = true", "Now addAnimationByPrefix.",
         luaSpriteAddAnimationByPrefix},
        {"luaSpriteAddAnimationByIndices", "tag, name, prefix, indices, framerate = 24", "Now addAnimationByIndices.",
         luaSpriteAddAnimationByIndices},
        {"luaSpritePlayAnimation", "tag, name, forced = false", "Now playAnim.", luaSpritePlayAnimation},
        {"setLuaSpriteCamera", "tag, camera = \"\"", "Now setObjectCamera.", setLuaSpriteCamera},
        {"setLuaSpriteScrollFactor", "tag, x, y", "Now setScrollFactor.", setLuaSpriteScrollFactor},
        {"scaleLuaSprite", "tag, x, y", "Now scaleObject.", scaleLuaSprite},
        {"getPropertyLuaSprite", "tag, path", "Now getProperty.", getPropertyLuaSprite},
        {"setPropertyLuaSprite", "tag, path, value", "Now setProperty.", setPropertyLuaSprite},
        {"musicFadeIn", "duration, from = 0, to = 1", "Now soundFadeIn.", musicFadeIn},
        {"musicFadeOut", "duration, to = 0", "Now soundFadeOut.", musicFadeOut},
    };
}

} // namespace vexillua
