/*
 * Checks finished sound by measuring it: the pitch and timing of singers, the limiter, the
 * loudness meter, the Ogg writer and whole recordings. tune() builds notes without a score file,
 * level() and pitchOf() measure a stretch of a voice, and the last two cases write a small score
 * and record it with the real sound font. Tolerances given by epsilon are relative, so the room
 * they leave grows with the value expected.
 */
#include "Folder.hpp"
#include "ogg.hpp"
#include "recording.hpp"
#include "voice.hpp"
#include <algorithm>
#include <doctest/doctest.h>
#include <fstream>

namespace {

std::vector<Note> tune(std::initializer_list<int> keys, double length) {
    std::vector<Note> notes;
    for (int key : keys) {
        Note note{int(notes.size()) * 4, 4, key};
        // The first note starts at .2 seconds, which leaves room for the consonants that are sung
        // before the beat.
        note.start = .2 + notes.size() * length;
        note.duration = length;
        // Lanes go round 0 to 3, so that all four syllables of a singer are heard.
        note.lane = int(notes.size() % 4);
        notes.push_back(note);
    }
    return notes;
}

double level(const Mono& sound, double from, double to) {
    double power = 0;
    for (size_t i = samples(from); i < samples(to); i++) power += sound[i] * sound[i];
    // Root mean square, so stretches of different length can be compared.
    return std::sqrt(power / (samples(to) - samples(from)));
}

// The period at which the sound is most like itself, sought near the expected pitch.
double pitchOf(const Mono& sound, double from, double expected) {
    const size_t start = samples(from), window = samples(.1);
    // The negated sum of squared differences between the sound and itself one period later: 0
    // would be a perfect match. A period is rarely a whole number of samples, so position 100.25
    // is read as .75 of sample 100 and .25 of sample 101.
    auto likeness = [&](double period) {
        double sum = 0;
        for (size_t i = start; i < start + window; i++) {
            const double at = i + period, share = at - std::floor(at);
            const double later = sound[size_t(at)] * (1 - share) + sound[size_t(at) + 1] * share;
            sum -= (later - sound[i]) * (later - sound[i]);
        }
        return sum;
    };
    double best = 0, most = -1e9;
    for (double cents = -60; cents <= 60; cents += 1)
        if (const double found = likeness(rate / (expected * std::exp2(cents / 1200))); found > most)
            most = found, best = cents;
    // The answer is in cents away from the expected pitch, from -60 to 60.
    return best;
}

} // namespace

TEST_CASE("singers hit their notes: in pitch, and with the vowel on the beat") {
    for (const char* singer : {"hero", "smooth", "diva", "star", "courier"}) {
        CAPTURE(singer);
        const auto notes = tune({60, 64, 67, 64, 62, 69}, .5);
        const Mono voice = sing(notes, singer, samples(4));
        for (const Note& note : notes) {
            CAPTURE(note.key);
            // The vowel's full level, taken 30 to 80 ms in. Just before the beat the voice has to
            // be below .6 of it, just after it above half.
            const double full = level(voice, note.start + .03, note.start + .08);
            CHECK(level(voice, note.start - .012, note.start - .005) < full * .6);
            CHECK(level(voice, note.start + .005, note.start + .012) > full * .5);
            // Measured from 80 ms on, when scoop and glide have died away and vibrato hasn't
            // begun.
            CHECK(std::fabs(pitchOf(voice, note.start + .08, frequency(note.key))) <= 10);
        }
    }
}

TEST_CASE("a limited mix never clips, whichever stem is muted") {
    Stereo a(rate), b(rate);
    for (int i = 0; i < rate; i++) {
        a.left[i] = a.right[i] = float(.8 * std::sin(i * .03));
        // The second stem joins halfway, where the sum would reach 1.6, twice the ceiling.
        b.left[i] = b.right[i] = float(i > rate / 2 ? .8 * std::sin(i * .03) : 0);
    }
    limit({&a, &b}, .8);
    // The first stem alone, as if the other were muted; after mix() it holds both.
    CHECK(peak(a) <= .801);
    mix(a, b);
    CHECK(peak(a) <= .801);
    // A tenth of a second before the second stem enters, the first has to be as it was: the
    // limiter may not reach back that far.
    CHECK(a.left[samples(.4)] == doctest::Approx(.8 * std::sin(samples(.4) * .03)));
}

