/*
 * Runs short scripts in the Haxe syntax inside a started song and checks their results, the
 * messages they put on the screen and how they end. Some cases go through run, which makes a
 * script, takes its outcome and destroys it; others keep the script to call its functions later.
 * What a script changes in the song stays for the next script of the same case. The last case
 * drives such code from Lua, where one inner script keeps its variables from call to call.
 */
#include "vexillua/HScript.hpp"

#include "backend/Countdown.hpp"
#include "engine/input/FlxKeyboard.hpp"
#include "engine/text/FlxText.hpp"
#include "states/Song.hpp"
#include "vexillua/BriskoLua.hpp"
#include "vexillua/DebugLuaText.hpp"

#include <doctest/doctest.h>

using states::PlayState;
using vexillua::BriskoLua;
using vexillua::HScript;

namespace {
constexpr const char* emptySong = R"({"song": "Test", "bpm": 100, "notes": []})";

// The code runs while the script is being made, so the outcome can be read straight after. An
// error comes back as its message in place of a value, and that covers errors while running too,
// such as "Unknown name" for the text mods/on below.
Value run(const std::string& code, const Value& brought = {}) {
    const auto script = make<HScript>(Value(), code, brought);
    const Value result = script->parsingException ? Value(script->parsingException->message) : script->returnValue;
    script->destroy();
    return result;
}

// The newest line that scripts see on the screen.
std::string shown(const Ref<PlayState>& song) {
    std::string text;
    // A smaller y is higher up and the newest line stands at the top, so the search keeps the
    // smallest y; the start value lies far below the screen.
    double top = 1e9;
    song->luaDebugGroup->forEachAlive([&](const Ref<FlxText>& line) {
        if (line->y < top) text = line->text;
        top = std::min<double>(top, line->y);
    });
    return text;
}
} // namespace

