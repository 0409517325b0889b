/*
 * Runs short songs under small scripts or with dialogs laid over them, and checks the state the
 * game ends up in. Scripted writes a script and the chart as files, gives the song music, starts
 * it and keeps the state, so that a song can still be examined after the game has left it. Some
 * scripts wait for a Lua global that the test sets at a chosen song time, which brings the
 * script's action and a key press together. The tests step the frames themselves, so playTo or
 * pass comes before a check that needs time to have gone by.
 */
#include "cutscenes/DialogueBoxVexil.hpp"
#include "engine/screens/FlxCamera.hpp"
#include "engine/values/FlxColor.hpp"
#include "objects/Note.hpp"
#include "states/Song.hpp"
#include "substates/GameOverSubstate.hpp"
#include "vexillua/CustomSubstate.hpp"

#include <doctest/doctest.h>

using backend::Conductor;
using states::PlayState;

// Songs go on, and end where they should, whatever a script does in the midst of them.

namespace {
// Four notes for the player, in lanes 0 to 3. The dialogue test relies on their times: it stops at
// 500 ms, before the first, and later hits the last at 5500.
constexpr const char* chart = R"({"song": "Test", "bpm": 120, "notes": [
    {"mustHitSection": true, "sectionNotes": [[1000, 0, 0], [1500, 1, 0], [3000, 2, 0], [5500, 3, 0]]}]})";

// A song of ten seconds with that Lua script.
struct Scripted : Song {
    // The chart is needed twice: the base parses it into PlayState::SONG for the first start, and
    // the file serves scripts that load 'test' by name. The strings behind c_str() are temporaries
    // that live until the base is built.
    explicit Scripted(const std::string& script)
        : Song(chart, {{"assets/shared/data/test/script.lua", script.c_str()},
                       {"assets/shared/data/test/test.json", ("{\"song\": " + std::string(chart) + "}").c_str()}}) {
        record(10);
        state = start();
    }
    // Overshoots by up to about a frame, and doesn't return while something holds the song clock
    // below the time.
    void playTo(double time) {
        while (Conductor::songPosition < time) pass(1 / 60.0);
    }
    Ref<PlayState> state;
};
} // namespace

TEST_CASE("a song that a script leaves answers neither pause nor death, and doesn't disturb the menu's music") {
    const std::pair<const char*, const char*> ways[] = {{"exitSong()", "states.FreeplayState"},
                                                        {"exitSong(true)", "states.FreeplayState"},
                                                        {"restartSong()", "states.PlayState"},
                                                        {"loadSong('test', 1)", "states.PlayState"},
                                                        {"endSong()", "states.FreeplayState"}};
    for (const auto& [way, destination] : ways)
        for (const char* trouble : {"", "setHealth(0)"}) {
            CAPTURE(way);
            CAPTURE(trouble);
            // An unset Lua global is nil, so the block sleeps until the test sets leave, and
            // clearing it first makes it run once. The trouble stands on both sides of the way
            // out, so health drops before leaving and again after it. The song that onDestroy asks
            // for must not replace the destination.
            Scripted song(std::string("function onUpdate() if leave then leave = false ") + trouble + " " + way + " " +
                          trouble + " end end function onDestroy() loadSong('test', 1) end");
            song.playTo(500);
            const auto left = song.state;
            left->setOnLuas("leave", true);
            song.press({FlxKey::ENTER});
            song.pass(1.5);
            // After restartSong and loadSong the screen has the same name as before, so it takes
            // the changed instance to prove that the old song was left.
            CHECK(PlayState::instance != left);
            CHECK(song.screen() == destination);
            CHECK(!left->isDead);
            if (song.screen() == "states.FreeplayState") CHECK(FlxG::sound->music->volume == 1);
        }
}

TEST_CASE("who dies can't pause any more") {
    Scripted song(
        "function onUpdate() if die then die = false setHealth(0) runHaxeCode('game.doDeathCheck()') end end");
    song.playTo(500);
    song.state->setOnLuas("die", true);
    song.press({FlxKey::ENTER});
    CHECK((*song.state->subState).as<substates::GameOverSubstate>());
}

TEST_CASE("a script may leave the song instead of its pause or end") {
    for (const std::string hook : {"onPause", "onGameOver"}) {
        CAPTURE(hook);
        Scripted song("function " + hook + "() exitSong() end");
        song.playTo(500);
        if (hook == "onGameOver") song.state->set_health(0);
        song.press({FlxKey::ENTER});
        song.pass(1.5);
        CHECK(song.screen() == "states.FreeplayState");
        CHECK(FlxG::sound->music->get_playing());
    }
}

