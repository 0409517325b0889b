/*
 * Checks what Lua scripts can do to the game, and that errors, endless work and misuse stay with
 * the script. Each case starts a Song, makes a BriskoLua from code or a path, calls its functions
 * directly or through callOnLuas, and reads the answer, the variables of the song, the lines on
 * the screen or the log. The song has to be started before shown is called, which reads
 * PlayState::instance. The limits in interpreter::host are shared between cases, so a case that
 * changes one sets it again at its end.
 */
#include "Display.hpp"
#include "core/Trace.hpp"
#include "interpreter/Host.hpp"
#include "platform/Gpu.hpp"
#include "states/Song.hpp"
#include "vexillua/BriskoLua.hpp"
#include "vexillua/Callbacks.hpp"
#include "vexillua/LuaState.hpp"
#include "vexillua/LuaUtils.hpp"

#include <doctest/doctest.h>
#include <lua.hpp>

using states::PlayState;
using vexillua::BriskoLua, vexillua::LuaUtils;

namespace {
constexpr const char* chart = R"({"song": "Feather Duel", "bpm": 100, "stage": "none", "notes": []})";

// The red lines on the screen, the latest first.
std::string shown() {
    std::string lines;
    for (const auto& line : PlayState::instance->luaDebugGroup->members)
        if (line && line->alive) lines = Value(line).get("text").toString() + "\n" + lines;
    return lines;
}
} // namespace

TEST_CASE("nothing that a script does ends the game") {
    // An entry passes if its first text turns up in the answer or on the screen: "ok" is returned
    // by the script itself, while "memory" is part of an error.
    const std::pair<const char*, const char*> scripts[] = {
        // how it goes on, what is hostile about it
        {"doesn't end", "function test() while true do end end"},
        {"doesn't end", "function test() while true do pcall(function() while true do end end) end end"},
        {"doesn't end", "function test() while true do pcall(getVar, 'x') end end"},
        {"doesn't end", "function test() coroutine.wrap(function() while true do end end)() end"},
        {"doesn't end", "function test() while true do ('x'):rep(1e7) end end"},
        {"doesn't end", "function test() while true do pcall(callOnLuas, 'loop') end end function loop() while true do "
                        "end end"},
        {"overflow", "function test() test() test() end"},
        {"without end", "function test() callOnLuas('test', {}, false, false) return 'deep' end"},
        {"deeply", "local function f() coroutine.wrap(f)() end function test() f() end"},
        {"deeply", "local function f() string.gsub('a', 'a', f) end function test() f() end"},
        {"doesn't end", "function test() string.find(('a'):rep(1000), ('.-'):rep(9) .. 'b') end"},
        {"doesn't end",
         "function test() local t = {} for i = 1, 1e6 do t[i] = i end while true do table.sort(t) end end"},
        {"memory", "function test() local t = {} for i = 1, 1e9 do t[i] = ('x'):rep(100000) .. i end end"},
        {"memory", "function test() return ('x'):rep(6e8) end"},
        {"memory", "function test() local s = ('x'):rep(1e7) for i = 1, 1e4 do setVar('x' .. i, s .. i) end end"},
        {"million", "function test() setVar('x', {[2000000000] = 1}) end"},
        {"million", "function test() local t = {} for i = 1, 5000 do t[i] = {[1000000] = 1} end setVar('x', t) end"},
        {"deeply", "function test() local t = {} for i = 1, 100000 do t = {t} end setVar('x', t) end"},
        {"Runtime Error", "function test() error({}) end"},
        {"Runtime Error", "function test() error(nil) end"},
        {"Runtime Error", "function test() error('  ', 0) end"},
        {"5", "function test() error(5) end"},
        {"nil value", "function test() os.exit(1) end"},
        {"not found", "function test() require('ffi').cast('int*', 0)[0] = 1 end"},
        {"not found", "function test() loadstring('return 1LL')() require('ffi') end"},
        {"wrong mode", "function test() assert(loadstring(string.dump(test)))() end"},
        {"nothing", "function test() load(function() f = debug.getinfo(2, 'f').func end) return f or 'nothing' end"},
        {"overflow", "local function f() load(function() f() end) end function test() f() end"},
        {"nowhere", "function test() return ('a'):rep(2e7):find(('a'):rep(1e7) .. 'b', 1, true) or 'nowhere' end"},
        {"ok", "function test() setVar('x', _G) return 'ok' end"},
        {"ok", "function test() local t = {} t.t = t t[1] = {t} setVar('x', t) getVar('x') return 'ok' end"},
        {"ok", "function test() close() close() setVar('x', 1) return 'ok' end"},
        {"doesn't end", "function test() addLuaScript('again') end"},
        {"ok", "function test() setmetatable(_G, {__index = error, __newindex = error}) return 'ok' end"},
        {"ok", "function test() debug.sethook = nil collectgarbage() return 'ok' end"},
        {"ok", "function test() io.read() for _ in io.lines() do end return 'ok' end"},
        {"ok", "function test() coroutine.wrap(function() setVar('x', print) close() end)() return 'ok' end"},
        {"ok", "function inner() setVar('inner', 'ok') end function test() return coroutine.wrap(function() "
               "callOnLuas('inner', {}, false, false) return getVar('inner') end)() end"},
        {"ok", "function test() getmetatable('').__index = nil return 'ok' end"},
        {"ok", "function test() setVar('f', function() while true do end end) return 'ok' end"},
    };
    // Each start of this file asks for two more, so one call to addLuaScript would lead to 2, 4, 8
    // and so on until the time limit ends it.
    Song song(chart, {{"mods/again.lua", "addLuaScript('again', true) addLuaScript('again', true)"}});
    const auto state = song.start();
    for (const auto& [end, code] : scripts) {
        CAPTURE(std::string(code));
        // Endless scripts get a short limit to be stopped soon; the others get 60, so that the end
        // they are to meet, such as memory, comes before the time runs out. The std::string makes
        // this a comparison of text, as end is only a pointer.
        interpreter::host.longestCall = end == std::string("doesn't end") ? 0.2 : 60;
        state->luaDebugGroup->clear();
        const auto script = make<BriskoLua>(code);
        // Set once the script is loaded, so that its errors go to the screen, where shown finds
        // them.
        script->set("luaDebugMode", true);
        const Value answer = state->callOnLuas("test");
        song.pass(0.05); // before the song is over
        CHECK((answer.toString() + shown()).find(end) != std::string::npos);
        for (const auto& other : state->luaArray) other->stop();
        // Stopped scripts are still in the list; a further call sweeps them out, and with them
        // those that addLuaScript has started, so the next entry begins with none.
        state->callOnLuas("test");
        CHECK(state->luaArray.empty());
    }
    state->variables.set("list", List<Value>{1});
    CHECK_THROWS_WITH(LuaUtils::setPath("list[2000000000]", 1), "A list can't have more than a million entries");
    // The last entry leaves the limit at 60, and the host lives on after this case.
    interpreter::host.longestCall = 5;
}