TEST_CASE("a script in the Haxe syntax knows the game by short names") {
    Song song(emptySong);
    const auto state = song.start();
    song.key(FlxKey::SPACE);
    // The order counts, as the entries share one song: 'a' is set by one and removed by the next.
    // Some numbers worked out: fromRGB(300, -5, 128) is held to 255, 0, 128, which is 0xFFFF0080;
    // a velocity of 90 for 0.5 makes an angle of 45; (1, 1) plus 2 is (3, 3), at a distance of 1
    // from (3, 2). addOnce hears one of two dispatches, but an add of the same function before it
    // keeps hearing both, hence 1 and 2.
    const struct {
        const char* code;
        Value result;
    } cases[] = {
        {"game == PlayState.instance", true},
        {"this.origin == null && parentLua == null", true},
        {"healthGain = 3; game.healthGain", 3.0}, // a field of the song by its bare name
        {"setVar('a', 5) + getVar('a')", 10},
        {"removeVar('a') && !removeVar('a') && getVar('a') == null", true},
        {"FlxColor.fromRGB(300, -5, 128)", int(0xFFFF0080)},
        {"FlxColor.fromHSB(480, 1, 1) == FlxColor.LIME", true},
        {"FlxColor.fromHSL(-90, 1, 0.5)", 0},
        {"FlxColor.fromString('no colour')", 0},
        {"keyboardPressed('SPACE') && !anyGamepadPressed('A')", true},
        {"keyboardPressed('space')", Value()},
        {"gamepadAnalogX(7)", 0.0},
        {"addHaxeLibrary('FlxBackdrop', 'flixel.addons.display'); new FlxBackdrop(null) != null", true},
        {"addHaxeLibrary('Nothing'); Nothing", Value()},
        {"Countdown.GO", backend::Countdown::GO},
        {"Function_Stop", "##VEXILLUA_FUNCTIONSTOP"},
        {"var sprite = new FlxSprite(); add(sprite); game.members.contains(sprite)", true},
        {"import flixel.group.FlxGroup; var group = new FlxGroup(), gone = group.add(new FlxSprite()); "
         "group.add(new FlxSprite(5)); group.remove(gone); [for (sprite in group) sprite.x]",
         "[5]"},
        {"boyfriend.camera = game.camHUD; boyfriend.cameras.length == 1 && boyfriend.camera == game.camHUD", true},
        {"var s = new FlxSprite().makeGraphic(4, 4), a = s.animation; a.add('x', [0, 0], 5, false); a.play('x'); "
         "a.finish(); "
         "[a.name, a.finished, a.numFrames, a.exists('y'), a.getNameList()]",
         "[x,true,2,false,[x]]"},
        {"var s = new FlxSprite(5, 5); s.angularVelocity = 90; s.update(0.5); [s.angle, s.isOnScreen(), "
         "s.getPosition()]",
         "[45,true,(x: 5 | y: 5)]"},
        {"import flixel.group.FlxGroup; var g = new FlxGroup(); g.add(new FlxSprite()).kill(); g.add(new "
         "FlxSprite(3)); "
         "[g.countLiving(), g.countDead(), g.getFirstAlive().x]",
         "[1,1,3]"},
        {"var t = FlxTween.tween(dad, {x: 5}, 1), u = FlxTween.tween(gf, {x: 5}, 1); FlxTween.cancelTweensOf(dad); "
         "[t.finished, u.finished, new FlxTimer().start(2).timeLeft]",
         "[true,false,2]"},
        {"var t = FlxTween.angle(dad, 10, 20, 1); FlxTween.cancelTweensOf(dad, ['angle']); [t.finished, dad.angle]",
         "[true,10]"},
        {"[FlxG.keys.anyPressed(['SPACE']), FlxG.keys.anyPressed(['A', 66]), FlxMath.isOdd(3), FlxMath.inBounds(5, 0, "
         "4)]",
         "[true,false,true,false]"},
        {"import flixel.math.FlxPoint; import flixel.math.FlxRect; [FlxPoint.get(3, 4).length, "
         "FlxPoint.get(1, 1).add(2).distanceTo(FlxPoint.get(3, 2)), FlxRect.get(1, 2, 3, 4).bottom]",
         "[5,1,6]"},
        {"FlxColor.toHexString(FlxColor.interpolate(FlxColor.BLACK, FlxColor.WHITE))", "0xFF7F7F7F"},
        {"var heard = 0, once = () -> heard++; FlxG.signals.preUpdate.addOnce(once); "
         "FlxG.signals.preUpdate.dispatch(); "
         "FlxG.signals.preUpdate.dispatch(); heard",
         1},
        {"var heard = 0, often = () -> heard++, signal = FlxG.signals.focusLost; signal.addOnce(often); "
         "signal.removeAll(); signal.add(often); signal.addOnce(often); signal.dispatch(); signal.dispatch(); heard",
         2},
        {"import backend.Section; PlayState.SONG.notes.push(new Section(3)); "
         "Conductor.getSectionBeats(PlayState.SONG, PlayState.SONG.notes.length - 1)",
         3.0},
        {"var note = new Note(0, 1); note.noteSplashData = {r: 5}; note.rgbShader = {r: 7}; "
         "[note.noteSplashData.r, note.noteSplashData.a, note.rgbShader.r, note.rgbShader.enabled]",
         "[5,0.6,7,true]"},
        {"var note = new Note(0, 1); note.rgbShader = null; note.rgbShader.enabled", false},
        {"try new Note(0, 1).noteSplashData = null catch (e) e",
         "noteSplashData can't be null, write noteSplashData.disabled = true"},
        {"import objects.NoteSplash; try NoteSplash.configs = null catch (e) e",
         "objects.NoteSplash.configs can't be emptied, nor hold null"},
        {"try new Note(0, 1).noteSplashData = {textur: 'x'} catch (e) e",
         "Invalid field:textur of objects.NoteSplashData, did you mean texture?"},
        {"try new FlxSprite().aplha = 1 catch (e) e", "Invalid field:aplha of flixel.FlxSprite, did you mean alpha?"},
        {"try endSong() catch (e) e", "Unknown name: endSong, methods of states.PlayState need the object before them"},
        {"try FlxG.camra.shake() catch (e) e", "Null Object Reference: null has no shake"},
        {"try boyfriend.playanim('idle') catch (e) e",
         "objects.Character has no method playanim, did you mean playAnim?"},
    };
    for (const auto& one : cases) {
        CAPTURE(one.code);
        CHECK(run(one.code).toString() == one.result.toString());
    }
    // Brought values come before the game's own names, so FlxG is "y" here and the sum "yx". The
    // key with spaces must not take the place of the plain one, or its 1 would show.
    CHECK(run("FlxG + brought", Ref(new Record{{" brought ", 1}, {"brought", "x"}, {"FlxG", "y"}})) == Value("yx"));
    CHECK(state->healthGain == 3);
}

TEST_CASE("a script in the Haxe syntax may have events happen earlier, when no Lua script says so") {
    // Both scripts answer for both events, and a Lua answer other than 0 wins: A gets 0 from Lua
    // and so 200 from the other, 1000 - 200 = 800, while B gets 300, 2000 - 300 = 1700.
    Song song(R"({"song": "Test", "notes": [], "events": [[1000, [["A", "", ""]]], [2000, [["B", "", ""]]]]})",
              {{"mods/scripts/early.hx", "function eventEarlyTrigger(name) return 200;"},
               {"mods/scripts/early.lua", "function eventEarlyTrigger(name) return name == 'B' and 300 or 0 end"}});
    const auto state = song.start();
    REQUIRE(state->eventNotes.size() == 2);
    CHECK(state->eventNotes[0]->get("strumTime") == Value(800));
    CHECK(state->eventNotes[1]->get("strumTime") == Value(1700));
}

