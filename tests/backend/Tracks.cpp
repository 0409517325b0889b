/*
 * Checks which file a singer's voice is taken from, and that the tracks of a song start together.
 * The first test writes files of different lengths, so that a sound's length tells which file it
 * came from. The second runs real sounds through the mixer, with gaps and a track that is over
 * early.
 */
#include "backend/Tracks.hpp"

#include "Player.hpp"
#include "SoundFolder.hpp"

#include <doctest/doctest.h>

using namespace backend;

TEST_CASE("tracks: whose voice is in which file") {
    struct Case {
        std::vector<std::string> files; // the first one lasts a second, the next one two
        std::string ending;
        double own, opponents; // seconds
    };
    // In the second row the own voice is Voices-Player with 2 seconds and the other
    // Voices-Opponent with 3. With the ending "low", Voices-low serves both with its 4. Where that
    // file is missing, the own voice falls back to plain Voices, not to Voices-Player, and the
    // opponent has none.
    const Case cases[] = {{{"Voices"}, "", 1, 0},
                          {{"Voices", "Voices-Player", "Voices-Opponent"}, "", 2, 3},
                          {{"Voices", "Voices-Player", "Voices-Opponent", "Voices-low"}, "low", 4, 4},
                          {{"Voices", "Voices-Player", "Voices-Opponent"}, "low", 1, 0}};
    for (const auto& [files, ending, own, opponents] : cases) {
        CAPTURE(files.size());
        const Content content;
        std::filesystem::create_directories("assets/songs/test");
        for (size_t i = 0; i < files.size(); ++i)
            SoundFolder::write("assets/songs/test/" + files[i] + ".ogg", int(i + 1) * platform::Mixer::rate);
        // A missing voice counts as 0 seconds, which no written file has.
        const auto seconds = [](const Ref<Sound>& voice) { return voice ? voice->get_length() / 1000 : 0; };
        CHECK(seconds(Tracks::ownVoice("Test", ending)) == own);
        CHECK(seconds(Tracks::opponentVoice("Test", ending)) == opponents);
        // The cases share the same paths, so a sound kept from one case would answer in the next
        // with the wrong length.
        Paths::currentTrackedSounds.clear();
    }
}

TEST_CASE("tracks: they play together, whoever is missing or has ended") {
    const Player player = {{"assets/any", ""}};
    SoundFolder::write("assets/long.ogg", 10 * platform::Mixer::rate);
    SoundFolder::write("assets/short.ogg", platform::Mixer::rate);
    const auto track = [](const char* file) {
        const auto sound = make<FlxSound>();
        sound->loadEmbedded(Sound::fromFile(file));
        // Sounds in this list are updated by the game's step below.
        FlxG::sound->list->add(sound);
        return sound;
    };
    const auto first = track("assets/long.ogg"), voice = track("assets/long.ogg"), brief = track("assets/short.ogg");
    // The empty places stand for tracks a song doesn't have, and each call on the group has to
    // pass over them.
    const Tracks tracks{nullptr, first, voice, nullptr, brief};
    // Only the first is moved. play() has to bring the others to its time, and at 3 seconds the
    // one-second track is already over and must stay silent.
    first->set_time(3000);
    tracks.play();
    platform::mixer().advance(0.1);
    FlxG::game->step(0.1);
    CHECK(first->get_time() > 3000);
    CHECK(voice->get_time() == first->get_time());
    CHECK(!brief->get_playing());
    // Half a second lies within the short track again, so this time it plays along.
    tracks.set_time(500);
    tracks.play();
    platform::mixer().advance(0.1);
    CHECK(brief->get_playing());
}
