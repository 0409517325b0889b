/*
 * Tests the play state from the chart to the end of the song. Most cases build a Song from chart
 * text, start it to get the state, let time pass or call the state directly, and then read its
 * fields. Settings on the static side of PlayState, such as startOnTime or the story playlist, are
 * made before the code that reads them runs. Script tests rely on a Lua script joining the running
 * state when it is made, while HScripts are pushed into their list by hand.
 */
#include "states/PlayState.hpp"

#include "backend/Achievements.hpp"
#include "backend/Highscore.hpp"
#include "engine/objects/FlxSpriteGroup.hpp"
#include "engine/time/FlxTimer.hpp"
#include "objects/Band.hpp"
#include "objects/Character.hpp"
#include "objects/Note.hpp"
#include "objects/StrumNote.hpp"
#include "states/Song.hpp"
#include "vexillua/BriskoLua.hpp"
#include "vexillua/HScript.hpp"
#include "vexillua/LuaUtils.hpp"

#include <doctest/doctest.h>

using namespace backend;
using states::PlayState;
using vexillua::LuaUtils;

namespace {
// A Lua script whose hook notes that it was asked.
Ref<vexillua::BriskoLua> luaScript(const std::string& name, const Value& answer = LuaUtils::Function_Continue) {
    // The hook reads name and answer as globals when it is called, so they can be set after the
    // script was made. Callers may drop the returned reference, because the state's luaArray holds
    // the script too. Successive scripts append to the one variable 'asked', which therefore shows
    // their order.
    const auto script =
        make<vexillua::BriskoLua>("function hook() setVar('asked', (getVar('asked') or '') .. name) return answer end");
    script->scriptName = name;
    script->set("name", name);
    script->set("answer", answer);
    return script;
}
} // namespace

TEST_CASE("notes of a chart become heads and pieces of either side") {
    Song song(R"({"song": "Test", "bpm": 100, "speed": 2,
        "notes": [
        {"mustHitSection": true, "gfSection": true, "sectionNotes": [[0, 1, 0], [600, 5, 0, 3], [1200, 9, 0, 6]]},
        {"mustHitSection": false, "sectionNotes": [[2400, 0, 450, "Hurt Note"], [2400, 3, 149], [null, 1, 0], [2400, 1e999, 0], 7]}]})");
    Band::atlas("noteSplashes/noteSplashes-electric", 8, {"burst"});
    const auto state = song.start();
    std::string made;
    // Writes a note as time, side (p for the player, o for the opponent), lane, g for the
    // girlfriend and + for a piece of a hold.
    for (const auto& note : state->unspawnNotes)
        made += fmt::format("{}{}{}{}{} ", note->strumTime, note->mustPress ? "p" : "o", note->noteData,
                            note->gfNote ? "g" : "", note->isSustainNote ? "+" : "");
    // At 100 bpm a step lasts 150 ms. The hold of 450 ms is three steps and gets four pieces, from
    // 2400 to 2850, while one of 149 ms is shorter than a step and gets none. Lanes 5 and 9 both
    // become lane 1 of the opponent, and gfSection marks just the note on the player's side. The
    // entries with a null time, an endless lane or no list at all are left out.
    CHECK(made == "0p1g 600o1 1200o1 2400o0 2400o0+ 2400o3 2550o0+ 2700o0+ 2850o0+ ");
    // What they burst into is there before the first hit.
    CHECK(Paths::localTrackedAssets.contains("assets/shared/images/noteSplashes/noteSplashes-electric.png"));
}

TEST_CASE("a hold from long before the song isn't longer than that") {
    Song song(R"({"song": "Test", "bpm": 100, "notes": [{"sectionNotes": [[-1e9, 0, 1e9], [500, 1, 0]]}]})");
    // With a piece for each 150 ms, the hold of 1e9 ms would come to more than six million notes.
    CHECK(song.start()->unspawnNotes.size() < 20);
}