TEST_CASE("a script of a mod that is on knows its folder") {
    Song song(emptySong, {{"mods/on/a.hx", "this.modFolder"}, {"mods/off/a.hx", "this.modFolder"}});
    song.start();
    backend::Mods::currentModDirectory = "on";
    // A path given as code runs the file it names; both files hold the same text, so only the
    // folder decides the answer.
    CHECK(run("mods/on/a.hx") == Value("on"));
    CHECK(run("mods/off/a.hx") == Value());
    CHECK(run("mods/on").toString().find("Unknown name") != std::string::npos); // a folder is no script
}

TEST_CASE("what goes wrong in a script is on the screen") {
    Song song(emptySong);
    const auto state = song.start();
    const auto script = make<HScript>(Value(), "function broken() { throw 'oh'; } function fine() return 1;");
    // No name, an unknown name and a function that throws all give null here, whereas
    // executeFunction hands back a result that says it failed.
    CHECK(script->executeCode({}) == nullptr);
    CHECK(script->executeCode("none") == nullptr);
    CHECK(script->executeCode("fine")->returnValue == Value(1));
    CHECK(script->executeCode("broken") == nullptr);
    CHECK(shown(state).starts_with(" - line 1: oh"));
    CHECK_FALSE(script->executeFunction("broken")->succeeded);

    run("getModSetting('x')");
    CHECK(shown(state) == "getModSetting: Argument #2 is null and script is not inside a packed Mod folder!");
}

TEST_CASE("a function that a script has lent ends with it") {
    Song song(emptySong);
    song.start();
    const auto script = make<HScript>(Value(), "createGlobalCallback('twice', function(x) return x * 2);");
    // Fetched while the script lives, so this handle outlasts it and a call has to notice that the
    // script has ended.
    const Function lent = BriskoLua::customFunctions.get("twice");
    CHECK(lent(4) == Value(8));
    script->destroy();
    CHECK_THROWS_WITH(lent(4), "The script that offered twice has ended");
}

TEST_CASE("a script may end itself while it runs") {
    Song song(emptySong);
    const auto state = song.start();
    // After it has taken itself out of the list and destroyed itself, the function still has to
    // build a list of 0, 1 and 2, whose length is the answer 3.
    const auto script = make<HScript>(Value(), "function end() { game.hscriptArray.remove(this); this.destroy(); "
                                               "return [for (i in 0...3) i].length; }");
    state->hscriptArray.push(script);
    CHECK(state->callOnHScript("end") == Value(3));
    CHECK_FALSE(script->exists("end"));
}

TEST_CASE("a Lua script runs code in the Haxe syntax, with a script of its own") {
    Song song(emptySong);
    const auto state = song.start();
    const auto lua = make<BriskoLua>(R"lua(
        function first() return runHaxeCode("var n = 2; function add(x) { n += x; return n; } return more + n;", {more = 3}) end
        function again() return runHaxeCode("n * 10", {more = 9}, "add", {4}) end
        function call() return runHaxeFunction("add", {1}) end
        function object() return runHaxeCode("function make() return new FlxSprite(); 7", nil, "make") end
        function missing() return runHaxeCode("8", nil, "nothing") end
        function wrong() luaDebugMode = true return runHaxeCode("1 +") end
        function broken() return runHaxeFunction("nothing") end
        function library() addHaxeLibrary("FlxBackdrop", "flixel.addons.display") return runHaxeCode("FlxBackdrop != null") end
        function back() runHaxeCode("createCallback('twice', x -> x * 2); game.variables.set('seen', more);") return twice(21) end
    )lua");
    // All calls share one inner script, so the order counts and n runs on: it starts at 2 and
    // first returns 3 + 2 = 5; again computes 20 but returns what add(4) gives, 6; call makes it
    // 7, and after the failures in between the last call makes it 8. Where the named function is
    // missing, the result of the code itself stays, as in missing.
    const std::pair<const char*, Value> results[] = {
        {"first", 5},       {"again", 6.0},      {"call", 7.0},     {"object", Value()}, {"missing", 8},
        {"wrong", Value()}, {"broken", Value()}, {"library", true}, {"back", 42.0},      {"call", 8.0},
    };
    for (const auto& [function, result] : results) {
        CAPTURE(function);
        const Value answer = lua->call(function);
        // A null from the inner script looks like a Lua function that returned nothing, so the
        // table's null stands for the text that tells the game to go on.
        CHECK(answer == (result.isNull() ? Value("##VEXILLUA_FUNCTIONCONTINUE") : result));
        if (function == std::string("wrong")) CHECK(shown(state).starts_with("ERROR ON LOADING ("));
        if (function == std::string("broken")) CHECK(shown(state).find(": nothing) - ") != std::string::npos);
    }
    // first brought more as 3 and again brought it as 9, yet back still sees 3: the later value
    // doesn't replace the earlier one.
    CHECK(state->variables.get("seen") == Value(3));
    const Ref<HScript> haxe = lua->hscript;
    CHECK(haxe->parentLua.get() == lua);
    lua->stop();
    // Stopping the Lua script ends the inner one with it, so its functions are gone.
    CHECK_FALSE(haxe->exists("add"));
}
