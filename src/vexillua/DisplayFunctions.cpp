/*
 * Gives scripts the calls that place, order, scale, colour and query what a song shows.
 * displayFunctions() returns a table that ties each name and its help texts to a function. The
 * functions first turn a name or tag into an object, through PlayState's own maps or LuaUtils, and
 * cast it to the type they need; a failed cast counts as not found. Sprites enter and leave the
 * list of whatever screen() yields at that moment, so the same call works on the song or on the
 * game-over screen.
 */
#include "backend/CoolUtil.hpp"
#include "core/TextTools.hpp"
#include "engine/FlxG.hpp"
#include "engine/objects/FlxSpriteGroup.hpp"
#include "engine/screens/FlxCamera.hpp"
#include "engine/text/FlxText.hpp"
#include "engine/values/FlxColor.hpp"
#include "objects/Bar.hpp"
#include "objects/Character.hpp"
#include "states/PlayState.hpp"
#include "substates/GameOverSubstate.hpp"
#include "vexillua/BriskoLua.hpp"
#include "vexillua/Callbacks.hpp"
#include "vexillua/LuaUtils.hpp"

namespace vexillua {

using states::PlayState;

namespace {
void notFound(const std::string& callback, const std::string& name) {
    complain(callback + ": Couldnt find object: " + name);
}
void doesntExist(const std::string& callback, const std::string& name) {
    complain(callback + ": Object " + name + " doesn't exist!");
}

// What has that tag, else the screen's field.
Value find(const std::string& name, bool texts = true) {
    const Value tagged = PlayState::instance->getLuaObject(name, texts);
    return tagged.isNull() ? LuaUtils::getField(name) : tagged;
}

// The song, or the game-over screen while it is up.
Ref<FlxTypedGroup> screen() { return LuaUtils::getTargetInstance().to<Ref<FlxTypedGroup>>(); }

// The tag is sought in modchartSprites first and then in variables, where makeFlxAnimateSprite
// puts its figures, so one call shows both kinds. The result is false when neither holds a sprite.
bool addLuaSprite(const std::string& tag, bool front) {
    const Ref<PlayState> song = PlayState::instance;
    const auto sprite =
        song->modchartSprites.has(tag) ? song->modchartSprites.get(tag) : song->variables.get(tag).to<Ref<FlxSprite>>();
    if (!sprite) return false;
    const auto place = screen();
    // Drawing follows the order of members. In front means the end of the list; behind means
    // taking the index of boyfriend or of the lowest character group and pushing that one up. With
    // the group at 5, the sprite gets 5 and the group 6, so the next sprite added behind lands at
    // 6, above the first but still below the characters.
    if (front) place->add(sprite);
    else if (const auto gameOver = place.as<substates::GameOverSubstate>())
        place->insert(place->members.indexOf(gameOver->boyfriend), sprite);
    else place->insert(place->members.indexOf(LuaUtils::getLowestCharacterGroup()), sprite);
    return true;
}

// Knows only the tags in modchartSprites; any other tag is ignored without a word. A sprite that
// is not destroyed keeps its entry in the map, which is how addLuaSprite can find it again.
void removeLuaSprite(const std::string& tag, Or<bool, true> destroy) {
    const auto& sprites = PlayState::instance->modchartSprites;
    if (!sprites.has(tag)) return;
    const auto sprite = sprites.get(tag);
    if (destroy) sprite->kill();
    // The true closes the gap in the list. An empty slot left behind would still count in the
    // indices that getObjectOrder and setObjectOrder work with.
    screen()->remove(sprite, true);
    if (!destroy) return;
    sprite->destroy();
    sprites.remove(tag);
}

// The index counts only what lies directly on the screen. An object that exists but sits inside a
// group also gives -1, though without the message that an unknown name causes.
int getObjectOrder(const std::string& name) {
    const auto object = LuaUtils::findObject(name).to<Ref<FlxBasic>>();
    if (object) return screen()->members.indexOf(object);
    doesntExist("getObjectOrder", name);
    return -1;
}

void setObjectOrder(const std::string& name, int position) {
    const auto object = LuaUtils::findObject(name).to<Ref<FlxBasic>>();
    if (!object) return doesntExist("setObjectOrder", name);
    // The object leaves before it is inserted, so position counts in the list without it. From A,
    // B, C, moving A to 2 first leaves B, C and then gives B, C, A, where A's index is indeed 2.
    screen()->remove(object, true);
    screen()->insert(position, object);
}

// Asks find() to leave texts out of the search among the tags, and does nothing when the name
// gives no FlxObject.
void setScrollFactor(const std::string& name, double x, double y) {
    if (const auto object = find(name, false).to<Ref<FlxObject>>()) object->scrollFactor->set(x, y);
}

void updateHitbox(const std::string& name) {
    const auto sprite = find(name).to<Ref<FlxSprite>>();
    sprite ? sprite->updateHitbox() : notFound("updateHitbox", name);
}

// The name is a field of the screen, not a tag. A real group is swapped for its members list,
// while anything else is indexed directly, so a plain list of sprites works as well. The method is
// called by name, so the member's type needn't be known here.
void updateHitboxFromGroup(const std::string& name, int index) {
    const Value group = LuaUtils::getField(name);
    const auto members = group.to<Ref<FlxTypedGroup>>();
    (members ? Value(members->members) : group).at(index).call("updateHitbox");
}

void screenCenter(const std::string& name, const Maybe<std::string>& axes) {
    const auto sprite = LuaUtils::findSprite(name);
    if (!sprite) return doesntExist("screenCenter", name);
    // Only "x" and "y" restrict the move; any other text, like a missing one, centres both ways. "
    // X " becomes "x" and leaves the height alone. On a screen 1280 wide, a sprite of width 200
    // goes to x = 540.
    const std::string along = toLower(trim(axes.value_or("xy")));
    if (along != "y") sprite->set_x((FlxG::width - sprite->get_width()) * 0.5);
    if (along != "x") sprite->set_y((FlxG::height - sprite->get_height()) * 0.5);
}

// Both names must be found before the overlap is asked for, because Flixel takes a missing
// argument to mean the whole state, and a misspelt name could then seem to touch something.
bool objectsOverlap(const std::string& first, const std::string& second) {
    const Value a = find(first), b = find(second);
    return !a.isNull() && !b.isNull() && FlxG::overlap(a, b);
}

// x and y count within the picture, not on the screen. The number holds alpha in its top byte, so
// opaque colours come out negative as an int. Without a sprite the answer is black, which a script
// can't tell from a black pixel.
int getPixelColor(const std::string& name, int x, int y) {
    const auto sprite = LuaUtils::findObject(name).to<Ref<FlxSprite>>();
    return sprite ? sprite->get_pixels()->getPixel32(x, y) : FlxColor::BLACK;
}

// A side without a colour stays as it is.
Function setColors(Ref<objects::Bar> PlayState::*bar) {
    // The pointer to a member lets one function serve both bars. The bar itself is looked up at
    // each call, from the PlayState of that moment, so the table doesn't hold on to a bar of an
    // earlier song.
    return [=](const std::string& left, const std::string& right) {
        const auto color = [](const std::string& text) {
            return text.empty() ? Maybe<int>() : Maybe<int>(backend::CoolUtil::colorFromString(text));
        };
        (*PlayState::instance.*bar)->setColors(color(left), color(right));
    };
}
} // namespace

// The argument texts are words for the reader only. A default written there has to agree with the
// Or<...> in the function's parameters, so change both together.
Callbacks displayFunctions() {
    return {
        {"getObjectOrder", "object", "Its place among what is drawn, the lowest is 0; -1 if it isn't there.",
         getObjectOrder},
        {"setObjectOrder", "object, position", "Draws it at another place, 0 is below everything.", setObjectOrder},
        {"setScrollFactor", "object, x, y", "How far it goes with the camera: 1 fully, 0 not at all.", setScrollFactor},
        {"addLuaSprite", "tag, front = false", "Shows a sprite, behind the characters or in front of everything.",
         addLuaSprite},
        {"setGraphicSize", "object, width, height = 0, updateHitbox = true",
         "Scales it to that size; one side 0 keeps the proportion.",
         [](const std::string& name, int width, int height, Or<bool, true> updateHitbox) {
             const auto sprite = LuaUtils::findSprite(name);
             if (!sprite) return notFound("setGraphicSize", name);
             sprite->setGraphicSize(width, height);
             // Scaling by itself leaves width, height and offset as they were. Without this step
             // screenCenter and objectsOverlap would go on using the old size.
             if (updateHitbox) sprite->updateHitbox();
         }},
        {"scaleObject", "object, x, y, updateHitbox = true", "Scales it, 1 is its own size.",
         [](const std::string& name, double x, double y, Or<bool, true> updateHitbox) {
             const auto sprite = LuaUtils::findSprite(name);
             if (!sprite) return notFound("scaleObject", name);
             // The scale is set, not multiplied: calling this twice with 2 still shows the sprite
             // at double size, not fourfold.
             sprite->scale->set(x, y);
             if (updateHitbox) sprite->updateHitbox();
         }},
        {"updateHitbox", "object", "Fits width, height and middle to what is shown.", updateHitbox},
        {"updateHitboxFromGroup", "group, index", "The same for a member of a group.", updateHitboxFromGroup},
        {"removeLuaSprite", "tag, destroy = true", "Takes a sprite away; not destroyed, it can be shown again.",
         removeLuaSprite},
        {"luaSpriteExists", "tag", "Whether there is a sprite of that tag.",
         [](const std::string& tag) { return PlayState::instance->modchartSprites.has(tag); }},
        {"luaTextExists", "tag", "Whether there is a text of that tag.",
         [](const std::string& tag) { return PlayState::instance->modchartTexts.has(tag); }},
        {"luaSoundExists", "tag", "Whether there is a sound of that tag.",
         [](const std::string& tag) { return PlayState::instance->modchartSounds.has(tag); }},
        {"setHealthBarColors", "left, right", "Colours the health bar; \"\" leaves a side as it is.",
         setColors(&PlayState::healthBar)},
        {"setTimeBarColors", "left, right", "Colours the time bar; \"\" leaves a side as it is.",
         setColors(&PlayState::timeBar)},
        {"setObjectCamera", "object, camera = \"\"", "Shows it on \"game\", \"hud\" or \"other\".",
         [](const std::string& name, const std::string& camera) {
             const auto sprite = LuaUtils::findSprite(name);
             // Replaces the whole list of cameras, so the sprite is no longer drawn on those it
             // had before.
             if (sprite) sprite->cameras = {LuaUtils::cameraFromString(camera)};
             else doesntExist("setObjectCamera", name);
             return bool(sprite);
         }},
        {"setBlendMode", "object, blend = \"\"", "How its colours mix with those below: \"add\", \"multiply\", …",
         [](const std::string& name, const std::string& blend) {
             const auto sprite = LuaUtils::findSprite(name);
             if (sprite) sprite->set_blend(LuaUtils::blendModeFromString(blend));
             else doesntExist("setBlendMode", name);
             return bool(sprite);
         }},
        {"screenCenter", "object, axes = \"xy\"", "Puts it into the middle of the screen.", screenCenter},
        {"objectsOverlap", "first, second", "Whether two objects touch.", objectsOverlap},
        {"getPixelColor", "object, x, y", "The colour of a pixel of its picture.", getPixelColor},
    };
}

} // namespace vexillua
