#include "backend/Conductor.hpp"
#include "core/Files.hpp"
#include "engine/screens/FlxGame.hpp"
#include "objects/Note.hpp"
#include "objects/StrumNote.hpp"
#include "platform/Gpu.hpp"

#include <benchmark/benchmark.h>
#include <filesystem>
#include <fmt/format.h>

using backend::Conductor;
using objects::Note;
using objects::StrumNote;

namespace {
const std::string folder = "/tmp/tempovia-benchmark";

// An atlas with the names of the usual one.
void writeSkin() {
    std::string atlas = "<TextureAtlas imagePath=\"NOTE_assets.png\">\n";
    int x = 0;
    const auto frame = [&](const std::string& name) {
        atlas += fmt::format("<SubTexture name=\"{}0000\" x=\"{}\" y=\"0\" width=\"150\" height=\"150\"/>\n", name, x);
        x += 150;
    };
    for (const char* color : {"purple", "blue", "green", "red"})
        for (const char* part : {"", " hold piece", " hold end"}) frame(std::string(color) + part);
    for (const char* way : {"left", "down", "up", "right"})
        for (const char* pose : {" press", " confirm"}) frame(std::string(way) + pose);
    for (const char* arrow : {"arrowLEFT", "arrowDOWN", "arrowUP", "arrowRIGHT"}) frame(arrow);
    const std::string file = "assets/shared/images/noteSkins/NOTE_assets";
    files::write(file + ".xml", atlas + "</TextureAtlas>");
    platform::Picture(x, 150, 0xFFFFFFFF).savePng(file + ".png");
}

struct Song {
    platform::Window window{{.offscreen = true}};
    platform::Gpu gpu{window};
    Ref<FlxGame> game = make<FlxGame>(1280, 720, &classOf<FlxState>());
    std::vector<Ref<Note>> notes;
    const std::filesystem::path before = std::filesystem::current_path();

    Song() {
        std::filesystem::create_directories(folder);
        std::filesystem::current_path(folder);
        writeSkin();
        game->start();
    }
    ~Song() {
        destroyNotes();
        game->destroy();
        std::filesystem::current_path(before);
        std::filesystem::remove_all(folder);
    }
    // Every fifth is held for four steps.
    void fill(int count) {
        Ref<Note> last;
        for (int i = 0; i < count; ++i) {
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
    Conductor::songPosition = 0;
}
BENCHMARK(playing)->Name("a frame of 40 notes")->Unit(benchmark::kMicrosecond);
} // namespace