TEST_CASE("hooks reach scripts in order until one stops them") {
    const std::string code = "function hook(asked) { asked.push(origin); return answer; }";
    struct Case {
        std::vector<Value> lua, haxe; // what each script answers
        const char* asked;            // the scripts that heard of it
        Value result;
        bool ignoreStops = false;
    };
    const Value none{}, go = LuaUtils::Function_Continue, stop = LuaUtils::Function_Stop,
                        all = LuaUtils::Function_StopAll;
    const Value stopLua = LuaUtils::Function_StopLua, stopHaxe = LuaUtils::Function_StopHScript;
    // Lua scripts have small letters, and HScripts go on through the alphabet in capitals. An
    // answer other than go from Lua keeps the HScripts from being asked, even with ignoreStops. A
    // plain stop lets the scripts of the same kind go on, whereas stopLua, stopHaxe or all ends
    // the round at once in the kind it concerns. The last answer wins, but go and none don't
    // replace an earlier one: {stopHaxe, go} gives stopHaxe. With ignoreStops, {stopLua, 1} asks
    // both and gives 1.
    const Case cases[] = {
        {{}, {}, "", go},
        {{go, go}, {none, go}, "abCD", go},
        {{stop, go}, {none}, "ab", stop},
        {{1, 2}, {3}, "ab", 2},
        {{stopLua, 1}, {3}, "a", stopLua},
        {{all, 1}, {3}, "a", all},
        {{stopLua, 1}, {3}, "ab", 1, true},
        {{stopHaxe, go}, {3}, "ab", stopHaxe},
        {{go}, {stop, 1}, "aBC", 1},
        {{go}, {stopHaxe, 1}, "aB", stopHaxe},
        {{go}, {all, 1}, "aB", all},
        {{go}, {stopHaxe, none}, "aBC", stopHaxe, true},
    };
    Song song(R"({"song": "Test", "bpm": 100, "notes": []})");
    const auto state = song.start();
    for (const Case& one : cases) {
        // All cases share one state, so the scripts and the notes of the case before have to go
        // first.
        state->luaArray.clear();
        state->hscriptArray.clear();
        state->variables.clear();
        // HScripts push into this list through the argument they get, so the Value made from it
        // shares the list and doesn't copy it.
        const List<Value> asked;
        char name = 'a';
        for (const Value& answer : one.lua) luaScript(std::string(1, name++), answer);
        // After two Lua scripts, a and b, name is 'c' and the first HScript becomes C.
        name = toupper(name);
        for (const Value& answer : one.haxe) {
            const auto script = make<vexillua::HScript>(Value(), code);
            script->set("answer", answer);
            script->set("origin", std::string(1, name++));
            state->hscriptArray.push(script);
        }
        CHECK(state->callOnScripts("hook", {Value(asked)}, one.ignoreStops) == one.result);
        // Lua's part comes from the variable and is empty if no Lua script was asked. It stands
        // before the list because Lua scripts are called first.
        std::string heard = state->variables.get("asked").to<std::string>();
        for (const Value& script : asked) heard += script.toString();
        CHECK(heard == std::string(one.asked));
    }
}

TEST_CASE("a closed script leaves, an excluded one isn't asked, an error is shown") {
    Song song(R"({"song": "Test", "bpm": 100, "notes": []})");
    const auto state = song.start();
    const auto closed = luaScript("closed");
    luaScript("excluded");
    luaScript("open");
    closed->stop();
    // Scripts are excluded by their scriptName.
    state->callOnLuas("hook", {}, false, {"excluded"});
    CHECK(state->variables.get("asked") == Value("open"));
    // The call has removed the closed script from the array. The excluded one stays, as it was
    // merely passed over.
    CHECK(state->luaArray.size() == 2);

    state->hscriptArray.push(make<vexillua::HScript>(Value(), "function hook() { throw 'broken'; }"));
    // A throw counts as no answer, so the caller goes on as if the script had no objection.
    CHECK(state->callOnHScript("hook") == LuaUtils::Function_Continue);
    CHECK(state->luaDebugGroup->members[0].get() != nullptr);
}

