/*
 * Runs the functions that scripts can call against a started song and compares what comes back, or
 * what changes in the state, with the expected result. The first case feeds a table of Lua
 * expressions to one script; the next ones look at what is kept between calls, at callbacks that
 * come with time, and at leaving a song. The last one skips Lua and calls the path lookup of
 * LuaUtils directly. A Song with its files comes first in each case, and it must be started before
 * a script or a lookup can reach the game's objects.
 */
#include "backend/Difficulty.hpp"
#include "core/Files.hpp"
#include "engine/screens/FlxCamera.hpp"
#include "objects/Character.hpp"
#include "objects/StrumNote.hpp"
#include "platform/Mixer.hpp"
#include "states/Song.hpp"
#include "vexillua/BriskoLua.hpp"
#include "vexillua/Callbacks.hpp"
#include "vexillua/LuaUtils.hpp"

#include <doctest/doctest.h>

using states::PlayState;
using vexillua::BriskoLua, vexillua::LuaUtils;

namespace {
// The only note comes after 60 seconds, far beyond the time that passes in these cases, so no hit
// or miss disturbs the results.
constexpr const char* chart = R"({"song": "Feather Duel", "bpm": 100, "stage": "none",
    "notes": [{"sectionNotes": [[60000, 0, 0]]}]})";
} // namespace

