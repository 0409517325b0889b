/*
 * Measures how long it takes to make many notes and to move a few of them through a frame. Both
 * benchmarks fill a `Song`, which owns an offscreen window, the graphics device on it and the
 * notes.
 */
#include "objects/Band.hpp"
#include "objects/StrumNote.hpp"
#include "platform/Gpu.hpp"

#include <benchmark/benchmark.h>

using backend::Conductor;
using objects::Note;
using objects::StrumNote;

namespace {
// The order of the members matters: `gpu` is built on `window`, and the destructor destroys the
// notes while both still exist.
struct Song {
    platform::Window window{{.offscreen = true}};
    platform::Gpu gpu{window};
    Band band;
    std::vector<Ref<Note>> notes;

    Song() { Band::noteSkin("noteSkins/NOTE_assets", 150); }
    ~Song() { destroyNotes(); }
    // Every fifth is held for four steps.
    void fill(int count) {
        Ref<Note> last;
        for (int i = 0; i < count; ++i) {
            // Notes come in groups of five, a head and four held pieces, each linked to the one
            // before. Number 7 is at 350 ms in lane 1 and held.
            const bool held = i % 5 != 0;
            last = make<Note>(i * 50.0, i / 5 % 4, last, held);
            last->mustPress = i % 2;
            last->set_noteType("");
            notes.push_back(last);
        }
    }
    void destroyNotes() {
        for (const auto& note : notes) note->destroy();
        notes.clear();
    }
};

void loading(benchmark::State& state) {
    Song song;
    for (auto _ : state) {
        song.fill(50000);
        // Destroying the notes is left out of the time, and the next round starts with an empty
        // list.
        state.PauseTiming();
        song.destroyNotes();
        state.ResumeTiming();
    }
}
BENCHMARK(loading)->Name("50,000 notes made")->Unit(benchmark::kMillisecond);

void playing(benchmark::State& state) {
    Song song;
    song.fill(40);
    Conductor::safeZoneOffset = 166;
    const auto strum = make<StrumNote>(42, 50, 0, 1);
    for (auto _ : state) {
        Conductor::songPosition += 0.01;
        for (const auto& note : song.notes) {
            note->update(1 / 60.0);
            note->followStrumNote(strum, 0, 2.5);
            note->clipToStrumNote(strum);
        }
    }
    // The position is static, so it would otherwise carry over into whatever runs next.
    Conductor::songPosition = 0;
}
BENCHMARK(playing)->Name("a frame of 40 notes")->Unit(benchmark::kMicrosecond);
} // namespace