// In long texts ours take the place of Lua's own functions.
TEST_CASE("searching a long text finds what Lua finds") {
    Song song(chart);
    const auto state = song.start();
    lua_State* const plain = luaL_newstate();
    luaL_openlibs(plain);
    const std::string calls[] = {
        "find(text, '(%a+)%s*=%s*(%d+)()')",
        "find(text, '^.-(%b())(.*)%f[%a](%a*)$', -60)",
        "match(text, '([^,]-)%W+(%w*)%s+%1.*')",
        "match(text, '[]%-^]*%s*()%s*[a-z]+%d*', 40)",
        "match(text, '%d+%a+%d+%a+')",
        "gsub(text, '%s*(%a*)%s*=%s*(%d*)', '%2%%%1%0', 5)",
        "gsub(text, '^%s*(.-)%s*$', {['']= 1})",
        "gsub(text, '%w*%s*%W*%s*', function(found) return #found > 9 and found:upper() end)",
        "gsub(text, '()%a*()%s*%d*', function(from, to) return to - from end)",
        "gmatch(text, '(%w*)%s*(=?)%s*%d*')()",
    };
    for (const std::string& call : calls) {
        CAPTURE(call);
        // 25 characters nine times over make a text of 225. The results are gathered in a table
        // and joined, so positions and captures are compared along with the match; a match that
        // fails is {nil}, which joins to an empty text on both sides.
        const std::string code = "local text = (' key = 15, (of (a) thing)'):rep(9) local all = {string." + call +
                                 "} for i = 1, #all do all[i] = tostring(all[i]) end return table.concat(all, '|')";
        REQUIRE(luaL_dostring(plain, code.c_str()) == 0);
        const auto script = make<BriskoLua>("function test() " + code + " end");
        // The newest result is on top of the plain state's stack; it stays there until lua_close,
        // which keeps its characters valid while they are compared.
        CHECK(script->call("test").toString() == lua_tostring(plain, -1));
    }
    lua_close(plain);
}

