#include "engine/FlxG.hpp"

#include "engine/FlxGame.hpp"

Ref<FlxGame> FlxG::game;

void FlxG::switchState(const Ref<FlxState>& next) { game->requestState(next); }

void FlxG::resetState() { game->requestState((*state)->type().create().to<Ref<FlxState>>()); }

void FlxG::resetGame() { game->requestState(game->firstState()); }

void FlxG::forgetPresses() {
    keys->forgetChanges();
    mouse->forgetChanges();
    gamepads->forgetChanges();
}

int FlxG::set_updateFramerate(int value) {
    updateFramerate = std::max(value, 1);
    set_drawFramerate(drawFramerate);
    return updateFramerate;
}

int FlxG::set_drawFramerate(int value) { return drawFramerate = std::clamp<int>(value, 1, updateFramerate); }

CLASS(FlxG, "flixel.FlxG") {
    STATICS(game, state, width, height, elapsed, camera, cameras, bitmap, sound, log, keys, mouse, gamepads, save,
            random, updateFramerate, drawFramerate, animationTimeScale, switchState, resetState, resetGame);
}
