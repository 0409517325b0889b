/*
 * Makes figures from texture atlases and gives them animations. They are kept in PlayState's
 * variables under their tag and aren't on the screen until addLuaSprite puts them there. An atlas
 * has to be loaded before its symbols can be used. Both ways of adding an animation go through
 * addAnimation, which finds the figure, runs the step it is given and starts the first animation.
 */
#include "backend/Paths.hpp"
#include "core/TextTools.hpp"
#include "states/PlayState.hpp"
#include "vexillua/Callbacks.hpp"
#include "vexillua/LuaUtils.hpp"
#include "vexillua/ModchartSprite.hpp"

namespace vexillua {

using states::PlayState;

namespace {
void makeFlxAnimateSprite(const std::string& name, double x, double y, const Maybe<std::string>& folder) {
    const Ref<PlayState> song = PlayState::instance;
    // A dot separates object and field in names such as boyfriend.x, so it can't be part of a tag:
    // "my.fox" is stored as "myfox".
    const std::string tag = replaceAll(name, ".", "");
    if (song->variables.has(tag)) {
        // Whatever held the tag before is taken off the screen and destroyed; otherwise it would
        // stay visible with no tag to reach it by. The calls go by name because variables can hold
        // values of many types.
        const Value old = song->variables.get(tag);
        old.call("kill");
        song->remove(old.to<Ref<FlxBasic>>(), true);
        old.call("destroy");
    }
    const auto sprite = make<ModchartAnimateSprite>(x, y);
    // Without a folder the figure starts without an atlas, and loadAnimateAtlas can supply one
    // later.
    if (folder) backend::Paths::loadAnimateAtlas(sprite, *folder);
    song->variables.set(tag, sprite);
}

void loadAnimateAtlas(const std::string& tag, const Value& folderOrImage, const Maybe<std::string>& spritemap,
                      const Maybe<std::string>& animation) {
    if (const auto sprite = PlayState::instance->variables.get(tag).to<Ref<FlxAnimate>>())
        backend::Paths::loadAnimateAtlas(sprite, folderOrImage, spritemap, animation);
}

// Adds an animation to the figure of that tag. The first one plays at once.
template <class Add> bool addAnimation(const std::string& tag, const std::string& name, const Add& add) {
    // An unknown tag gives false, but a tag that belongs to something other than a FlxAnimate is
    // an error.
    const Value found = PlayState::instance->variables.get(tag);
    if (found.isNull()) return false;
    const auto sprite = found.to<Ref<FlxAnimate>>();
    if (!sprite) throw Error("Invalid Cast");
    add(*sprite->anim);
    // Once something has played, a new animation is only added and doesn't interrupt it.
    if (*sprite->anim->lastPlayedAnim) return true;
    // An object's own playAnim is preferred where it has one; others are played through their
    // animation controller.
    if (found.has("playAnim")) found.call("playAnim", {name, true});
    else sprite->animation->play(name, true);
    return true;
}

bool addAnimationBySymbol(const std::string& tag, const std::string& name, const std::string& symbol,
                          Or<double, 24.0> framerate, bool loop, double x, double y) {
    // The lambda may capture by reference because addAnimation runs it before returning and
    // doesn't keep it.
    return addAnimation(
        tag, name, [&](const Ref<FlxAnim>& anim) { anim->addBySymbol(name, symbol, double(framerate), loop, x, y); });
}

bool addAnimationBySymbolIndices(const std::string& tag, const std::string& name, const std::string& symbol,
                                 const Value& indices, Or<double, 24.0> framerate, bool loop, double x, double y) {
    return addAnimation(tag, name, [&](const Ref<FlxAnim>& anim) {
        anim->addBySymbolIndices(name, symbol, LuaUtils::readIndices(indices), double(framerate), loop, x, y);
    });
}
} // namespace

Callbacks flxAnimateFunctions() {
    return {
        {"makeFlxAnimateSprite", "tag, x = 0, y = 0, folder = nil",
         "Makes a figure from a texture atlas in images/; addLuaSprite shows it.", makeFlxAnimateSprite},
        {"loadAnimateAtlas", "tag, folder, spritemap = nil, animation = nil", "Gives such a figure another atlas.",
         loadAnimateAtlas},
        {"addAnimationBySymbol", "tag, name, symbol, framerate = 24, loop = false, x = 0, y = 0",
         "Adds an animation that plays a symbol of the atlas.", addAnimationBySymbol},
        {"addAnimationBySymbolIndices",
         "tag, name, symbol, indices = \"0\", framerate = 24, loop = false, x = 0, y = 0",
         "The same with some of the symbol's frames, \"0,2,4\" or {0, 2, 4}.", addAnimationBySymbolIndices},
    };
}

} // namespace vexillua
