/*
 * Calls the functions offered to scripts by their names, as a script would, and checks what they
 * answer and what they change in the running song. The helper call looks a name up in
 * callbackFamilies and passes the arguments on as Values, so no script has to run for it. Most
 * tests start a song first, because texts, sprites, saves and variables belong to the current
 * PlayState. Answers are compared as Values or as text, and a failure often shows as false, null
 * or the fallback given.
 */
#include "vexillua/Callbacks.hpp"

#include "engine/input/FlxKeyboard.hpp"
#include "engine/text/FlxText.hpp"
#include "engine/values/FlxSave.hpp"
#include "states/Song.hpp"
#include "vexillua/CustomSubstate.hpp"
#include "vexillua/HScript.hpp"
#include "vexillua/ModchartSprite.hpp"

#include <doctest/doctest.h>

using namespace vexillua;
using states::PlayState;

namespace {
constexpr const char* emptySong = R"({"song": "Test", "bpm": 100, "notes": []})";

Value call(const std::string& name, const std::vector<Value>& arguments = {}) {
    for (const CallbackFamily& family : callbackFamilies())
        for (const Callback& one : family.callbacks)
            if (one.name == name) return one.call.call(arguments);
    // A misspelt name stops the test here instead of passing for a callback that returned null.
    throw Error("There is no callback " + name);
}

// Makes a List of the braces, so that one can be an argument within the argument list.
List<Value> list(std::initializer_list<Value> items) { return items; }
} // namespace

TEST_CASE("every callback has one name and a line about it") {
    std::set<std::string> names;
    for (const CallbackFamily& family : callbackFamilies())
        for (const Callback& one : family.callbacks) {
            CAPTURE(one.name);
            // insert reports false for a name already there, so a name used twice is found even
            // across families.
            CHECK(names.insert(one.name).second);
            CHECK(std::string(one.purpose).size() > 5);
            CHECK(bool(one.call));
        }
}

TEST_CASE("strings and chance for scripts") {
    Song song(emptySong);
    // The rows about chance leave only one possible outcome: 1 to 3 without "1, 3" is 2, a chance
    // of 0 never comes true and one of 150 does. Numbers are split as text: 105 at 0 gives 1 and
    // 5. A range of one number gives 4, though the third argument names it too.
    const struct {
        const char* name;
        std::vector<Value> arguments;
        const char* result;
    } cases[] = {
        {"stringStartsWith", {"abc", "ab"}, "true"},
        {"stringEndsWith", {"abc", "ab"}, "false"},
        {"stringSplit", {"a,,b", ","}, "[a,,b]"},
        {"stringSplit", {105, 0}, "[1,5]"},
        {"stringTrim", {"\t a b\n"}, "a b"},
        {"getRandomInt", {1, 3, "1, 3"}, "2"},
        {"getRandomInt", {0, 1, "1,"}, "0"}, // nothing is left: the empty piece excludes 0
        {"getRandomInt", {4, 4, 4.0}, "4"},
        {"getRandomBool", {0}, "false"},
        {"getRandomBool", {150}, "true"},
    };
    for (const auto& one : cases) {
        CAPTURE(one.name);
        CHECK(call(one.name, one.arguments).toString() == one.result);
    }
}

TEST_CASE("what a script saves is there in the next song, and the player's own saves are safe") {
    Song song(emptySong);
    // Stands for the player's own progress, which has to survive all the script does below.
    FlxG::save->data->set("score", 7);
    FlxG::save->flush();
    song.start();
    call("initSaveData", {"mine"});
    call("setDataFromSave", {"mine", "coins", 5});
    call("flushSaveData", {"mine"});
    FlxG::switchState(make<PlayState>());
    // A step of no length lets the switch happen without the new song moving on.
    FlxG::game->step(0);
    // What was flushed lies on disk, but the new song knows of no save until initSaveData is
    // called again; until then the fallback comes back.
    CHECK(call("getDataFromSave", {"mine", "coins", -1}) == Value(-1)); // not initialized
    call("initSaveData", {"mine"});
    CHECK(call("getDataFromSave", {"mine", "coins", -1}) == Value(5));
    call("eraseSaveData", {"mine"});
    CHECK(call("getDataFromSave", {"mine", "coins", -1}) == Value(-1));

    // None of these folders may give a script a save to open or erase.
    for (const char* folder : {"", "/", "x/../..", ".."}) {
        call("initSaveData", {"brisko", folder});
        call("eraseSaveData", {"brisko"});
    }
    CHECK(song.saved()->get("score") == Value(7));
    // Only "mine" is registered, so all four attempts above were turned away.
    CHECK(PlayState::instance->modchartSaves.size() == 1);
}