TEST_CASE("a full-scale tone measures as the standard says") {
    Stereo tone(rate * 3);
    for (size_t i = 0; i < tone.size(); i++) tone.left[i] = float(std::sin(tau * 997 * i / rate));
    // Only the left channel sounds. The tolerance comes to about .03 * (1 + 3.01) = .12.
    CHECK(loudness(tone) == doctest::Approx(-3.01).epsilon(.03));
}

TEST_CASE("the same sound makes the same file") {
    Stereo sound(rate / 2);
    for (size_t i = 0; i < sound.size(); i++) sound.left[i] = float(.3 * std::sin(i * .05));
    const Folder folder;
    std::string files[2];
    for (std::string& bytes : files) {
        const auto path = folder.path / "sound.ogg";
        writeOgg(path, sound);
        std::ifstream in(path, std::ios::binary);
        bytes.assign(std::istreambuf_iterator<char>(in), {});
    }
    // Two files that failed to be written would be equal as well, so this asks for a real Ogg
    // header first.
    CHECK(files[0].starts_with("OggS"));
    CHECK(files[0] == files[1]);
}

TEST_CASE("in a duet the player is heard best, and voices follow the volume of their bars part of the way") {
    Synth synth(SOUND_FONT);
    const Folder folder;
    const auto path = folder.path / "duet.txt";
    std::ofstream(path)
        << "song Duet; bpm 120; key C major; bar 16 4; sing opp smooth 60; sing you hero 60\n"
           "== A 3\nch C; vol 0 0 -6\n"
           "opp 1--------------- | 1--------------- | 1---------------\nyou | 5--------------- | 5---------------\n";
    const Recording duet = record(synth, readScore(path, {}));
    auto decibels = [](const Mono& voice, int bar) {
        // Bars last 2 seconds; the span from .8 to 1.7 leaves out the start and the end of the
        // note.
        return 20 * std::log10(level(voice, bar * 2 + .8, bar * 2 + 1.7));
    };
    const Mono &opponent = duet.opponent.left, &player = duet.player.left;
    // Bar 1 has the same volume as bar 0, but the player sings along, and that takes 4 dB from the
    // opponent.
    CHECK(decibels(opponent, 1) - decibels(opponent, 0) == doctest::Approx(-4).epsilon(.1));
    // Both bars are duets, so only the volume differs: of the 6 dB asked for, 4 reach the voice.
    CHECK(decibels(player, 2) - decibels(player, 1) == doctest::Approx(-4).epsilon(.1));
}

TEST_CASE("a loop lasts exactly its bars, at its loudness, and doesn't click") {
    Synth synth(SOUND_FONT);
    Score score;
    const Folder folder;
    const auto path = folder.path / "loop.txt";
    std::ofstream(path)
        << "song Loop; bpm 128; key C major; bar 16 4; loop; loud -17; part pn comp 0 60; part sq comp 80 64\n"
           "drum beat k:X... h:..x.; comp strum X---x---x---x---; comp hold x---------------\n"
           "== A 4\nch C F G C; dr beat; pn strum; sq hold\n";
    const Recording loop = record(synth, readScore(path, {}));
    // Four bars of 4 beats at 128 a minute: 16 * 60 / 128 = 7.5 seconds, with no tail after them.
    CHECK(loop.band.size() == samples(16 * 60 / 128.));
    CHECK(loudness(loop.band) == doctest::Approx(-17).epsilon(.02));
    const Mono& sound = loop.band.left;
    // The end runs into the beginning when it repeats, so a jump between last and first sample
    // would click.
    CHECK(std::fabs(sound.front() - sound.back()) < .02);
}
