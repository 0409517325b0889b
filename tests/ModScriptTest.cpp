/*
 * A mod script runs against a started game whose current state is the special object, so bare
 * names such as add and persistentUpdate reach it. Its hooks are called by name, then the engine
 * alone is stepped by hand. A second piece of text run by the same script still sees the first
 * one's variables and lists the outcome.
 */
#include "engine/screens/FlxGame.hpp"
#include "interpreter/SScript.hpp"

#include <doctest/doctest.h>

namespace {
// The import of a type that doesn't exist must not keep the rest from being parsed.
const char* const mod = R"(
import flixel.FlxSprite;
import flixel.util.FlxTimer;
import flixel.tweens.FlxTween;
import flixel.tweens.FlxEase;
import flixel.group.FlxTypedGroup;
import nothing.like.This;

var sprite:FlxSprite;
var group = new FlxTypedGroup<FlxSprite>();
var log:Array<String> = [];

function onCreate() {
    sprite = new FlxSprite(100, 50).makeGraphic(10, 20, 0xFFFF0000);
    sprite.scale.set(2, 2);
    sprite.updateHitbox();
    sprite.alpha = 5;
    sprite.color = 0xFF00FF;
    group.add(sprite);
    for (i in 0...3) group.add(new FlxSprite(i * 10));
    add(group);
    FlxTween.tween(sprite, {x: 200, "scale.y": 4}, 0.5, {ease: FlxEase.linear, onComplete: function(twn:FlxTween) {
        log.push('tween ' + sprite.x);
    }});
    new FlxTimer().start(0.2, function(tmr:FlxTimer) { log.push('timer ${tmr.loopsLeft}'); }, 2);
}

function onUpdate(elapsed:Float) {
    group.forEach(function(one) one.angle += 10 * elapsed);
    if (flixel.FlxG.state != null && persistentUpdate == false) persistentUpdate = true;
}
)";
}

TEST_CASE("a script plays with the engine as mods do") {
    make<FlxGame>(1280, 720, Class::byName("flixel.FlxState"))->start();
    const Ref<FlxState> screen = *FlxG::state;
    const auto script = make<tea::SScript>("");
    script->setSpecialObject(screen);
    script->doString(mod);
    CHECK_MESSAGE(!script->parsingException, script->parsingException->message);
    for (const char* hook : {"onCreate", "onUpdate"}) {
        const auto result = script->call(hook, {0.5});
        CHECK_MESSAGE(result->succeeded, result->exceptions[0]->message);
    }
    CHECK(screen->persistentUpdate);
    // One second in all: past the tween's end at 0.5 and the timer's second ring at 0.4.
    for (int i = 0; i < 20; ++i) FlxG::game->step(0.05);
    script->doString("[sprite.x, sprite.width, sprite.scale.y, sprite.alpha, sprite.angle, group.members.length, log]");
    // Width is 10 * 2 from updateHitbox, alpha 5 is cut to 1, and angle 5 is 10 * 0.5 from the
    // single onUpdate.
    CHECK(script->returnValue.toString() == "[200,20,4,1,5,4,[timer 1,timer 0,tween 200]]");
    script->destroy();
    FlxG::game->end();
    FlxG::log = nullptr;
}