TEST_CASE("scripts reach files of mods and of the game, and hear of no others") {
    // One file lies in the mod, one among the game's own and one outside both, which no callback
    // may read, change or remove.
    Song song(emptySong, {{"mods/my/data/a.txt", "mod"}, {"assets/shared/data/b.txt", "game"}, {"secret.txt", "x"}});
    backend::Mods::currentModDirectory = "my";
    song.start();
    const std::string secret = std::filesystem::absolute("secret.txt");
    // The rows run in order and depend on each other: new.txt is saved, read, saved again under
    // another spelling, listed and at last deleted. Saving makes no folders, so none/new.txt
    // fails. With true as the second argument the mod is not searched: data/a.txt is then not
    // found, while a path that itself begins with mods is.
    const struct {
        const char* name;
        std::vector<Value> arguments;
        const char* result;
    } cases[] = {
        {"checkFileExists", {"data/a.txt"}, "true"},
        {"checkFileExists", {"data/b.txt"}, "true"},
        {"checkFileExists", {"shared/data/b.txt"}, "true"},
        {"checkFileExists", {"../secret.txt"}, "false"},
        {"checkFileExists", {secret}, "false"},
        {"checkFileExists", {secret, true}, "false"},
        {"getTextFromFile", {"data/a.txt"}, "mod"},
        {"getTextFromFile", {"data/a.txt", true}, "null"},
        {"getTextFromFile", {"../../secret.txt"}, "null"},
        {"saveFile", {"my/new.txt", "text"}, "true"},
        {"saveFile", {"none/new.txt", "text"}, "false"},
        {"saveFile", {"../secret.txt", "text"}, "false"},
        {"getTextFromFile", {"new.txt"}, "text"},
        {"saveFile", {"My\\NEW.txt", "text"}, "true"}, // the same file
        {"checkFileExists", {"mods\\MY/new.TXT", true}, "true"},
        {"directoryFileList", {"mods/my"}, "[data,new.txt]"},
        {"directoryFileList", {"."}, "[]"},
        {"directoryFileList", {"mods/none"}, "[]"},
        {"deleteFile", {"new.txt", true}, "false"},
        {"deleteFile", {"new.txt"}, "true"},
        {"deleteFile", {"data"}, "false"}, // a folder
        {"deleteFile", {"../../secret.txt"}, "false"},
        {"checkFileExists", {"new.txt"}, "false"},
    };
    for (const auto& one : cases) {
        CAPTURE(one.name);
        CAPTURE(one.arguments[0].toString());
        CHECK(call(one.name, one.arguments).toString() == one.result);
    }
    // The answers alone would not show it if a refused save or deletion had touched the file after
    // all.
    CHECK(files::read("secret.txt") == "x");
}

