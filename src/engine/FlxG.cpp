/*
 * Static entry points to the running game, its rates, the window and simple hit tests. Changes of
 * screen are only handed to the game as a request, which its next step carries out, so the
 * caller's own screen stays alive until then.
 */
#include "engine/FlxG.hpp"

#include "engine/objects/FlxSprite.hpp"
#include "engine/screens/FlxGame.hpp"
#include "engine/window/Application.hpp"

Always<FlxGame> FlxG::game;

Ref<Stage> FlxG::get_stage() { return game->get_stage(); }

void FlxG::switchState(const Ref<FlxState>& next) { game->requestState(next); }

// Makes a new object of the current screen's own class, so there must be a current screen to ask.
void FlxG::resetState() { game->requestState(state->type().create().to<Ref<FlxState>>()); }

void FlxG::resetGame() { game->requestState(game->firstState()); }

void FlxG::forgetPresses() {
    keys->forgetChanges();
    mouse->forgetChanges();
    gamepads->forgetChanges();
}

int FlxG::set_updateFramerate(int value) {
    // At least 1, since the clamp of the draw rate needs an upper bound that isn't below its lower
    // one.
    updateFramerate = std::max(value, 1);
    // With both rates at 120, an update rate of 60 brings the draw rate to 60 as well. Raising the
    // update rate again doesn't bring the 120 back.
    set_drawFramerate(drawFramerate);
    return updateFramerate;
}

int FlxG::set_drawFramerate(int value) { return drawFramerate = std::clamp<int>(value, 1, updateFramerate); }

bool FlxG::get_fullscreen() {
    return Application::current && Application::current->window && Application::current->window->get_fullscreen();
}

bool FlxG::set_fullscreen(bool value) {
    return Application::current ? Application::current->window->set_fullscreen(value) : value;
}

namespace {
// The hit boxes of an object, or of all that a group holds.
void boxesOf(const Value& value, std::vector<Ref<FlxObject>>& boxes) {
    const auto basic = value.to<Ref<FlxBasic>>();
    const auto addAll = [&](const auto& group) {
        for (const auto& member : group->members)
            if (member && member->exists) boxesOf(member, boxes);
    };
    // Groups of sprites are a type of their own here, so they are tried separately. Groups inside
    // groups are opened by the recursion.
    if (const auto group = basic.as<GroupOf<FlxBasic>>()) addAll(group);
    else if (const auto sprites = basic.as<GroupOf<FlxSprite>>()) addAll(sprites);
    else if (const auto object = basic.as<FlxObject>()) boxes.push_back(object);
}
} // namespace

// Boxes that only touch don't overlap: with x 0 and width 10 against x 10, the test 10 < 10 fails.
// An object that is in both arguments isn't compared with itself.
bool FlxG::overlap(const Value& a, const Value& b) {
    std::vector<Ref<FlxObject>> first, second;
    boxesOf(a, first);
    boxesOf(b, second);
    for (const auto& one : first)
        for (const auto& other : second)
            if (one != other && one->x < other->x + other->width && other->x < one->x + one->width &&
                one->y < other->y + other->height && other->y < one->y + one->height)
                return true;
    return false;
}

void FlxG::openURL(const std::string& url, const std::string& target) { Lib::getURL(url, target); }

CLASS(FlxSignals, "flixel.system.FlxSignals", Object) {
    MEMBERS(gameResized, preUpdate, postUpdate, focusGained, focusLost);
}
CLASS(FlxG, "flixel.FlxG") {
    STATICS(game, stage, state, width, height, elapsed, camera, cameras, bitmap, sound, log, keys, mouse, gamepads,
            save, random, updateFramerate, drawFramerate, focusLostFramerate, autoPause, fullscreen, animationTimeScale,
            fixedTimestep, worldBounds, signals, switchState, resetState, resetGame, overlap, openURL);
}
