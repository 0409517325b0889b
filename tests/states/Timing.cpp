/*
 * Checks that hits, notes and voices follow the music that is heard and not the frames that happen
 * to be drawn. The mixer and the game are moved apart on purpose: advancing the mixer lets music
 * sound without a frame, and stepping the game lets a frame pass. Drummer uses this to press at
 * exact times between frames, and other tests use it to imitate slow frames. Times in charts and
 * in the music are in milliseconds of music, while frames are in real seconds, so the playback
 * rate stands between them.
 */
#include "Song.hpp"
#include "objects/Note.hpp"

#include <doctest/doctest.h>

using backend::ClientPrefs;
using states::PlayState;

namespace {
// Plays frame by frame, but presses between the frames, at the very time of the music.
class Drummer {
public:
    Drummer(Song& song, double fps, bool onPad, double rate)
        : song(song)
        , onPad(onPad)
        , frame(1 / fps)
        , rate(rate)
        , now(FlxG::sound->music->get_time()) {}

    // Takes a time in the music that must not lie before now. Whole frames run while they end by
    // then, and the remainder is heard without a frame. At 60 fps and rate 1, a press at 455.1 ms
    // counted from 0 comes after 27 frames, or 450 ms, and 5.1 ms more.
    void press(double time) {
        while (now + frame * 1000 * rate <= time) {
            listen(frame);
            FlxG::game->step(frame);
        }
        const double rest = (time - now) / 1000 / rate;
        listen(rest);
        for (const bool down : {true, false})
            onPad ? song.pad(FlxGamepadInputID::DPAD_LEFT, down) : song.key(FlxKey::A, down);
        // Hears the rest of the frame before stepping it, so that music and game have moved
        // equally far when press returns.
        listen(frame - rest);
        FlxG::game->step(frame);
    }

private:
    // Real seconds go to the mixer, but now counts music: at rate 2, a frame of 1/60 s adds 33.3
    // ms.
    void listen(double seconds) {
        platform::mixer().advance(seconds);
        now += seconds * 1000 * rate;
    }

    Song& song;
    const bool onPad;
    const double frame, rate;
    double now; // in the music, ms
};
} // namespace

TEST_CASE("a press is judged by what is heard as it arrives, whatever the frame rate and speed") {
    struct Case {
        double late; // real ms
        std::string rating;
    };
    // Pairs of values lie 0.1 ms to either side of 45, 90 and 135, where the rating changes.
    const Case cases[] = {{0, "sick"},     {-44.9, "sick"},  {44.9, "sick"},  {-45.1, "good"}, {45.1, "good"},
                          {-89.9, "good"}, {89.9, "good"},   {-90.1, "bad"},  {90.1, "bad"},   {-134.9, "bad"},
                          {134.9, "bad"},  {-135.1, "shit"}, {135.1, "shit"}, {-165, "shit"},  {149, "shit"}};
    for (const double rate : {0.5, 1.0, 2.0}) {
        std::string notes;
        // One note for each case in each of the three runs, 45 in all. Scaling by the rate keeps
        // them 500 real ms apart, so even a press 165 ms early is nearest to its own note. At rate
        // 2 the last one is at 45 s, within the 60 s of music.
        for (size_t i = 0; i < 3 * std::size(cases); ++i)
            notes += fmt::format("{}[{}, 0, 0]", i ? "," : "", 500 * rate * double(i + 1));
        Song song(R"({"song": "Test", "bpm": 100, "notes": [{"mustHitSection": true, "sectionNotes": [)" + notes +
                  "]}]}");
        song.record(60);
        ClientPrefs::data->gameplaySettings.set("songspeed", rate);
        const auto state = song.start();
        // The game takes notes out of unspawnNotes as they appear, so the test keeps its own list
        // to read their ratings later.
        const List<Ref<objects::Note>> chart;
        for (const auto& note : state->unspawnNotes) chart.push(note);
        while (state->startingSong) song.pass(0.01);

        size_t next = 0;
        for (const auto& [fps, onPad] : {std::pair(60, false), std::pair(240, false), std::pair(30, true)}) {
            Drummer drummer(song, fps, onPad, rate);
            for (const auto& [late, rating] : cases) {
                const auto note = chart[next++];
                // Lateness is in real time and has to be scaled: at rate 2, 44.9 ms are 89.8 ms of
                // music, and still "sick".
                drummer.press(note->strumTime + late * rate);
                CAPTURE(rate);
                CAPTURE(fps);
                CAPTURE(onPad);
                CAPTURE(late);
                CHECK(note->rating == rating);
            }
        }
        CHECK(state->songMisses == 0);
        CHECK(state->songHits == int(next));
    }
}