TEST_CASE("a dialogue in the midst of a song gives the notes back, and costs none") {
    Scripted song("");
    song.playTo(500);
    const auto line = json::parse(R"({"dialogue": [{"text": "Hi", "speed": 0}]})").to<Ref<Record>>();
    song.state->startDialogue(line, "other");
    // From 500 ms, two seconds of running song would pass the notes at 1000 and 1500, so zero
    // misses below shows that the clock stood still.
    song.pass(2);
    for (int press = 0; press < 2; ++press) song.press({FlxKey::ENTER});
    song.pass(1.5);
    CHECK(!song.state->vexilDialogue);
    CHECK(!song.state->paused);
    CHECK(song.state->songMisses == 0);
    CHECK(FlxG::sound->music->volume == 1);
    CHECK(std::abs(FlxG::sound->music->get_time() - Conductor::songPosition) < 1);
    song.playTo(5500);
    song.key(FlxKey::D);
    CHECK(song.state->songHits == 1);
}

TEST_CASE("a dialog that a script opens before the song waits below the wipe and holds the song") {
    for (const char* hook : {"onCreate", "onStartCountdown"}) {
        CAPTURE(hook);
        Song song(chart, {{"assets/shared/data/test/script.lua",
                           (std::string("function ") + hook +
                            "() if not asked then asked = true "
                            "openCustomSubstate('ask', true) return Function_Stop end end")
                               .c_str()}});
        song.record(10);
        // start() isn't used here because it skips the transition, and the dialog has to meet the
        // wipe.
        FlxG::switchState(make<PlayState>());
        song.pass(3);
        const auto state = PlayState::instance;
        CHECK((*state->subState).as<vexillua::CustomSubstate>());
        CHECK(state->paused);
        CHECK(state->startingSong);
        CHECK(!state->countdownReady);
        vexillua::CustomSubstate::closeCustomSubstate();
        // Function_Stop may have kept the countdown from starting. Since the script has set asked
        // by now, a second attempt gets through.
        if (!state->startedCountdown) state->startCountdown();
        song.pass(3);
        CHECK(!state->paused);
        CHECK(!state->startingSong);
    }
}

TEST_CASE("a pausing dialog may replace another") {
    Scripted song("");
    song.playTo(500);
    for (const char* name : {"first", "second"}) {
        vexillua::CustomSubstate::openCustomSubstate(name, true);
        song.pass(0.1);
    }
    vexillua::CustomSubstate::closeCustomSubstate();
    song.pass(0.1);
    CHECK(song.state->persistentUpdate);
}

TEST_CASE("notes that a script adds while one appears wait for the next frame") {
    for (const char* add : {"game.unspawnNotes.insert(0, note)",
                            "game.unspawnNotes.push(new objects.Note(note.strumTime, note.noteData))"}) {
        CAPTURE(add);
        // Each note that appears queues another, so if added ones were taken in the same frame,
        // the spawning would feed itself without end.
        Song song(chart, {{"assets/shared/data/test/script.hx",
                           ("function onSpawnNote(note) " + std::string(add) + ";").c_str()}});
        const auto state = song.start();
        song.pass(0.1);
        CHECK(state->notes->items.size() < 20);
        CHECK(!state->unspawnNotes.empty());
    }
}

TEST_CASE("a song without music ends once") {
    Song song(R"({"song": "Test", "bpm": 120, "notes": []})");
    const auto state = song.start();
    int ends = 0;
    state->endCallback = [&] { ++ends; };
    song.pass(5);
    CHECK(ends == 1);
}

TEST_CASE("back over a change of tempo the clock beats as before it") {
    Song song(R"({"song": "Test", "bpm": 120, "notes": [{"sectionNotes": []}, {"changeBPM": true, "bpm": 240},
                                                       {"sectionNotes": []}, {"sectionNotes": []}]})");
    song.record(10);
    const auto state = song.start();
    while (Conductor::songPosition < 2500) song.pass(0.02);
    CHECK(Conductor::bpm == 240);
    state->setSongTime(600);
    CHECK(Conductor::bpm == 120);
    // At 120 a beat lasts 500 ms, so 600 + 500 = 1100 ms lies in beat 2. At 2500 ms the count was
    // 6, four beats of 500 and two of 250, and lastBeatHit has to come down from there as well.
    song.pass(0.5);
    CHECK(state->curBeat == 2);
    CHECK(state->lastBeatHit == 2);
}