TEST_CASE("files of a script are those of the game") {
    Song song(chart, {{"mods/a.txt", "text"}, {"mods/old.txt", "text"}, {"secret", "text"}});
    const auto state = song.start();
    // The target counts from the folder of the link, so this leads out of mods to the file secret.
    std::filesystem::create_symlink("../secret", "mods/link");
    // With the folder an hour old, the removal in the first call gives it a clearly later time, so
    // a remembered listing can be told from the present one.
    std::filesystem::last_write_time("mods", std::filesystem::file_time_type::clock::now() - std::chrono::hours(1));
    // The order counts, as the calls share the files: a.txt is read before it is renamed and
    // removed. Refusals come as a second result after nil, or after false from pcall, hence
    // select(2, ...). A.txt must find a.txt in spite of the capital letter.
    const std::pair<const char*, const char*> calls[] = {
        {"false", "checkFileExists('old.txt') and os.remove('mods/old.txt') and checkFileExists('old.txt')"},
        {"text", "io.open('mods/A.txt'):read()"},
        {"text", "io.lines('mods/a.txt')()"},
        {"true", "os.rename('mods/a.txt', 'mods/b.txt') and os.remove('mods/b.txt')"},
        {"Scripts only reach", "select(2, io.open('secret'))"},
        {"Scripts only reach", "select(2, io.open('mods/link'))"},
        {"Scripts only reach", "select(2, io.open('mods/../secret', 'w'))"},
        {"Scripts only reach", "select(2, os.rename('secret', 'mods/x'))"},
        {"Scripts only reach", "select(2, os.remove('secret'))"},
        {"Scripts only reach", "select(2, loadfile('/etc/passwd'))"},
        {"Scripts only reach", "select(2, pcall(io.lines, '/dev/zero'))"},
        {"Scripts only reach", "select(2, pcall(io.output, 'secret'))"},
        {"false", "saveFile('secret', 'x', true)"},
        {"nil", "getTextFromFile('link') or 'nil'"},
    };
    for (const auto& [result, call] : calls) {
        CAPTURE(std::string(call));
        const auto script = make<BriskoLua>("function test() return " + std::string(call) + " end");
        const std::string answer = script->call("test").toString();
        CHECK_MESSAGE(answer.find(result) != std::string::npos, answer);
    }
    // No refused call, whether it would write, rename or remove, has touched the file.
    CHECK(files::read("secret") == std::optional<std::string>("text"));
}

TEST_CASE("a linked mod is for its own scripts alone") {
    const char* const script =
        "function test() return {io.open('mods/home/letter.txt') ~= nil, "
        "checkFileExists('home/letter.txt'), checkFileExists('mods/home/letter.txt', true), "
        "#directoryFileList('mods/home'), getTextFromFile('home/letter.txt') ~= nil, "
        "runHaxeCode(\"sys.FileSystem.exists('mods/home/letter.txt');\"), io.open(os.tmpname()) ~= nil, "
        "package.searchpath('letter', 'mods/home/?.txt;/etc/?') ~= nil} end";
    Song song(chart, {{"outside/letter.txt", "dear"}, {"outside/own.lua", script}, {"mods/a/other.lua", script}});
    std::filesystem::create_directory_symlink("../outside", "mods/home");
    // The link is made behind the back of files, so what it remembers of the folders has to go
    // before the song starts.
    files::forget();
    song.start();
    // The folder counts 2 files, letter.txt and own.lua itself. The seventh answer is false even
    // here: the link opens its own folder to the script, not the one for temporary files.
    CHECK(make<BriskoLua>("mods/home/own.lua")->call("test").toString() == "[true,true,true,2,true,true,false,true]");
    CHECK(make<BriskoLua>("mods/a/other.lua")->call("test").toString() ==
          "[false,false,false,0,false,false,false,false]");
}

