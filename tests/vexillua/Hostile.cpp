/*
 * Runs code that is bent on breaking the game, one piece for each fresh song, and checks that the
 * game still draws and changes to another state afterwards. Each round starts a song, runs the
 * code while its script is made, steps frames, draws, switches to an empty state and only then
 * destroys the script. A failing frame may give up the song, but drawing and the switch must not
 * throw.
 */
#include "engine/screens/FlxCamera.hpp"
#include "interpreter/Host.hpp"
#include "states/Song.hpp"
#include "vexillua/BriskoLua.hpp"
#include "vexillua/CustomSubstate.hpp"
#include "vexillua/HScript.hpp"

#include <doctest/doctest.h>

using namespace vexillua;

// Whatever a script does, the song before it goes on or ends, and the next one plays.
TEST_CASE("scripts in the Haxe syntax don't bring the game down") {
    // Depth and size matter as much as endless loops: 50000 binds make a chain that a recursive
    // walk would have to descend, and flattening 50000 lists of 50000 would make 2.5 billion
    // entries.
    const char* const hostile[] = {
        "while (true) {}",
        "function f(x) return f(x) + 1; f(1);",
        "var f = null; f = () -> game.callOnHScript('hook'); function hook() return f(); hook();",
        "var all = []; while (true) all.push([for (i in 0...1000) i]);",
        "var all = []; all.push(all); trace(all); haxe.Json.stringify(all);",
        "var a = {}; a.a = a; a.b = a; setVar('a', a); a.toString();",
        "var none = null; none.x.y = 1;",
        "null();",
        "throw null;",
        "throw {a: 1};",
        "this.destroy(); add(null); this.doString('1'); this.call('x');",
        "this.preset(); this.execute();",
        "createGlobalCallback(null, null); createCallback('a', null); getModSetting(null, null);",
        "game.members.push(null); insert(-5, null); remove(null); add(game);",
        ("import flixel.group.FlxSpriteGroup; var a = new FlxSpriteGroup(), b = new FlxSpriteGroup(); a.add(b); "
         "b.add(a);"),
        "FlxG.state.members.push(FlxG.state);",
        "var group = new flixel.group.FlxSpriteGroup(); add(group); group.members.push(group); group.x = 5;",
        "var f = x -> x; for (i in 0...50000) f = f.bind(); f(1);",
        "var a = ValueType.TInt; for (i in 0...50000) a = ValueType.TClass(a); Type.enumEq(a, a);",
        "var many = [for (i in 0...50000) i]; Lambda.flatten([for (i in 0...50000) many]);",
        "game.curStep = 2147483647; game.updateSection();",
        "game.eventNotes = [game, null]; game.checkEventNote();",
        "new objects.TypedAlphabet().showCharacterUpTo(2147483647);",
        "new flixel.FlxGame(); new lime.app.Application(); lime.app.Application.current = null;",
        "game.openSubState(game); game.openSubState(null);",
        "CustomSubstate.openCustomSubstate(null); CustomSubstate.insertToCustomSubstate(null);",
        "new FlxTimer().start(0, t -> throw 'in a timer', 0);",
        "new FlxTimer().start(0.01, function(t) { this.destroy(); t.reset(0.01); });",
        "var more = null; more = () -> FlxG.signals.postUpdate.add(() -> more()); more();",
        "FlxTween.tween(game, {nothing: 1, health: null}, 0); FlxTween.tween(null, null, null);",
        "FlxG.cameras.reset(); game.camHUD = null; game.camGame.destroy();",
        "game.boyfriend = game.dad = game.gf = null; game.camHUD = null; game.camFollow = null;",
        "game.notes = null;",
        "game.vocals = game.inst = null; game.strumLineNotes = game.playerStrums = null;",
        "for (name in Reflect.fields(game)) try Reflect.callMethod(game, Reflect.field(game, name), []) catch (e) {}",
        "PlayState.instance = null;",
        "backend.Conductor.songPosition = 1e308;",
        "backend.Conductor.songPosition = -1e308;",
        "var a = [for (i in 0...100000) i]; while (true) a.sort((x, y) -> x - y);",
        "PlayState.SONG = null;",
        "FlxG.switchState(null); FlxG.resetState();",
        "game.destroy(); game.destroy();",
        "FlxG.game.destroy();",
        "game.boyfriend.destroy(); game.dad.animation = null; game.notes.destroy(); game.strumLineNotes.clear();",
    };
    // The host is shared with other tests, so its limit is lowered for this case and put back at
    // the end; with it the endless pieces stop soon.
    const double before = std::exchange(interpreter::host.longestCall, 0.3);
    for (const std::string code : hostile) {
        CAPTURE(code);
        Song song(R"({"song": "Test", "bpm": 240, "notes": [{"sectionNotes": [[0, 0, 100], [200, 5, 0]]}]})");
        const auto state = song.start();
        const auto script = make<HScript>(Value(), code);
        // The code has already run by now and may have emptied the field; where the list is still
        // there, the script joins it so that hooks reach it.
        if (state->hscriptArray) state->hscriptArray.push(script);
        // The try is the body of the loop, so a frame that throws gives up the song and the next
        // frames still run. 30 frames are half a second, enough for timers of 0.01 to fire
        // repeatedly.
        for (int frame = 0; frame < 30; ++frame) try {
                FlxG::game->step(1 / 60.0);
            } catch (const std::exception& error) { state->giveUp(error.what()); } // as the game does it
        CHECK_NOTHROW(FlxG::game->draw({}));
        FlxG::switchState(make<FlxState>());
        CHECK_NOTHROW(song.pass(0.05));
        // Some pieces have destroyed their script themselves, so a second destroy has to do no
        // harm.
        script->destroy();
    }
    interpreter::host.longestCall = before;
}