TEST_CASE("by name the play state offers its fields in order, with their setters") {
    Song song(R"({"song": "Test", "bpm": 100, "notes": []})");
    const Value state = song.start();
    state.set("playbackRate", 0);
    // The setter turns a rate of 0 into 1, as time would otherwise stand still.
    CHECK(state.get("playbackRate") == Value(1.0));
    state.set("playbackRate", 2);
    CHECK(FlxG::animationTimeScale == 2);
    // Unlike set, store writes the field without its setter, so the time scale stays at 2.
    state.store("playbackRate", 1);
    CHECK(FlxG::animationTimeScale == 2);
    // A camera isn't a character, so the field becomes null and doesn't hold an object of the
    // wrong type.
    state.set("dad", state.get("camHUD"));
    CHECK(state.get("dad").isNull());
    CHECK(Value(Kind::Class, &classOf<PlayState>()).get("isPixelStage") == Value(false));
}

TEST_CASE("a song counts in, plays and ends") {
    Song song(R"({"song": "Test", "bpm": 120, "notes": [{"mustHitSection": false, "sectionNotes": [[500, 0, 0]]}],
        "events": [[250, [["early", "", ""], ["second", "x", null]]]]})");
    const auto state = song.start();
    CHECK(state->dad->curCharacter == "bf"); // the chart names nobody
    CHECK(state->startedCountdown);
    CHECK(state->playerStrums->items.size() == 4);
    // The count-in is five beats, and at 120 bpm a beat is 500 ms.
    CHECK(Conductor::songPosition == -2500);
    // A second start is refused, and the next check shows that it added no strums: there are still
    // four for either side.
    CHECK_FALSE(state->startCountdown());
    CHECK(state->strumLineNotes->items.size() == 8);
    // From -2500 this leads to about -100 ms: the go is shown, but the song hasn't begun.
    song.pass(2.4);
    CHECK(state->startingSong);
    CHECK(bool(state->countdownGo));
    song.pass(0.2);
    CHECK_FALSE(state->startingSong);
    CHECK(state->songLength == 1500);
    // The song is at about 100 ms and both events stand at 250, so neither has fired yet.
    CHECK(state->eventNotes.size() == 2);
    song.pass(1);
    CHECK(state->eventNotes.empty());
    state->transitioning = true; // the menus aren't part of this
    song.pass(1);
    CHECK(state->endingSong);
}

TEST_CASE("a song can start late, without count-in and notes before") {
    Song song(R"({"song": "Test", "bpm": 100, "notes": [{"sectionNotes": [[10349, 0, 0], [10350, 1, 0]]}]})");
    PlayState::startOnTime = 10000;
    const auto state = song.start();
    CHECK_FALSE(state->startTimer);
    // Notes less than 350 ms after the start are dropped: 10349 goes and 10350 stays. The one left
    // may be waiting or already on the screen, hence the sum of both lists.
    CHECK(state->unspawnNotes.size() + state->notes->get_length() == 1);
    // The start time is used up, so that the next song begins at its beginning.
    CHECK(PlayState::startOnTime == 0);
    CHECK(Conductor::songPosition == 9500);
}

TEST_CASE("speeds that no note can follow are kept, but change no note") {
    Song song(R"({"song": "Test", "bpm": 100, "speed": -3, "notes": [{"sectionNotes": [[0, 0, 600]]}]})");
    Band::noteSkin();
    const auto state = song.start();
    CHECK(state->songSpeed == 1);
    // Index 0 is the head and 1 its first piece. This is a piece from the middle of the hold,
    // whose height depends on the speed.
    const auto piece = state->unspawnNotes[2];
    const double height = piece->scale->y;
    state->set_songSpeed(0);
    CHECK(state->songSpeed == 0);
    CHECK(state->noteKillOffset == 350);
    state->set_songSpeed(2);
    // The height is twice that at speed 1, so the stop at 0 left no trace in it. The kill offset
    // follows the speed too: 350 / 2 = 175.
    CHECK(piece->scale->y == doctest::Approx(height * 2));
    CHECK(state->noteKillOffset == 175);
}

