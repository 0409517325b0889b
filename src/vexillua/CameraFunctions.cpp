/*
 * Offers scripts the callbacks that move characters, steer and colour cameras, and read the
 * pointer or the points of sprites. The table holds functions alone: characters, cameras and
 * sprites are looked up by name at each call, so it outlives a change of song. What concerns
 * characters goes through PlayState::instance and therefore needs a running song.
 */
#include "backend/CoolUtil.hpp"
#include "core/TextTools.hpp"
#include "engine/FlxG.hpp"
#include "engine/objects/FlxSpriteGroup.hpp"
#include "engine/screens/FlxCamera.hpp"
#include "objects/Character.hpp"
#include "states/PlayState.hpp"
#include "vexillua/Callbacks.hpp"
#include "vexillua/LuaUtils.hpp"

namespace vexillua {

using backend::CoolUtil, states::PlayState;

namespace {
// Case doesn't matter, so "GF" and "girlfriend" give the same group. Any name that isn't listed,
// "bf" as well as a misspelt one, ends at the player's group.
Ref<FlxSpriteGroup> groupOf(const std::string& name) {
    const std::string who = toLower(name);
    const PlayState& song = *PlayState::instance;
    if (who == "gf" || who == "girlfriend") return song.gfGroup;
    if (who == "dad" || who == "opponent") return song.dadGroup;
    return song.boyfriendGroup;
}

// Here only "dad" picks the opponent, and what is neither that nor the girlfriend goes to the
// player. A song may have no girlfriend, so her pointer is tested, and then nobody dances.
void characterDance(const std::string& name) {
    const std::string who = toLower(name);
    const PlayState& song = *PlayState::instance;
    if (who == "dad") song.dad->dance();
    else if (who != "gf" && who != "girlfriend") song.boyfriend->dance();
    else if (song.gf) song.gf->dance();
}

// One side of a point that belongs to a sprite; 0 where there is no such sprite.
using Point = Ref<FlxPoint> (*)(const FlxSprite& sprite);
// Makes a callback from a way to get a point and a choice of side: coordinate(midpoint, false)
// returns the y of the sprite's middle. Both are captured by value, because scripts call the
// result long after these parameters are gone.
Function coordinate(Point point, bool isX) {
    return [=](const std::string& name) {
        const auto sprite = LuaUtils::findObject(name).to<Ref<FlxSprite>>();
        // Written as 0.0 because every return of the lambda must have the same type, double.
        if (!sprite) return 0.0;
        const auto place = point(*sprite);
        return isX ? double(place->x) : double(place->y);
    };
}
// These three share the signature of Point, so that coordinate can keep any of them as a plain
// function pointer and call it with nothing but the sprite.
Ref<FlxPoint> midpoint(const FlxSprite& sprite) { return sprite.getMidpoint(); }
Ref<FlxPoint> graphicMidpoint(const FlxSprite& sprite) { return sprite.getGraphicMidpoint(); }
Ref<FlxPoint> screenPosition(const FlxSprite& sprite) { return sprite.getScreenPosition(); }
} // namespace

// The positions read and set here belong to a character's group, not to the character inside it.
Callbacks cameraFunctions() {
    return {
        {"getCharacterX", "character", "Where \"bf\", \"dad\" or \"gf\" stands.",
         [](const std::string& who) { return double(groupOf(who)->x); }},
        {"setCharacterX", "character, value", "Moves \"bf\", \"dad\" or \"gf\" sideways.",
         [](const std::string& who, double value) { groupOf(who)->set_x(value); }},
        {"getCharacterY", "character", "How far down the character stands.",
         [](const std::string& who) { return double(groupOf(who)->y); }},
        {"setCharacterY", "character, value", "Moves the character up or down.",
         [](const std::string& who, double value) { groupOf(who)->set_y(value); }},
        {"cameraSetTarget", "target", "Looks at the opponent (\"dad\") or at the player.",
         [](const std::string& target) {
             // Unlike the names above, this one is compared exactly: "Dad" looks at the player and
             // returns false.
             PlayState::instance->moveCamera(target == "dad");
             return target == "dad";
         }},
        {"cameraShake", "camera, intensity, duration",
         "Shakes \"game\", \"hud\" or \"other\"; the intensity is a part of its size, as 0.01.",
         [](const std::string& camera, double intensity, double duration) {
             LuaUtils::cameraFromString(camera)->shake(intensity, duration);
         }},
        {"cameraFlash", "camera, color, duration, forced = false", "Covers a camera with a colour that fades away.",
         [](const std::string& camera, const std::string& color, double duration, bool forced) {
             // The empty braces take the place of a function to call at the end; scripts can't
             // give one here.
             LuaUtils::cameraFromString(camera)->flash(CoolUtil::colorFromString(color), duration, {}, forced);
         }},
        {"cameraFade", "camera, color, duration, forced = false", "Fades a camera to a colour, and stays there.",
         [](const std::string& camera, const std::string& color, double duration, bool forced) {
             // The false chooses the direction: towards the colour, not back from it.
             LuaUtils::cameraFromString(camera)->fade(CoolUtil::colorFromString(color), duration, false, {}, forced);
         }},
        {"getMouseX", "camera", "Where the pointer is in a camera's view.",
         [](const std::string& camera) {
             return double(FlxG::mouse->getScreenPosition(LuaUtils::cameraFromString(camera))->x);
         }},
        {"getMouseY", "camera", "How far down the pointer is in a camera's view.",
         [](const std::string& camera) {
             return double(FlxG::mouse->getScreenPosition(LuaUtils::cameraFromString(camera))->y);
         }},
        {"getMidpointX", "object", "The middle of an object.", coordinate(midpoint, true)},
        {"getMidpointY", "object", "The middle of an object.", coordinate(midpoint, false)},
        {"getGraphicMidpointX", "object", "The middle of its picture before scaling.",
         coordinate(graphicMidpoint, true)},
        {"getGraphicMidpointY", "object", "The middle of its picture before scaling.",
         coordinate(graphicMidpoint, false)},
        {"getScreenPositionX", "object", "Where an object is on the screen.", coordinate(screenPosition, true)},
        {"getScreenPositionY", "object", "Where an object is on the screen.", coordinate(screenPosition, false)},
        {"characterDance", "character", "Lets \"bf\", \"dad\" or \"gf\" take the next idle step.", characterDance},
    };
}

} // namespace vexillua
