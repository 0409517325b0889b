/*
 * Plays a song with random input to look for crashes and leaks. One seeded generator supplies both
 * the next action and the length of the next frame, so a seed stands for a whole run of 1500
 * steps. A step acts first, then moves sound and game on by the same time. Because an action may
 * replace the play state, it is looked up anew for every action. Each seed is played twice, and
 * the count of live objects must be the same after both runs.
 */
#include "Song.hpp"
#include "engine/time/FlxTimer.hpp"
#include "objects/Band.hpp"
#include "objects/Note.hpp"

#include <doctest/doctest.h>
#include <random>

using states::PlayState;

namespace {
// Presses, pauses, dies and fires events without any sense, but the same way each time.
class Monkey {
public:
    Monkey(Song& song, unsigned seed)
        : song(song)
        , dice(seed) {}

    void act() {
        const auto state = PlayState::instance;
        if (!state || *FlxG::state != state) { // it found the way to another screen
            song.start();
            return;
        }
        // Cases 0 to 7 take 8 of 40 draws, so about four in five actions are key strokes, and the
        // rest come up about 37 times each in 1500 steps.
        switch (below(40)) {
        case 0:
            return state->triggerEvent(any(events), any(values), any(values), 0.0);
        case 1:
            return void(state->set_health(below(4) * 0.7));
        case 2:
            return void(state->set_songSpeed(below(5) - 1));
        case 3:
            return void(state->set_playbackRate(below(4) * 0.5));
        case 4:
            return void(state->cpuControlled = below(4) == 0);
        case 5:
            // A second draw makes this rare: 1 in 40 times 1 in 8 is 1 in 320, about five times a
            // run. A draw other than 0 ends the || early, and the comma gives it a right side that
            // has a value.
            return void(below(8) || (state->finishSong(), 0));
        case 6:
            return void(below(8) || (FlxG::resetState(), 0));
        case 7:
            return state->setSongTime(below(8000));
        default:
            return song.key(any(keys), below(2));
        }
    }
    // 49 of 50 frames last 0 to 29 ms, so frames without any time occur. The other one is a hitch
    // of 0.7 s.
    double frame() { return below(50) ? below(30) / 1000.0 : 0.7; }

private:
    unsigned below(unsigned limit) { return unsigned(dice() % limit); }
    // The list must not be empty, as below(0) would divide by zero.
    template <class T> T any(const std::vector<T>& things) { return things[below(unsigned(things.size()))]; }

    Song& song;
    std::mt19937 dice;
    // Keys that stand here twice are drawn twice as often: A has 2 chances in 16, ENTER has 1.
    const std::vector<int> keys = {
        FlxKey::A, FlxKey::S, FlxKey::W, FlxKey::D, FlxKey::LEFT, FlxKey::DOWN,  FlxKey::UP,     FlxKey::RIGHT,
        FlxKey::A, FlxKey::S, FlxKey::W, FlxKey::D, FlxKey::DOWN, FlxKey::ENTER, FlxKey::ESCAPE, FlxKey::SPACE};
    const std::vector<std::string> events = {
        "Hey!",         "Set GF Speed",       "Add Camera Zoom",  "Play Animation",      "Camera Follow Pos",
        "Screen Shake", "Alt Idle Animation", "Change Character", "Change Scroll Speed", "Set Property",
        "Play Sound",   "Dadbattle Spotlight"};
    const std::vector<std::string> values = {"",
                                             "0",
                                             "1",
                                             "2",
                                             "3",
                                             "-1",
                                             "0.5",
                                             "1e9",
                                             "0.2, 0.05",
                                             "bf",
                                             "x",
                                             "other",
                                             "gf",
                                             "dad",
                                             "idle",
                                             "nan",
                                             "combo",
                                             "boyfriend.x",
                                             "healthBar.alpha",
                                             "notes.members.0.alpha",
                                             "«",
                                             "dad.visible",
                                             "true"};
};
} // namespace

TEST_CASE("nothing that a player can do breaks a song or leaves anything behind") {
    const auto play = [](unsigned seed) {
        Song song(R"({"song": "Test", "bpm": 180, "speed": 2, "needsVoices": true, "notes": [
            {"mustHitSection": true, "sectionNotes": [[100, 0, 600], [100, 0, 600], [300, 1, 0], [300, 5, 300],
                [600, 2, 0, "Hurt Note"], [700, 3, 400, "Hurt Note"], [900, 0, 0, "Hey!"]]},
            {"mustHitSection": false, "changeBPM": true, "bpm": 90, "sectionNotes": [[1400, 0, 500], [1500, 4, 0],
                [1900, 6, 800], [2100, 7, 0, "GF Sing"]]},
            {"mustHitSection": true, "gfSection": true, "sectionNotes": [[4000, 0, 3000], [4200, 1, 0], [6000, 2, 0]]}],
            "events": [[1000, [["Change Character", "dad", "other"], ["Dadbattle Spotlight", "1", ""]]],
                [3000, [["Change Scroll Speed", "2", "1"]]]]})");
        song.record(8);
        Band::noteSkin();
        backend::ClientPrefs::data->ghostTapping = seed % 2;
        // Seed 1 taps freely and scrolls up, seed 2 does neither ghost tapping nor downscroll, and
        // seed 3 has all three settings on.
        backend::ClientPrefs::data->downScroll = backend::ClientPrefs::data->guitarHeroSustains = seed % 3 == 0;
        song.start();
        Monkey monkey(song, seed);
        for (int i = 0; i < 1500; ++i) {
            monkey.act();
            const double frame = monkey.frame();
            platform::mixer().advance(frame);
            FlxG::game->step(frame);
        }
        song.pass(2); // a wipe holds the screen that follows
    };
    // What static fields still hold depends on where a run ended, so each is compared with itself.
    for (const unsigned seed : {1, 2, 3}) {
        CAPTURE(seed);
        play(seed);
        // Counted once play has returned and its song is gone, so what remains is what outlives a
        // run.
        const int before = Object::alive;
        play(seed);
        CHECK(Object::alive == before);
    }
}