// The rows share one song and one script, so their order matters: bgfront, box and the script
// other live on from row to row. Calls that return nothing give nil, which is why "or" can chain
// them before the value to check.
TEST_CASE("callbacks do what they say") {
    // The box is 64 wide at x 100. Scaled by 2 it is 128 wide, so its midpoint is 100 + 64 = 164,
    // while the graphic's midpoint stays at 100 + 32 = 132. Colors are signed 32-bit ARGB:
    // 0xFFFF0000 reads as -65536 and 0x80FF0000 as -2130771968. Scores drop their fraction, so
    // 1000 + 150.9 gives 1150.
    const std::pair<const char*, const char*> cases[] = {
        {"songPath .. curStage", "feather-duelnone"},

        {"makeLuaSprite('bg.front')", ""},
        {"luaSpriteExists('bgfront') and not luaSpriteExists('bg.front')", "true"},
        {"addLuaSprite('nobody')", "false"},
        {"addLuaSprite('bgfront')", "true"},
        {"getObjectOrder('bgfront') + 1 == getObjectOrder('gfGroup')", "true"},
        {"setObjectOrder('bgfront', 0) or getObjectOrder('bgfront')", "0"},
        {"getObjectOrder('boyfriend')", "-1"},
        {"removeLuaSprite('bgfront', false) or luaSpriteExists('bgfront')", "true"},
        {"addLuaSprite('bgfront', true) and getObjectOrder('bgfront') > getObjectOrder('gfGroup')", "true"},
        {"makeLuaSprite('bgfront') or getObjectOrder('bgfront')", "-1"},
        {"removeLuaSprite('bgfront') or luaSpriteExists('bgfront')", "false"},

        {"makeLuaSprite('box', nil, 100, 20) or makeGraphic('box', 64, 64, '0x00FF0000')", ""},
        {"getPixelColor('box', 0, 0)", "-65536"},
        {"getPixelColor('nobody', 0, 0)", "-16777216"},
        {"scaleObject('box', 2, 2) or {getMidpointX('box'), getGraphicMidpointX('box')}", "[164,132]"},
        {"screenCenter('box', ' X ') or {getMidpointX('box'), getMidpointY('box')}", "[640,84]"},
        {"setGraphicSize('box', 32) or screenCenter('box') or getMidpointY('box')", "360"},
        {"makeLuaSprite('near', '', 640, 360) or makeGraphic('near', 9, 9) or objectsOverlap('box', 'near')", "true"},
        {"objectsOverlap('box', 'nobody')", "false"},
        {"{setBlendMode('box', ' Multiply '), setObjectCamera('box', 'HUD'), setBlendMode('nobody')}",
         "[true,true,false]"},
        {"addOffset('box', 'idle', 5, 6)", "true"},
        {"addOffset('scoreTxt', 'idle', 5, 6)", "false"},
        {"addAnimation('box', 'idle', {0})", "true"},
        {"playAnim('box', 'idle', true)", "true"},
        {"addAnimationByIndices('nobody', 'idle', 'idle', '0,1')", "false"},
        {"addAnimationByIndices('box', 'idle', 'idle', {})", "true"},
        {"select(2, pcall(playAnim, 'nobody', 'idle')):match('CALLBACK.*')", "CALLBACK ERROR! Null Object Reference"},
        {"select(2, pcall(getPropertyFromGroup, 'strums', 0, 'x')):match('CALLBACK.*')",
         "CALLBACK ERROR! Null Object Reference: there is no strums"},

        {"FlxColor('RED') == -65536 and getColorFromName('#ff0000') == -65536", "true"},
        {"getColorFromHex('80FF0000')", "-2130771968"},
        {"{getColorFromHex('0xFF0000') or 'none', FlxColor('FF0000') or 'none', FlxColor(' cyan ')}",
         "[none,none,-16711681]"},

        {"setScore(1000) or addScore(150.9) or getScore() == 1150 and score", "1150"},
        {"setMisses(-3) or getMisses()", "-3"},
        {"setHealth(1.5) or addHealth(1) or getHealth()", "2.5"},
        {"setCharacterX('Opponent', 300) or getCharacterX('dad')", "300"},
        {"getCharacterY('girlfriend') == defaultGirlfriendY", "true"},
        {"{cameraSetTarget('dad'), cameraSetTarget('Dad')}", "[true,false]"},
        {"{getSoundVolume('nobody'), getSoundTime(''), getSoundPitch('')}", "[0,0,0]"},

        {"setVar('x', {1, {y = 2}})", "[1,{y : 2}]"},
        {"getVar('nothing')", "##VEXILLUA_FUNCTIONCONTINUE"},
        {"isRunning('other')", "false"},
        {"addLuaScript('other') or isRunning('other.lua') and getRunningScripts()[2]", "mods/other.lua"},
        {"{getGlobalFromScript('other', 'text'), getGlobalFromScript('other', 'number')}", "[a1,12]"},
        {"setGlobalFromScript('other', 'text', 'b') or callScript('other', 'tell', {1}) or getVar('told')", "b1"},
        {"setOnLuas('text', 'all', true) or text == nil and getGlobalFromScript('other', 'text')", "all"},
        {"callOnLuas('tell', {2}) and getVar('told')", "all2"},
        {"removeLuaScript('other')", "true"},
        {"removeLuaScript('nobody')", "false"},
        {"getModSetting('speed', 'pack') .. getModSetting('key', 'pack').gamepad", "3NONE"},
        {"getModSetting('speed') or getModSetting('unknown', 'pack') or getModSetting('speed', 'nopack')",
         "##VEXILLUA_FUNCTIONCONTINUE"},
        {"getModSetting('speed', 'broken') or getModSetting('speed', 'broken')", ""},
    };
    // The files hold the edge cases of the rows above. In the pack a null entry is passed over,
    // the first of two settings named speed wins with 3, and a key without a value has NONE as its
    // gamepad button. The text '12 ' in other.lua comes back as 12.
    Song song(chart,
              {{"mods/broken/data/settings.json", "[{"},
               {"mods/other.lua", "text, number = 'a1', '12 ' function tell(x) setVar('told', text .. x) end"},
               {"mods/pack/data/settings.json",
                R"([null, {"save": "speed", "value": 3}, {"save": "speed", "value": 4}, {"save": "key", "type": "key"},
                           {"save": "none"}])"}});
    song.start();
    // The assert turns a row that doesn't compile into an error with its message, instead of a
    // call on nil.
    const auto script = make<BriskoLua>("function test(code) return assert(loadstring('return ' .. code))() end");
    script->set("luaDebugMode", true);
    for (const auto& [code, result] : cases) {
        CAPTURE(std::string(code));
        const Value answer = script->call("test", {code});
        // A nil from Lua arrives as Function_Continue. Rows that expect "" accept it as nothing;
        // rows that spell out the constant's text want exactly this value.
        CHECK((answer == LuaUtils::Function_Continue && !*result ? "" : answer.toString()) == std::string(result));
    }
    CHECK(song.machine->alerts.size() == 1); // the broken settings, told once
}

TEST_CASE("a script that asks for a setting in every frame reads its file once") {
    constexpr const char* file = "mods/pack/data/settings.json";
    Song song(chart, {{file, R"([{"save": "lives", "type": "string", "value": "4"}])"}});
    song.start();
    for (int frame = 0; frame < 2; ++frame) CHECK(LuaUtils::getModSetting("lives", "pack").toString() == "4");
    // The new text can't be parsed, so a second reading would lose the value and raise an alert.
    // The same answer without an alert shows that the first reading was kept.
    files::write(file, "[{");
    CHECK(LuaUtils::getModSetting("lives", "pack").toString() == "4");
    CHECK(song.machine->alerts.empty());
}

TEST_CASE("scripts hear of the end of their tweens, timers and sounds") {
    Song song(chart);
    const auto state = song.start();
    song.pass(1); // the receptors are there
    // Each callback appends its name and its arguments to heard, which test() empties before it
    // runs a row. A timer with two loops thus leaves "timer:t,2,1 timer:t,2,0 ": the tag, the
    // loops and the loops left.
    const auto script = make<BriskoLua>(R"(
        heard = ''
        local function note(name) return function(...) heard = heard .. name .. table.concat({...}, ',') .. ' ' end end
        onTweenCompleted, onTimerCompleted, onSoundFinished = note('tween:'), note('timer:'), note('sound:')
        begun, done = note('begun:'), note('done:')
        function test(code) heard = '' assert(loadstring(code))() end)");
    // Reusing a tag drops the older timer or tween without a callback, even if the new target
    // doesn't exist. Sound tags lose their dots, and a sound whose file is missing still reports
    // its end.
    const std::pair<const char*, const char*> cases[] = {
        {"runTimer('t', 0.1, 2)", "timer:t,2,1 timer:t,2,0 "},
        {"runTimer('t', 0.1) runTimer('t', 0.2)", "timer:t,1,0 "},
        {"runTimer('t', 0.1) cancelTimer('t')", ""},
        {"doTweenX('a', 'dad', 5, 0.1) doTweenX('a', 'dad', 9, 0.1, ' SineInOut ')", "tween:a,dad "},
        {"doTweenX('a', 'dad', 5, 0.1) doTweenY('a', 'nobody', 9, 0.1)", ""},
        {"doTweenColor('c', 'dad', 'FF0000', 0.1)", "tween:c,dad "},
        {"noteTweenAlpha('n', 9, 0.5, 0.1)", "tween:n "},
        {"startTween('s', 'dad.scale', {x = 2}, 0.1, {onStart = 'begun', onComplete = 'done'})",
         "begun:s,dad.scale done:s,dad.scale "},
        {"startTween('s', 'dad', {x = 2}, 0.1, {onComplete = function() heard = heard .. 'own' end})", "own"},
        {"startTween('bad', 'dad', {nothing = 2}, 0.1, {})", ""},
        {"playSound('missing', 1, 'so.und')", "sound:sound "},
        {"playSound('missing', 1, 'two') stopSound('two')", ""},
    };
    for (const auto& [code, heard] : cases) {
        CAPTURE(std::string(code));
        script->call("test", {code});
        // Sounds move with the mixer and the rest with the song, so both must advance. The longest
        // row needs 0.2 seconds, half of what passes.
        platform::mixer().advance(0.1);
        song.pass(0.4);
        CHECK(script->get("heard").toString() == std::string(heard));
    }
    CHECK(state->dad->x == 2);
    // The row asked for receptor 9, which wraps around the eight receptors to 9 - 8 = 1.
    CHECK(state->strumLineNotes->items[1]->alpha == 0.5);
    CHECK(state->modchartTweens.size() + state->modchartTimers.size() + state->modchartSounds.size() == 0);

    // The callback starts a 9-second tween under the tag of the one that just ended. If the
    // finished tween were removed after its callback, the new entry would go with it.
    script->call("test", {R"(
        function onTweenCompleted(tag) onTweenCompleted = nil noteTweenX(tag, 0, 5, 9) end
        noteTweenX('again', 0, 9, 0.1))"});
    song.pass(0.4);
    CHECK(state->modchartTweens.has("again")); // the tag is the second tween's
}

TEST_CASE("a song that a script leaves falls silent and leaves nothing to the next one") {
    Song song(
        R"({"song": "Test", "bpm": 100, "needsVoices": true, "notes": []})",
        {{"assets/shared/data/test/test.json", R"({"song": {"song": "Test", "needsVoices": true, "notes": []}})"}});
    song.record(30);
    for (const char* voice : {"Player", "Opponent"})
        SoundFolder::write("assets/songs/test/Voices-" + std::string(voice) + ".ogg", 30 * platform::Mixer::rate);
    backend::Difficulty::resetList();
    PlayState::startOnTime = 1000;
    song.start();
    for (const char* way : {"loadSong('', 1)", "exitSong()"}) {
        CAPTURE(std::string(way));
        song.pass(4);
        // Fetched anew in each round because loadSong puts another state in place, and held so
        // that the voices of the state left behind can still be checked.
        const auto state = PlayState::instance;
        CHECK(PlayState::seenCutscene);
        CHECK(state->opponentVocals->get_playing());
        // The script's body is the call itself, so making the script already leaves the song.
        make<BriskoLua>(way);
        song.pass(0.2);
        CHECK(!state->vocals->get_playing());
        CHECK(!state->opponentVocals->get_playing());
    }
    CHECK(!PlayState::seenCutscene); // the next week begins with its own
}

TEST_CASE("names lead to objects, fields and elements") {
    Song song(chart);
    const auto state = song.start();
    const Value game = state;
    CHECK(LuaUtils::getPath("this").isNull());
    CHECK(LuaUtils::findObject("this") == game);
    CHECK(LuaUtils::getPath("dad.scale.x") == Value(1));
    // A missing object gives null quietly, unless the second argument asks for an exception.
    CHECK(LuaUtils::getPath("nobody.scale.x").isNull());
    CHECK_THROWS(LuaUtils::getPath("nobody.scale.x", true));
    CHECK(LuaUtils::getPropertyLoop({}).isNull());
    CHECK(LuaUtils::getPath("singAnimations[2]") == Value("singUP"));
    // An index that isn't a number counts as 0.
    CHECK(LuaUtils::getPath("singAnimations[x]") == Value("singLEFT"));
    CHECK(LuaUtils::getPath("singAnimations[9]").isNull());
    LuaUtils::setPath("camHUD.zoom", 2);
    CHECK(state->camHUD->zoom == 2);

    // The list is shared with the variables, so writes through a path show up here. Writing index
    // 3 of a list of two grows it to four; a negative index changes nothing.
    const List<Value> grid{List<Value>{1, 2}, List<Value>{3, 4}};
    state->variables.set("grid", grid);
    CHECK(LuaUtils::getPath("grid[1][0]") == Value(3));
    LuaUtils::setPath("grid[1][3]", 5);
    CHECK(grid[1].size() == 4);
    LuaUtils::setPath("grid[-1]", 5);
    CHECK(grid.size() == 2);
    // A script variable hides a field of the same name, even behind "dad.", whereas getGroupStuff
    // goes straight to the object's fields.
    state->variables.set("scale", "hidden");
    CHECK(LuaUtils::getPath("dad.scale") == Value("hidden"));
    CHECK(LuaUtils::getGroupStuff(state->dad, "scale.x") == Value(1));
    state->variables.set("map", Map<Value>{{"key", 7}});
    CHECK(LuaUtils::getPath("map.key", true) == Value(7));
}
