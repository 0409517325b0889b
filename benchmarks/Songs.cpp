/*
 * Measures the start of a song and its frames while it plays. `Long` starts a game and puts a
 * generated chart into `PlayState::SONG`, from which each `start` makes a new `PlayState`. `step`
 * then moves the mixer and the game on by the same sixtieth of a second.
 */
#include "TestFolder.hpp"
#include "backend/Controls.hpp"
#include "backend/Difficulty.hpp"
#include "engine/screens/FlxGame.hpp"
#include "platform/Mixer.hpp"
#include "states/PlayState.hpp"

#include <benchmark/benchmark.h>

using namespace backend;
using states::PlayState;

namespace {
// A song with that many notes, 20 a second, in a game folder without pictures.
class Long : public TestFolder {
public:
    explicit Long(int count) {
        game->start();
        Controls::instance = make<Controls>();
        Difficulty::resetList();
        const List<Value> notes;
        for (int i = 0; i < count; ++i) notes.push(List<Value>{i * 50.0, i % 8, 0.0});
        const Ref<Record> section = new Record{{"mustHitSection", true}, {"sectionNotes", notes}};
        PlayState::SONG = ChartSong(
            new Record{{"song", "Long"}, {"bpm", 120.0}, {"speed", 2.5}, {"notes", List<Value>{Value(section)}}});
    }
    // The song is shared by the whole program, so it is emptied before the next benchmark sets its
    // own.
    ~Long() {
        PlayState::SONG = {};
        game->end();
    }
    Ref<PlayState> start() {
        // Without the transition, a single step of no time is enough to reach the new state.
        FlxTransitionableState::skipNextTransOut = true;
        FlxG::switchState(make<PlayState>());
        game->step(0);
        return PlayState::instance;
    }
    void step() {
        platform::mixer().advance(1 / 60.0); // the notes follow the music
        game->step(1 / 60.0);
    }

    Ref<FlxGame> game = make<FlxGame>(1280, 720, &classOf<FlxState>());
};

void starting(benchmark::State& state) {
    Long song(50000);
    for (auto _ : state) song.start();
}
BENCHMARK(starting)->Name("start of a song with 50,000 notes")->Unit(benchmark::kMillisecond);

void playing(benchmark::State& state) {
    Long song(int(state.range()));
    song.start()->cpuControlled = true;
    for (int frame = 0; frame < 300; ++frame) song.step(); // past the count-in
    for (auto _ : state) song.step();
}
// The 300 frames before and the 3000 measured ones make 55 seconds. Even 5000 notes last 250
// seconds, so the song doesn't end while it is measured.
BENCHMARK(playing)->Name("frame of a song")->Arg(5000)->Arg(50000)->Iterations(3000)->Unit(benchmark::kMicrosecond);
} // namespace