TEST_CASE("events load ahead and fire by time") {
    Song song(R"({"song": "Test", "bpm": 100, "player2": "one", "notes": [],
        "events": [[900, [["Kill Henchmen", "", ""]]], [700, [["Change Character", "dad", "other"]]]]})",
              {{"mods/data/test/events.json", R"({"song": {"events": [[800, [["shared", "", ""]]]]}})"}});
    const auto state = song.start();
    // The character of the event at 700 is there before the song gets that far.
    CHECK(state->dadMap.has("other"));
    CHECK(state->dadGroup->get_length() == 2);
    std::string order;
    for (const auto& event : state->eventNotes) order += event->get("event").toString() + " ";
    // Sorted by the time of firing: Kill Henchmen goes off 280 ms early, at 620 and not at 900,
    // and so comes before 700 and the shared event at 800.
    CHECK(order == "Kill Henchmen Change Character shared ");
    // An event added later is put in its place by time: 750 belongs between 700 and 800.
    state->makeEvent({750, List<List<Value>>{{"late", "", ""}}}, 0);
    CHECK(state->eventNotes[2]->get("event") == Value("late"));

    const auto script = make<vexillua::BriskoLua>(
        "fired = '' function onEvent(name) fired = fired .. name .. ' ' if name == 'late' then add() end end");
    // The callback adds to the queue while checkEventNote is emptying it. The new event is due at
    // 0, so it has to fire in the same call, straight after the one that added it.
    script->addLocalCallback("add", [state] { state->makeEvent({0, List<List<Value>>{{"more", "", ""}}}, 0); });
    Conductor::songPosition = 790;
    state->checkEventNote();
    CHECK(script->get("fired") == Value("Kill Henchmen Change Character late more "));
    // At 790 the shared event at 800 isn't due yet.
    CHECK(state->eventNotes.size() == 1);
}

TEST_CASE("a chart's only event may fire early, too") {
    Song song(R"({"song": "Test", "bpm": 100, "notes": [], "events": [[900, [["Kill Henchmen", "", ""]]]]})");
    // 900 - 280 = 620, although there is no second event to sort it against.
    CHECK(song.start()->eventNotes[0]->get("strumTime") == Value(620));
}

TEST_CASE("a script that ends its own cutscene doesn't call itself for ever") {
    // Each hook sets shown after the call that starts the scene. If that call comes straight back
    // to the countdown because there is nothing to show, the hook runs again with shown still
    // false and would start the scene once more, without end.
    const std::pair<const char*, const char*> scripts[] = {
        {"mods/scripts/cutscene.hx", R"(
            var shown = false;
            function onStartCountdown() {
                if (shown) return null;
                game.startVideo("intro");
                shown = true;
                return "##VEXILLUA_FUNCTIONSTOP";
            })"},
        {"mods/scripts/cutscene.lua", R"(
            local shown = false
            function onStartCountdown()
                if shown then return end
                startVideo('intro')
                shown = true
                return Function_Stop
            end)"},
        {"mods/scripts/cutscene.lua", R"(
            local shown = false
            function onStartCountdown()
                if shown then return end
                startDialogue('missing')
                shown = true
                return Function_Stop
            end)"},
    };
    for (const auto& [name, text] : scripts) {
        CAPTURE(text);
        Song song(R"({"song": "Test", "bpm": 100, "notes": []})", {{name, text}});
        const auto state = song.start();
        CHECK(state->startedCountdown);
        // Eight strums mean that the countdown was set up once, though it was asked for from
        // inside itself.
        CHECK(state->strumLineNotes->items.size() == 8);
    }
}

