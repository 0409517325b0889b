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

CLASS(FlxG, "flixel.FlxG") {
    STATICS(game, state, width, height, elapsed, camera, cameras, sound, log, keys, mouse, gamepads, save, random,
            switchState, resetState, resetGame);
}