TEST_CASE("scripts that start more in every frame are stopped") {
    // Both grow from frame to frame: each script starts another, and each timer that completes
    // starts two more, so 1 becomes 2, 4, 8.
    const char* const endless[] = {
        "function onUpdate() addLuaScript('again', true) end",
        "n = 0 function onCreatePost() runTimer('a', 0) end function onTimerCompleted() "
        "for i = 1, 2 do n = n + 1 runTimer('a' .. n, 0) end end",
    };
    const int64_t most = std::exchange(interpreter::host.mostMemory, 48 << 20);
    for (const char* script : endless) {
        Song song(chart, {{"mods/again.lua", script}});
        const auto state = song.start();
        make<BriskoLua>("mods/again.lua")->call("onCreatePost");
        for (int frame = 0; frame < 30 && !state->luaArray.empty(); ++frame) FlxG::game->step(1 / 60.0);
        CHECK(state->luaArray.empty());
        CHECK(shown().find("take too much memory") != std::string::npos);
    }
    interpreter::host.mostMemory = most;
}

TEST_CASE("a script that debugs hears what it has misspelt, once for each place") {
    Song song(chart);
    const auto state = song.start();
    // Run three times: without debugging only debugPrint speaks, and its two equal lines become
    // one with (x2); with debugging each mistake is named; and the third run must not add a count
    // to the line about boyfrend, though the loop asks for it three times in each run.
    const auto script =
        make<BriskoLua>("function test() for i = 1, 3 do getProperty('boyfrend.x') end "
                        "getProperty('dad.aplha') makeLuaSprite('a', 'no') setProperty('a.camera', 'camHUD') "
                        "setProperty('a.x', 5) setProperty('a.shader', nil) debugPrint('same') "
                        "debugPrint('same') return type(getVar('nothing')) end");
    CHECK(script->call("test") == Value("nil"));
    CHECK(shown() == "same (x2)\n");
    state->luaDebugGroup->clear();
    script->set("luaDebugMode", true);
    script->call("test");
    for (const char* line :
         {"There is no boyfrend, did you mean boyfriend?\n", "objects.Character has no aplha, did you mean alpha?\n",
          "There is no picture images/no.png\n", "vexillua.ModchartSprite.camera can't hold camHUD\n"})
        CHECK_MESSAGE(shown().find(line) != std::string::npos, shown());
    script->call("test");
    CHECK(shown().find("boyfriend? (x") == std::string::npos);
}

TEST_CASE("scripts know the rating and the section of the moment") {
    Song song(R"({"song": "Test", "bpm": 100, "notes": [{"sectionNotes": []}]})");
    const auto state = song.start();
    make<BriskoLua>("function onUpdateScore() setVar('seen', rating .. ratingName .. ratingFC) end "
                    "function onSectionHit() setVar('section', {mustHitSection, altAnim, gfSection}) end");
    // 1 out of 2 is a rating of 0.5, which the script joins with the name and the ratingFC.
    state->totalPlayed = 2;
    state->totalNotesHit = 1;
    state->ratingFC = "";
    state->RecalculateRating();
    CHECK(state->variables.get("seen") == Value("0.5" + state->ratingName + state->ratingFC.value_or("")));
    CHECK(state->ratingName != "?");
    state->sectionHit();
    CHECK(state->variables.get("section").toString() == "[false,false,false]");
}

TEST_CASE("every callback stands nulls and nonsense") {
    Song song(chart);
    const auto state = song.start();
    // These would end the song or the script that does the calling, and the rest would then go
    // untested.
    const std::set<std::string> leaving{"endSong", "restartSong", "exitSong", "loadSong", "close"};
    make<BriskoLua>("function test(name, ...) _G[name](...) end");
    for (const vexillua::CallbackFamily& family : vexillua::callbackFamilies())
        for (const vexillua::Callback& callback : family.callbacks) {
            CAPTURE(callback.name);
            if (leaving.contains(callback.name)) continue;
            // One value at a time fills all five arguments, so each callback is called seven
            // times.
            for (const Value& nonsense : {Value(), Value(-1), Value("camGame"), Value("nobody[1].x"), Value(true),
                                          Value(List<Value>{1, "x"}), Value(Ref<Record>(new Record{{"x", 1}}))})
                state->callOnLuas("test", {callback.name, nonsense, nonsense, nonsense, nonsense, nonsense});
        }
    // Gives whatever the nonsense has started, such as timers and tweens, time to run before the
    // song is checked.
    song.pass(0.2);
    CHECK(PlayState::instance == state);
}