TEST_CASE("a script's text: made, changed, shown, hidden, destroyed") {
    Song song(emptySong);
    const auto state = song.start();
    // The dot is dropped from the name when the text is made, so it is kept as mytext.
    call("makeLuaText", {"my.text", "Hello", 200, 10, 20});
    const auto text = state->modchartTexts.get("mytext");
    REQUIRE(bool(text));
    CHECK(text->borderSize == 2);
    CHECK(text->cameras[0] == state->camHUD);
    // Making a text only registers it; addLuaText is what shows it.
    CHECK_FALSE(state->members.contains(text));
    // Looking a text up does not drop the dot, so the name it was made with no longer finds it.
    CHECK(call("setTextString", {"my.text", "x"}) == Value(false));

    CHECK(call("setTextColor", {"mytext", "0x80FF0000"}) == Value(true));
    // The alpha given, 80, is replaced by FF: a colour set this way is opaque. The cast is needed
    // because colours are signed ints.
    CHECK(text->color == int(0xFFFF0000));
    call("setTextBorder", {"mytext", 0, "00FF00"});
    CHECK(text->borderStyle == FlxTextBorderStyle::NONE);
    // A size of 0 turns the border off by its style and leaves the old size as it was, while the
    // colour is still taken.
    CHECK(text->borderSize == 2);
    CHECK(text->borderColor == int(0xFF00FF00));
    // Trimmed and put in lower case; without a value, as below, it goes back to left.
    call("setTextAlignment", {"mytext", " RIGHT "});
    CHECK(*text->alignment == "right");
    call("setTextAlignment", {"mytext"});
    CHECK(*text->alignment == "left");
    CHECK(call("getTextSize", {"scoreTxt"}) == Value(*state->scoreTxt->size)); // a field of the song
    CHECK(call("getTextSize", {"none"}) == Value(-1));

    call("addLuaText", {"mytext"});
    CHECK(state->members.contains(text));
    // With false the text is only taken off the screen: it stays alive and registered and can be
    // added again. Without it, as further down, it is destroyed and its name forgotten.
    call("removeLuaText", {"mytext", false});
    CHECK_FALSE(state->members.contains(text));
    CHECK(text->alive);
    call("addLuaText", {"mytext"});
    call("removeLuaText", {"mytext"});
    CHECK_FALSE(text->alive);
    CHECK_FALSE(state->modchartTexts.has("mytext"));
}

TEST_CASE("fields, methods and objects by name") {
    Song song(emptySong);
    const auto state = song.start();
    CHECK(call("getPropertyFromClass", {"flixel.FlxG", "width"}) == Value(1280));
    CHECK(call("getPropertyFromClass", {"no.Class", "width"}).isNull());
    // The path starts at a static field and goes on through the objects behind it, down to the
    // camera's alpha.
    call("setPropertyFromClass", {"states.PlayState", "instance.camHUD.alpha", 0.5});
    CHECK(state->camHUD->alpha == 0.5);
    CHECK(call("getProperty", {"camHUD.alpha"}) == Value(0.5));
    // True is no sign that the field was found: a path that leads nowhere gets it too.
    CHECK(call("setProperty", {"nothing.there", 1}) == Value(true));

    call("setPropertyFromGroup", {"strumLineNotes", 1, "x", 77});
    CHECK(call("getPropertyFromGroup", {"game.strumLineNotes", 1, "x"}) == Value(77.0));
    // An index past the end gives null, whereas a group that does not exist, as below, throws.
    CHECK(call("getPropertyFromGroup", {"strumLineNotes", 99, "x"}).isNull());
    state->variables.set("grid", list({list({1, 2}), list({3, 4})}));
    // A group may be a list of lists, and the field is then an index too: row 1 is [3, 4], and its
    // entry 0.0, taken as 0, is 3.
    CHECK(call("getPropertyFromGroup", {"game.grid", 1, 0.0}) == Value(3));
    CHECK_THROWS(call("getPropertyFromGroup", {"nothing", 1, "x"}));

    CHECK(call("createInstance", {"my.sprite", "flixel.FlxSprite", list({5, 6})}) == Value(true));
    // The first call used the name mysprite, so a second object under it is refused; so is the
    // class in the next line.
    CHECK(call("createInstance", {"mysprite", "flixel.FlxSprite"}) == Value(false));
    CHECK(call("createInstance", {"other", "backend.Paths"}) == Value(false));
    const auto sprite = state->variables.get("mysprite").to<Ref<FlxSprite>>();
    // The list in the call went to the constructor as x and y.
    CHECK(sprite->y == 6);
    call("addInstance", {"mysprite"});
    CHECK(state->members.contains(sprite));
    // Added, but not on top: something of the song still lies in front of it.
    CHECK(state->members.indexOf(sprite) < state->members.size() - 1);

    const Value argument = call("instanceArg", {"instance.camHUD", "states.PlayState"});
    // An object is written as a string of a mark, a path and a class, parted by ::. callMethod
    // turns it back into the object before the call, so the camera itself ends up in variables,
    // not this text.
    CHECK(argument == Value("##VEXILLUA_STRINGTOOBJ::instance.camHUD::states.PlayState"));
    call("callMethod", {"variables.set", list({"camera", argument})});
    CHECK(state->variables.get("camera") == Value(state->camHUD));
    CHECK(call("callMethodFromClass", {"no.Class", "method"}).isNull());
}

