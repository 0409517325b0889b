/*
 * Measures the mixer with three long compressed tracks: until they begin, through to their ends,
 * and for one second at another pitch. `Tracks` writes the files when it is made and removes them
 * when it goes. Its `play` loads each file into a voice on the given mixer and starts it.
 */
#include "platform/Mixer.hpp"

#include <benchmark/benchmark.h>
#include <cmath>
#include <filesystem>
#include <sndfile.hh>

using platform::Mixer;
using platform::Recording;
using platform::Voice;

namespace {
// Three stereo tracks of three minutes, as a song has them.
class Tracks {
public:
    Tracks() {
        std::vector<float> second(2 * Mixer::rate);
        for (const std::string& file : files) {
            SndfileHandle track(file, SFM_WRITE, SF_FORMAT_OGG | SF_FORMAT_VORBIS, 2, Mixer::rate);
            for (int i = 0; i < int(second.size()); ++i)
                second[i] = float(0.3 * std::sin(i * 0.03) + 0.1 * std::sin(i * i * 1e-5));
            for (int i = 0; i < 180; ++i) track.write(second.data(), sf_count_t(second.size()));
        }
    }
    ~Tracks() {
        for (const std::string& file : files) std::filesystem::remove(file);
    }
    // The voices are made on `mixer`, so callers declare the mixer first; the voices then go
    // before it does.
    std::vector<std::unique_ptr<Voice>> play(Mixer& mixer) const {
        std::vector<std::unique_ptr<Voice>> voices;
        for (const std::string& file : files) {
            voices.push_back(std::make_unique<Voice>(mixer, Recording::load(file)));
            voices.back()->play();
        }
        return voices;
    }

private:
    const std::string files[3] = {"benchmark-music.ogg", "benchmark-player.ogg", "benchmark-opponent.ogg"};
};

void start(benchmark::State& state) {
    const Tracks tracks;
    for (auto _ : state) {
        Mixer mixer;
        const auto voices = tracks.play(mixer);
        mixer.advance(0.01);
    }
}
// Wall-clock time counts here, because work on other threads wouldn't show in the processor time
// of the main thread.
BENCHMARK(start)->Name("three 3-minute tracks until they sound")->Unit(benchmark::kMillisecond)->UseRealTime();

void decode(benchmark::State& state) {
    const Tracks tracks;
    for (auto _ : state) {
        Mixer mixer;
        const auto voices = tracks.play(mixer);
        // As long as the tracks themselves, so each is needed to its end.
        mixer.advance(180);
    }
}
BENCHMARK(decode)->Name("the same, decoded to their ends")->Unit(benchmark::kMillisecond)->UseRealTime();

void mix(benchmark::State& state) {
    const Tracks tracks;
    Mixer mixer;
    const auto voices = tracks.play(mixer);
    for (const auto& voice : voices) voice->setPitch(1.25);
    mixer.advance(100);
    std::vector<float> heard;
    for (auto _ : state) {
        // `clear` keeps the memory, so later rounds needn't allocate it again.
        heard.clear();
        // Back to the beginning in each round, so that every round mixes the same second and the
        // tracks never run out.
        for (const auto& voice : voices) voice->playFrom(0);
        mixer.advance(1, &heard);
    }
}
BENCHMARK(mix)->Name("a second of them at another pitch")->Unit(benchmark::kMillisecond);
} // namespace