TEST_CASE("values keep their kind on the way to a script and back") {
    Song song(chart);
    const auto state = song.start();
    const auto script = make<BriskoLua>("function echo(x) return x end function kind(x) return type(x) end");
    const auto echo = [&](const Value& value) { return script->call("echo", {value}).toString(); };
    CHECK(echo(true) == "true");
    CHECK(echo(1.5) == "1.5");
    CHECK(echo("ä\n") == "ä\n");
    CHECK(echo(List<Value>{1, "x", List<Value>{2}}) == "[1,x,[2]]");
    CHECK(echo(Ref<Record>(new Record{{"x", 1}})) == "{x : 1}");
    CHECK(script->call("kind", {state}) == Value("nil"));
    // A hole keeps its place in a list as null, and only the first result counts, so the 1 is
    // dropped. Keys that aren't a plain row turn the table into a record, where 2 becomes the key
    // "2"; an empty table is a record as well.
    const auto twice = make<BriskoLua>("function test() return {10, nil, 30}, 1 end function mixed() "
                                       "return {x = 1, [2] = 5} end function no() return {} end");
    CHECK(twice->call("test").toString() == "[10,null,30]");
    CHECK(twice->call("mixed").get("2") == Value(5));
    CHECK(twice->call("no").kind() == Kind::Record);
    // A list that holds itself must arrive as one table, not as an endless copy; it is emptied at
    // the end to undo the ring.
    const List<Value> itself;
    itself.push(itself);
    const auto same = make<BriskoLua>("function test(x) return x[1] == x end");
    CHECK(same->call("test", {itself}) == Value(true));
    itself.clear();
}

TEST_CASE("strict globals and broken files are a script's own trouble") {
    Song song(chart);
    const auto state = song.start();
    // From here each read of an unknown global, and each write of a new one, is an error in Lua.
    // Looking for a function that isn't there must not set this off, so the screen stays empty
    // until set makes a new global.
    const auto strict = make<BriskoLua>(R"(
        luaDebugMode = true
        function known() return 1 end
        setmetatable(_G, {__index = function(_, name) error("no " .. name) end,
                          __newindex = function(_, name) error("new " .. name) end}))");
    CHECK(strict->call("unknown") == LuaUtils::Function_Continue);
    CHECK(strict->call("known") == Value(1));
    CHECK(strict->get("unknown").isNull());
    CHECK(shown().empty());
    strict->set("fresh", 1);
    CHECK(shown().find("new fresh") != std::string::npos);

    song.machine->alerts.clear();
    for (const char* code : {"this is no Lua", "error({})", "error('broken', 0)"}) {
        const auto broken = make<BriskoLua>(code);
        // A script that fails to load has no Lua state but doesn't count as closed, and a call to
        // it gives the usual answer to go on.
        CHECK_FALSE(broken->lua);
        CHECK_FALSE(broken->closed);
        CHECK(broken->call("onCreate") == LuaUtils::Function_Continue);
    }
    REQUIRE(song.machine->alerts.size() == 3);
    // error({}) brings no text of its own, so a general one is shown.
    CHECK(song.machine->alerts[1].find("Runtime Error") != std::string::npos);
}

TEST_CASE("a function that outlives its script does nothing, and is an error to scripts") {
    Song song(chart);
    const auto state = song.start();
    const auto script = make<BriskoLua>("setVar('f', function(x) return x + 1 end)");
    const Value function = state->variables.get("f");
    CHECK(function.invoke({1}) == Value(2));
    script->stop();
    CHECK(function.invoke({1}).isNull());
}

TEST_CASE("a script that closes itself runs to the end of its function") {
    Song song(chart);
    const auto state = song.start();
    // close takes effect only once the function is over: the script still sets a variable and
    // finds itself first in the list, and its 1 reaches the caller.
    const auto first = make<BriskoLua>("function test() close() setVar('after', getRunningScripts()[1]) return 1 end");
    const auto second = make<BriskoLua>("function test() setVar('second', true) end");
    CHECK(state->callOnLuas("test") == Value(1));
    CHECK(state->variables.get("after") == Value(first->scriptName));
    CHECK(state->variables.get("second") == Value(true));
    CHECK_FALSE(first->lua);
    CHECK(state->luaArray.size() == 1);
    CHECK(second->lua);
}