TEST_CASE("script sprites take the offset of the animation they play") {
    Song song(emptySong);
    const auto sprite = make<ModchartSprite>();
    sprite->addOffset("idle", 10, 20);
    sprite->playAnim("idle");
    // An animation without an offset of its own leaves the last one in force, here that of idle.
    sprite->playAnim("other");
    CHECK(sprite->offset->x == 10);
    CHECK(sprite->offset->y == 20);
}

TEST_CASE("shaders on sprites keep their own values") {
    Song song(emptySong);
    const auto state = song.start();
    state->scoreTxt->shader =
        make<FlxRuntimeShader>("uniform float strength; void main() { gl_FragColor = vec4(strength); }");
    CHECK(call("setShaderFloat", {"scoreTxt", "strength", 0.5}) == Value(true));
    CHECK(call("getShaderFloat", {"game.scoreTxt", "strength"}) == Value(0.5));
    CHECK(call("setShaderSampler2D", {"scoreTxt", "strength", "none"}) == Value(false));
    CHECK(call("removeSpriteShader", {"scoreTxt"}) == Value(true));
    // The value goes with the shader: once that is removed, there is nothing left to read.
    CHECK(call("getShaderFloat", {"scoreTxt", "strength"}).isNull());
    CHECK(call("setShaderInt", {"nothing", "x", 1}) == Value(false));
}

TEST_CASE("a script's dialog: opened over the song, told of, closed") {
    Song song(emptySong);
    const auto state = song.start();
    // The script notes what it is told, and said() hands the notes over and clears them, so each
    // check sees only what happened since the one before.
    const auto script = make<HScript>(Value(), R"(
        var heard = [];
        function onCustomSubstateCreate(name) heard.push('create ' + name + ' ' + (customSubstate != null));
        function onCustomSubstateDestroy(name) heard.push('destroy ' + name);
        function said() { var all = heard.join(', '); heard = []; return all + ' | ' + customSubstateName; })");
    // From here on the song's calls to its scripts reach this one as well.
    state->hscriptArray.push(script);
    const auto said = [&] { return script->call("said")->returnValue.toString(); };

    CHECK(call("closeCustomSubstate") == Value(false));
    call("openCustomSubstate", {"first", true});
    CHECK(state->paused);
    // The song is paused at once, but the dialog is created only when the game steps on.
    song.pass(0.1);
    CHECK(said() == "create first true | first");
    CHECK(call("insertToCustomSubstate", {"nothing"}) == Value(false));
    call("openCustomSubstate", {"second"});
    song.pass(0.1);
    // The old dialog has to be gone before the new one is created; the order in the text shows
    // that.
    CHECK(said() == "destroy first, create second true | second");
    CHECK(CustomSubstate::name == "second");
    CHECK(call("closeCustomSubstate") == Value(true));
    song.pass(0.1);
    CHECK(said() == "destroy second | unnamed");
    // Closing ends the pause that the first dialog asked for.
    CHECK_FALSE(state->paused);

    // Overtaken before it could open, and left open at the end of the song.
    call("openCustomSubstate", {"third"});
    state->openSubState(make<FlxSubState>());
    // No frame has passed, so the third dialog was never created: the script hears nothing of it,
    // and the name is the neutral one.
    CHECK(said() == " | unnamed");
    call("openCustomSubstate", {"fourth"});
    song.pass(0.1);
    // Name and instance are static and would outlive the song, so leaving it has to clear them
    // even though nobody closed the dialog.
    FlxG::switchState(make<FlxState>());
    song.pass(0.1);
    CHECK(CustomSubstate::name == "unnamed");
    CHECK_FALSE(CustomSubstate::instance);
}