TEST_CASE("a week goes on to its next song and ends in the menu") {
    Song song(R"({"song": "First", "bpm": 100, "notes": []})",
              {{"assets/shared/data/second/second.json", R"({"song": {"song": "Second", "bpm": 100, "notes": []}})"}});
    PlayState::isStoryMode = true;
    // Second has a chart and Missing has none, so the week has to stop after its second song.
    PlayState::storyPlaylist = {"First", "Second", "Missing"};
    PlayState::campaignScore = 0;
    auto state = song.start();
    state->songScore = 300;
    state->ratingPercent = 0.5;
    state->finishSong();
    song.pass(0.02);
    CHECK(PlayState::instance != state);
    CHECK(PlayState::SONG.song() == "Second");
    CHECK(PlayState::campaignScore == 300);
    CHECK(Highscore::getScore("First", 1) == 300);

    PlayState::instance->finishSong();
    song.pass(1);
    // With no chart to go on to, the game leaves for the story menu and the play state is gone.
    CHECK_FALSE(PlayState::instance);
    CHECK(song.screen() == "states.StoryMenuState");
    // The flag is static and would outlast this song.
    PlayState::isStoryMode = false;
}

TEST_CASE("achievements that a song can earn") {
    Song song(R"({"song": "Test", "bpm": 100, "notes": []})");
    Achievements::load();
    const auto state = song.start();
    PlayState::storyWeek = 0;
    WeekData::weeksList = {"week1"};
    const auto& settings = ClientPrefs::data->gameplaySettings;
    const auto earned = [&](const char* name) {
        // Forgets what was unlocked before, so that each answer depends on the state as it is now.
        Achievements::achievementsUnlocked.clear();
        state->checkForAchievement({name});
        return Achievements::isUnlocked(name);
    };

    state->ratingPercent = 0.1;
    CHECK(earned("ur_bad"));
    CHECK_FALSE(earned("ur_good"));
    state->ratingPercent = 1;
    CHECK(earned("ur_good"));
    CHECK(earned("hype"));
    CHECK(earned("debugger"));
    // These are the lanes pressed during the song: two different ones earn it, a third loses it.
    state->keysPressed = {0, 3};
    CHECK(earned("two_keys"));
    state->keysPressed.push(1);
    CHECK_FALSE(earned("two_keys"));

    PlayState::isStoryMode = true;
    // The week counts as done when one song is left in the list. storyWeek 0 picks "week1" from
    // weeksList, which gives the achievement its name. With "Next" behind it the same song earns
    // nothing.
    PlayState::storyPlaylist = {"Test"};
    PlayState::storyDifficulty = 2;
    PlayState::campaignMisses = 0;
    CHECK(earned("week1_nomiss"));
    PlayState::storyPlaylist.push("Next");
    CHECK_FALSE(earned("week1_nomiss"));

    // "hype" was earned above with the same rating, so a refusal now comes from practice mode
    // alone. It is switched off again before the bot is tried for the same reason.
    settings.set("practice", true);
    CHECK_FALSE(earned("hype"));
    settings.set("practice", false);
    state->cpuControlled = true;
    CHECK_FALSE(earned("hype"));
}

TEST_CASE("the end waits for the note offset and charges for what wasn't played") {
    Song song(R"({"song": "Test", "bpm": 100, "notes": [{"mustHitSection": true,
        "sectionNotes": [[60000, 0, 0], [70000, 1, 0], [90000, 2, 0]]}]})");
    const auto state = song.start();
    // The count-in takes five beats of 600 ms, so the song has been running for about 100 ms.
    song.pass(3.1);
    ClientPrefs::data->noteOffset = 100;
    // Keeps the state from leaving for the menu, so that its health can still be read after the
    // end.
    state->transitioning = true;
    state->finishSong();
    // Half of the offset of 100 ms has passed here, and after the next step 150 ms have.
    song.pass(0.05);
    CHECK_FALSE(state->endingSong);
    song.pass(0.1);
    CHECK(state->endingSong);
    // All three notes are still far ahead when the song is ended, and health pays for them.
    CHECK(state->health == doctest::Approx(0.85));
}