TEST_CASE("a hook within a hook leaves no script out, and a script started meanwhile doesn't hear it") {
    Song song(chart);
    const auto state = song.start();
    // The first script closes itself while the hook goes through the list. If the inner hook took
    // it out at once, the third would move from index 2 to 1 and could be passed over.
    make<BriskoLua>("function test() close() end");
    make<BriskoLua>("function test() callOnLuas('inner') make() end");
    make<BriskoLua>("function test() setVar('last', true) end");
    state->luaArray[1]->addLocalCallback("make", [] { make<BriskoLua>("function test() setVar('late', 1) end"); });
    state->callOnLuas("test");
    CHECK(state->variables.get("last") == Value(true));
    CHECK(state->variables.get("late").isNull());
    CHECK(state->luaArray.size() == 3);
}

TEST_CASE("a song that a script has emptied ends, and the game goes on") {
    Song song(chart);
    for (const std::string code : {"setProperty('dad', nil)", "setProperty('camHUD', nil)", "setProperty('notes', nil)",
                                   "runHaxeCode('FlxG.cameras.list.push(null)')"}) {
        CAPTURE(code);
        const auto state = song.start();
        make<BriskoLua>("function onUpdate() " + code + " end");
        // 300 frames are five seconds, in which the song has to end; the try is inside the loop,
        // so a frame that throws doesn't keep the next from running.
        for (int frame = 0; frame < 300; ++frame) try {
                FlxG::game->step(1 / 60.0);
            } catch (const std::exception& error) { state->giveUp(error.what()); } // as the program does
        CHECK(*FlxG::state != state);
    }
}

TEST_CASE("what is never null stays so") {
    Song song(chart);
    const auto state = song.start();
    make<BriskoLua>("luaDebugMode = true function test() setProperty('luaArray', nil) end");
    state->callOnLuas("test");
    CHECK(shown().find("can't be emptied") != std::string::npos);
    CHECK(state->luaArray.size() == 1);
    // Through a class as a value, the checks on fields meet what a script could write: null, an
    // object of the wrong class, or a number where a point belongs.
    const Value engine = Class::byName("flixel.FlxG");
    CHECK_THROWS(engine.set("sound", {}));
    CHECK_THROWS(engine.store("sound", FlxG::keys));
    CHECK_THROWS(engine.get("sound").set("list", {}));
    for (const char* path : {"dad.scale", "dad.velocity", "camHUD.scroll"}) CHECK_THROWS(LuaUtils::setPath(path, 2));
    CHECK_THROWS(Value(state).store("subState", state)); // only the engine writes it
    Value(state).set("cameras", {});                     // this one may
    CHECK_FALSE(state->cameras);
}

TEST_CASE("a script that doesn't debug tells the log of its errors, each once") {
    Song song(chart, {{"mods/a.lua", "function test(text) error(text, 0) end function tween() doTweenX('x', 'none') "
                                     "callMethod('dad.hum') setProperty('bar.bg.x', 1) end"}});
    const auto state = song.start();
    const auto script = make<BriskoLua>("mods/a.lua");
    // Takes away what the start has logged, so that the next call returns the lines of this case
    // alone.
    takeLog();
    for (const char* text : {"one", "two", "one"}) script->call("test", {text});
    for (int i = 0; i < 2; ++i) script->call("tween");
    // Three calls of test and two rounds of three mistakes make nine errors, of which five differ;
    // a repeated one adds no line.
    CHECK(takeLog() == std::vector<std::string>{"mods/a.lua: ERROR (test): one", "mods/a.lua: ERROR (test): two",
                                                "mods/a.lua: doTweenX: Couldnt find object: none",
                                                "mods/a.lua: There is no method dad.hum",
                                                "mods/a.lua: There is no bar.bg"});
    CHECK(shown() == "");
}

TEST_CASE("a shader that doesn't compile is named before anything wears it") {
    // Comes before the song so that it is destroyed after it, and there is something to compile
    // with.
    platform::Gpu gpu(display());
    Song song(chart, {{"mods/shaders/broken.frag", "void main() { gl_FragColor = nonsense; }"}});
    song.start();
    const auto script = make<BriskoLua>("function test() initLuaShader('broken') end");
    script->set("luaDebugMode", true);
    script->call("test");
    // Nothing uses the shader yet, so the message has to come from initLuaShader itself; "0:" is
    // where the compiler's own text begins.
    CHECK(shown().find("mods/shaders/broken doesn't compile: 0:") != std::string::npos);
}
