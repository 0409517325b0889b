#include "TestFolder.hpp"
#include "backend/Controls.hpp"
#include "backend/Difficulty.hpp"
#include "engine/screens/FlxGame.hpp"
#include "engine/sound/FlxSound.hpp"
#include "engine/values/FlxSave.hpp"
#include "platform/Machine.hpp"
#include "platform/Mixer.hpp"
#include "states/PlayState.hpp"
#include "states/editors/ChartingState.hpp"

#include <benchmark/benchmark.h>
#include <sndfile.hh>

using namespace backend;
using states::editors::ChartingState;

namespace {
// The chart editor with 10,000 notes, 20 tempos and five minutes of music. Pictures are there if it runs beside
// `game/`.
class Desk : public TestFolder {
public:
    // The default path is made absolute by the caller, before the `TestFolder` base is
    // constructed, so it refers to the directory that was current until then.
    explicit Desk(const std::filesystem::path& assets = std::filesystem::absolute("game/assets")) {
        if (std::filesystem::exists(assets)) std::filesystem::create_directory_symlink(assets, "assets");
        std::filesystem::create_directories("mods/songs/long");
        record();
        auto machine = std::make_unique<platform::StandInMachine>();
        machine->folder = "home";
        platform::Machine::replace(std::move(machine));
        game->start();
        FlxG::save->bind("benchmark", "");
        Controls::instance = make<Controls>();
        Difficulty::resetList();
        states::PlayState::SONG = chart();
        FlxTransitionableState::skipNextTransOut = true;
        FlxG::switchState(make<ChartingState>());
        // A step of no time carries out the requested switch, so that the cast below finds the
        // editor.
        game->step(0);
        editor = (*FlxG::state).as<ChartingState>();
    }
    ~Desk() {
        states::PlayState::SONG = {};
        game->end();
        platform::Machine::replace(nullptr);
    }

    Ref<FlxGame> game = make<FlxGame>(1280, 720, &classOf<FlxState>());
    Ref<ChartingState> editor;

private:
    static void record() {
        std::vector<short> second(2 * platform::Mixer::rate);
        for (size_t i = 0; i < second.size(); ++i) second[i] = short(i * i);
        SndfileHandle track("mods/songs/long/Inst.ogg", SFM_WRITE, SF_FORMAT_WAV | SF_FORMAT_PCM_16, 2,
                            platform::Mixer::rate);
        // `write` counts single samples, not stereo pairs, so each call adds one second.
        for (int i = 0; i < 300; ++i) track.write(second.data(), sf_count_t(second.size()));
    }
    static ChartSong chart() {
        const List<Value> sections;
        double time = 0, tempo = 120;
        for (int i = 0; i < 160; ++i) {
            if (i % 8 == 0) tempo = 120 + i / 8;
            const List<Value> notes;
            // At tempo 120 notes are 60000 / 120 / 16 = 31.25 ms apart, so the last begins at
            // 1937.5 ms, inside the section's 2000 ms. 160 sections of 63 make 10,080 notes.
            for (int note = 0; note < 63; ++note)
                notes.push(List<Value>{time + note * 60000 / tempo / 16, note % 8, note % 16 ? 0.0 : 100.0});
            const Ref<Record> section =
                new Record{{"sectionNotes", notes}, {"sectionBeats", 4}, {"changeBPM", i % 8 == 0}, {"bpm", tempo}};
            sections.push(section);
            time += 4 * 60000 / tempo;
        }
        return ChartSong(new Record{{"song", "Long"}, {"bpm", 120.0}, {"notes", sections}});
    }
};

void turning(benchmark::State& state) {
    Desk desk;
    FlxG::save->data->set("chart_waveformInst", state.range() != 0);
    int section = 0;
    // Runs through 1 to 149, then 0 and on, which stays within the 160 sections of the chart.
    for (auto _ : state) desk.editor->changeSection(++section % 150);
}
BENCHMARK(turning)
    ->Name("another section of 10,000 notes, without and with a waveform")
    ->Arg(0)
    ->Arg(1)
    ->Unit(benchmark::kMillisecond);

void frame(benchmark::State& state) {
    Desk desk;
    FlxG::sound->music->play();
    for (auto _ : state) {
        platform::mixer().advance(1 / 60.0);
        desk.game->step(1 / 60.0);
    }
}
// 3000 frames of 1/60 second take 50 seconds of the five minutes of music.
BENCHMARK(frame)->Name("a frame of the chart editor with music")->Iterations(3000)->Unit(benchmark::kMillisecond);

void saving(benchmark::State& state) {
    Desk desk;
    for (auto _ : state) desk.editor->autosaveSong();
}
BENCHMARK(saving)->Name("10,000 notes saved")->Unit(benchmark::kMillisecond);
} // namespace
