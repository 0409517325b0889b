#include "Song.hpp"
#include "objects/Note.hpp"

#include <doctest/doctest.h>

using backend::ClientPrefs;
using states::PlayState;

namespace {
// Plays frame by frame, but presses between the frames, at the very time of the music.
class Drummer {
public:
    Drummer(Song& song, double fps, double rate)
        : song(song)
        , frame(1 / fps)
        , rate(rate)
        , now(FlxG::sound->music->get_time()) {}

    void press(double time) {
        while (now + frame * 1000 * rate <= time) {
            listen(frame);
            FlxG::game->step(frame);
        }
        const double rest = (time - now) / 1000 / rate;
        listen(rest);
        song.key(FlxKey::A);
        song.key(FlxKey::A, false);
        listen(frame - rest);
        FlxG::game->step(frame);
    }

private:
    void listen(double seconds) {
        platform::mixer().advance(seconds);
        now += seconds * 1000 * rate;
    }

    Song& song;
    const double frame, rate;
    double now; // in the music, ms
};
} // namespace

TEST_CASE("a press is judged by what is heard as it arrives, whatever the frame rate and speed") {
    struct Case {
        double late; // real ms
        std::string rating;
    };
    const Case cases[] = {{0, "sick"},     {-44.9, "sick"},  {44.9, "sick"},  {-45.1, "good"}, {45.1, "good"},
                          {-89.9, "good"}, {89.9, "good"},   {-90.1, "bad"},  {90.1, "bad"},   {-134.9, "bad"},
                          {134.9, "bad"},  {-135.1, "shit"}, {135.1, "shit"}, {-165, "shit"},  {149, "shit"}};
    for (const double rate : {0.5, 1.0, 2.0}) {
        std::string notes;
        for (size_t i = 0; i < 2 * std::size(cases); ++i)
            notes += fmt::format("{}[{}, 0, 0]", i ? "," : "", 500 * rate * double(i + 1));
        Song song(R"({"song": "Test", "bpm": 100, "notes": [{"mustHitSection": true, "sectionNotes": [)" + notes +
                  "]}]}");
        song.record(40);
        ClientPrefs::data->gameplaySettings.set("songspeed", rate);
        const auto state = song.start();
        const List<Ref<objects::Note>> chart;
        for (const auto& note : state->unspawnNotes) chart.push(note);
        while (state->startingSong) song.pass(0.01);

        size_t next = 0;
        for (const double fps : {60, 240}) {
            Drummer drummer(song, fps, rate);
            for (const auto& [late, rating] : cases) {
                const auto note = chart[next++];
                drummer.press(note->strumTime + late * rate);
                CAPTURE(rate);
                CAPTURE(fps);
                CAPTURE(late);
                CHECK(note->rating == rating);
            }
        }
        CHECK(state->songMisses == 0);
        CHECK(state->songHits == int(next));
    }
}