TEST_CASE("keys and pads take turns, and a press that waited for a slow frame isn't late") {
    Song song(R"({"song": "Test", "bpm": 100, "notes": [{"mustHitSection": true, "sectionNotes": [
        [500, 0, 0], [1000, 0, 0], [1500, 0, 0]]}]})");
    song.record(5);
    const auto state = song.start();
    const List<Ref<objects::Note>> chart;
    for (const auto& note : state->unspawnNotes) chart.push(note);
    while (state->startingSong) song.pass(0.01);
    Drummer(song, 60, true, 1).press(500);
    Drummer(song, 60, false, 1).press(1000);
    CHECK(chart[0]->wasGoodHit);
    CHECK(chart[1]->wasGoodHit);

    while (FlxG::sound->music->get_time() < 1480) song.pass(0.01);
    // The music goes from about 1480 to 1580 ms without a frame. The key has waited 80 ms, so it
    // was pressed near 1500, right on the note. Judged by the time it is handled, it would be 80
    // ms late and just "good".
    platform::mixer().advance(0.1); // this frame takes long
    FlxG::game->take({.kind = platform::InputEvent::Kind::KeyDown, .code = FlxKey::A, .waited = 0.08});
    state->onKeyPress(make<KeyboardEvent>("keyDown", FlxKey::A));
    CHECK(chart[2]->rating == "sick");
    song.key(FlxKey::A, false);

    FlxG::game->take({.kind = platform::InputEvent::Kind::PadRemoved});
    song.pass(0.02);
    CHECK_FALSE(*state->subState); // nobody played with it
    FlxG::game->take({.kind = platform::InputEvent::Kind::PadAdded});
    song.tap(FlxGamepadInputID::DPAD_LEFT);
    // The pad was used last this time, so losing it must pause the song.
    FlxG::game->take({.kind = platform::InputEvent::Kind::PadRemoved});
    song.pass(0.02);
    CHECK(state->paused);
}

TEST_CASE("notes find back to the music: softly when they are near it, at once when they are far off") {
    struct Case {
        double stopped; // ms of music that no frame saw
        double time;    // until notes and music are together, in seconds
    };
    for (const auto& [stopped, time] : {Case{15, 1.5}, Case{400, 0.2}}) {
        Song song(R"({"song": "Test", "bpm": 100, "notes": []})");
        song.record(10);
        const auto state = song.start();
        while (state->startingSong) song.pass(0.01);
        song.pass(1);
        const auto apart = [] { return std::abs(FlxG::sound->music->get_time() - backend::Conductor::songPosition); };
        CHECK(apart() < 1);
        platform::mixer().advance(stopped / 1000);
        double steadiest = 1e9, last = backend::Conductor::songPosition;
        for (double passed = 0; passed < time; passed += 1 / 60.0) {
            song.pass(1 / 60.0);
            // Keeps the smallest advance in any frame. A frame lasts 16.7 ms, so more than 14
            // means that the notes never stall or run backwards while they catch up.
            steadiest = std::min(steadiest, backend::Conductor::songPosition - last);
            last = backend::Conductor::songPosition;
        }
        CAPTURE(stopped);
        CHECK(apart() < 1);
        CHECK(steadiest > 14);
    }
}

TEST_CASE("a hold that nobody touches is one miss") {
    Song song(R"({"song": "Test", "bpm": 100, "notes": [{"mustHitSection": true, "sectionNotes": [[500, 0, 900]]}]})");
    song.record(4);
    const auto state = song.start();
    song.pass(6);
    CHECK(state->songMisses == 1);
}

TEST_CASE("voices stay with the music, whatever becomes of it") {
    Song song(R"({"song": "Test", "bpm": 100, "needsVoices": true, "notes": []})");
    song.record(30);
    SoundFolder::write("assets/songs/test/Voices-Player.ogg", 12 * platform::Mixer::rate);
    const auto state = song.start();
    while (state->startingSong) song.pass(0.01);
    song.pass(1);
    // These act on one song in turn, and what they change stays: from the second on, everything
    // runs at 1.5 times the speed.
    const std::pair<std::string, std::function<void()>> turns[] = {
        {"a voice falls behind", [&] { state->vocals->set_time(0); }},
        {"another speed", [&] { state->set_playbackRate(1.5); }},
        {"a pause",
         [&] {
             song.press({FlxKey::ENTER});
             song.pass(1);
             song.press({FlxKey::ENTER});
         }},
        {"back from where the voice has ended",
         [&] {
             // The voice lasts 12 s and the music 30, so at 13 s the voice has stopped, and going
             // back has to start it again.
             state->setSongTime(13'000);
             song.pass(1);
             CHECK(!state->vocals->get_playing());
             state->setSongTime(3000);
         }},
    };
    for (const auto& [turn, happens] : turns) {
        CAPTURE(turn);
        happens();
        song.pass(0.3);
        CHECK(state->vocals->get_playing());
        CHECK(std::abs(state->vocals->get_time() - FlxG::sound->music->get_time()) < 1);
    }
}
