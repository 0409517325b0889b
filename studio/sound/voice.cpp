/*
 * Sings notes and speaks words by modelling a voice. Mouth turns syllables into a row of poses in
 * rising time; Throat walks along them in short hops, blends neighbouring poses and adds up
 * harmonics, breath and friction noise. The pitch comes from a function that Throat asks in rising
 * time, since both Pitch and the one in say() only move forward through their notes or words.
 * colour() then works on the finished voice. sing() and say() run these in that order and differ
 * in how they time syllables and choose pitch.
 */
#include "voice.hpp"
#include "random.hpp"
#include <algorithm>
#include <complex>
#include <fmt/format.h>
#include <functional>
#include <stdexcept>

namespace {

// What throat and mouth do at one moment; between two they move in straight lines.
struct Pose {
    double time;
    // The first three are amounts, 0 for silence. A noiseFrequency of 0 leaves the friction filter
    // tuned as it was.
    double voiced = 0, breath = 0, noise = 0, noiseFrequency = 0;
    Formants formants{};
};

Pose between(const Pose& a, const Pose& b, double time) {
    // Between poses at .10 and .14, time .11 gives .25. The clamp holds the pose outside that
    // span, and the small divisor stands in when both are the same pose, as after the last one.
    const double share = std::clamp((time - a.time) / std::max(1e-6, b.time - a.time), 0.0, 1.0);
    auto blend = [&](double from, double to) { return from + (to - from) * share; };
    // The noise frequency is not blended but taken from the earlier pose, so friction changes its
    // place at a pose and doesn't sweep.
    Pose pose{time, blend(a.voiced, b.voiced), blend(a.breath, b.breath), blend(a.noise, b.noise), a.noiseFrequency,
              {}};
    for (int i = 0; i < 4; i++) pose.formants[i] = blend(a.formants[i], b.formants[i]);
    return pose;
}

size_t vowelIn(std::string_view word) {
    const size_t at = std::ranges::find_if(word, isVowel) - word.begin();
    if (at == word.size()) throw std::invalid_argument(fmt::format("'{}' has no vowel", word));
    return at;
}

class Mouth {
public:
    explicit Mouth(double tract)
        : tract(tract) {}
    std::vector<Pose> poses;

    // The vowel starts at that time; what stands before it gets as much room as there is.
    void syllable(std::string_view word, double time, double length, double level, double room) {
        const size_t first = vowelIn(word);
        const Formants open = stretched(vowel(word[first]));
        this->level = level;
        double before = 0;
        for (char sound : word.substr(0, first)) before += consonant(sound).length;
        // Consonants that want .12 seconds but have .06 are played at half length. They start
        // early enough to end where the vowel begins.
        const double squeeze = before > room ? room / before : 1;
        double now = time - before * squeeze;
        pose(now - .002, {.formants = open}); // silence until here, or the voice fades in all through the rest
        Formants mouth = open;
        double slide = .03;
        for (char sound : word.substr(0, first)) {
            mouth = shape(consonant(sound), open);
            // The last consonant before the vowel decides how long the mouth takes to open, at
            // most half the note.
            slide = std::min(consonant(sound).slide, length / 2);
            now = opening(consonant(sound), now, consonant(sound).length * squeeze, mouth);
        }
        // With a slide of .03 this is .35, so the mouth is already 65% open when the vowel starts.
        // Without a consonant the mouth equals the open one and nothing changes.
        const double closed = .35 * slide / .03; // how much of the consonant is still in the mouth
        for (int i = 0; i < 4; i++) mouth[i] += (open[i] - mouth[i]) * (1 - closed);
        pose(time + .004, {.voiced = 1, .formants = mouth});
        pose(time + slide, {.voiced = 1.05, .formants = open});
        const auto coda = word.substr(first + 1);
        // The coda is taken out of the syllable's length, not added after it.
        const double end = time + length - codaLength(coda);
        if (end > time + .16) pose(time + .14, {.voiced = .88, .formants = open});
        // In a short syllable the coda would start before the mouth is open; the later of the two
        // times keeps the order.
        pose(std::max(time + slide + .006, end - .03), {.voiced = .84, .formants = open});
        close(coda, end, open);
    }

private:
    double tract, level = 1;

    struct Sound {
        // Callers name just what sounds; the rest stays 0, which is silence.
        double voiced = 0, breath = 0, noise = 0, noiseFrequency = 0;
        Formants formants;
    };

    void pose(double time, const Sound& sound) {
        // Times have to rise, as Throat looks for its pose going forward. A pose that would fall
        // before the last one, as when syllables crowd, moves to just after it.
        if (!poses.empty()) time = std::max(time, poses.back().time + 1e-4);
        poses.push_back({time, sound.voiced * level, sound.breath * level, sound.noise * level, sound.noiseFrequency,
                         sound.formants});
    }

    Formants stretched(Formants formants) const {
        for (double& formant : formants) formant *= tract;
        return formants;
    }

    Formants shape(const Consonant& c, const Formants& open) const {
        // A consonant whose first formant is 0 has no shape of its own and takes that of the sound
        // beside it. The fourth formant is borrowed from there in either case.
        return c.first ? Formants{c.first * tract, c.second * tract, c.third * tract, open[3]} : open;
    }

    double opening(const Consonant& c, double now, double length, const Formants& mouth) {
        // Sounds that can be held swell over the first fifth and wane to the end; what is returned
        // is where the next sound starts.
        if (!c.stop) {
            pose(now + length * .2, {c.voiced, c.breath, c.noise, c.noiseFrequency, mouth});
            pose(now + length, {c.voiced, c.breath * .6, c.noise * .5, c.noiseFrequency, mouth});
            return now + length;
        }
        // A stop is closed until its burst. With breath the burst comes at 35% of the length,
        // leaving the rest to the breath, otherwise at 75%: .035 or .075 into a stop of .1
        // seconds.
        const double burst = now + length * (c.breath ? .35 : .75);
        pose(now, {c.voiced, 0, 0, c.noiseFrequency, mouth});
        pose(burst, {c.voiced, 0, 0, c.noiseFrequency, mouth});
        pose(burst + .003, {c.voiced, c.breath, c.noise, c.noiseFrequency, mouth});
        // The burst's noise is gone 7 ms after its peak; breath and voice go on to the end.
        pose(burst + .010, {c.voiced, c.breath, 0, c.noiseFrequency, mouth});
        pose(now + length, {c.voiced + .05, c.breath * .5, 0, c.noiseFrequency, mouth});
        return now + length;
    }

    static constexpr double glide = .12;
    static double codaLength(std::string_view coda) {
        double length = 0;
        // Has to add up to what close() moves on by, or the syllable would not end where its
        // length says.
        for (char sound : coda) length += isVowel(sound) ? glide : consonant(sound).length * 1.5;
        return length;
    }

    void close(std::string_view coda, double now, Formants mouth) {
        for (char sound : coda) {
            if (isVowel(sound)) {
                // A vowel in the coda is the second half of a diphthong: the mouth glides there in
                // .09 of its .12 seconds.
                mouth = stretched(vowel(sound));
                pose(now + .09, {.voiced = .7, .formants = mouth});
                now += glide;
                continue;
            }
            const Consonant& c = consonant(sound);
            // Starts from the mouth as the sound before left it, which a consonant without a shape
            // keeps.
            mouth = shape(c, mouth);
            pose(now + .025, {c.voiced, c.breath, c.noise, c.noiseFrequency, mouth});
            pose(now + c.length * 1.5, {c.voiced * .6, c.breath, c.noise, c.noiseFrequency, mouth});
            now += c.length * 1.5;
        }
        // Fades out over 22 ms with the mouth still, so the voice doesn't break off.
        pose(now + .022, {.formants = mouth});
    }
};

constexpr double highest = 9500; // Hz; no harmonic goes above

class Throat {
public:
    // The seed fixes noise, drift and starting phase, so the same notes give the same sound. The
    // singer is kept by reference and has to outlive the throat.
    Throat(const Singing& singer, uint64_t seed, double cents)
        : singer(singer)
        , random(seed)
        , detune(std::exp2(cents / 1200))
        , phase(random.unit()) {}

    // The pitch at a time, in Hz, is asked in order.
    void sing(Mono& out, const std::vector<Pose>& poses, const std::function<double(double)>& pitch) {
        // Goes on .05 seconds past the last pose, or to the end of out if that is sooner. There
        // has to be at least one pose.
        const size_t end = std::min(out.size(), samples(poses.back().time + .05));
        size_t pose = 0;
        for (size_t i = samples(poses.front().time); i < end; i += hop) {
            // Aims at the end of the hop: sample() moves there in a straight line from where the
            // last hop ended.
            const double time = double(i + hop) / rate;
            while (pose + 1 < poses.size() && poses[pose + 1].time <= time) pose++;
            const Pose now = between(poses[pose], poses[std::min(pose + 1, poses.size() - 1)], time);
            // A slow random wander in semitones, drawn back towards 0 by .2% a hop so that it
            // can't run away.
            drift += .002 * random.around() - drift * .002;
            aim(now, pitch(time) * detune * std::exp2(drift / 12));
            roughness = now.voiced < .5 ? 0 : roughness + (1 - roughness) * .03; // a growl needs a moment
            for (size_t k = i; k < std::min(i + hop, end); k++) out[k] += float(sample(double(k - i) / hop));
            // The targets just reached are the starting point of the next hop, so the sound has no
            // steps between hops.
            harmonics = coming;
            voiced = nextVoiced, breath = nextBreath, noise = nextNoise;
        }
    }

private:
    using Complex = std::complex<double>;
    static constexpr size_t hop = 32;
    const Singing& singer;
    Random random;
    double detune, phase, drift = 0, step = 0, roughness = 0;
    std::vector<Complex> harmonics, coming;
    double voiced = 0, breath = 0, noise = 0, nextVoiced = 0, nextBreath = 0, nextNoise = 0;
    Filter second, third, friction;

    void aim(const Pose& pose, double pitch) {
        // A high singer opens the mouth: the first formant is never below the pitch.
        const double first = std::max(pose.formants[0], pitch * 1.02);
        // The second formant is kept 200 Hz above the first, which a high pitch may have pushed
        // up.
        const double formants[] = {first,
                                   std::max(pose.formants[1], first + 200),
                                   pose.formants[2],
                                   pose.formants[3],
                                   4500 * singer.tract,
                                   5600 * singer.tract};
        // The lower two widen with the pitch: at 500 Hz the first is 110 wide instead of 80.
        const double widths[] = {std::max(80.0, .22 * pitch), std::max(95.0, .12 * pitch), 140, 200, 300, 400};
        // At 440 Hz there is room for 21 harmonics, as 9500 / 440 = 21.6.
        coming.assign(size_t(highest / pitch), {});
        double power = 0;
        for (size_t k = 0; k < coming.size(); k++) {
            const double f = (k + 1) * pitch;
            Complex response = 1.0 / (Complex(1, f / 170) * Complex(1, f / singer.tilt));
            for (int n = 0; n < 6; n++)
                response *= formants[n] * formants[n] / Complex(formants[n] * formants[n] - f * f, f * widths[n]);
            const double lift = std::pow(1 + f * f / 1e7, 1.9); // stands for the formants above the sixth
            // The top 800 Hz fade out in a line, half at 9100, so a harmonic that appears or goes
            // as the pitch moves does so without a click.
            coming[k] = response * lift * std::min(1.0, (highest - f) / 800);
            // A rough weighting by how well the ear hears a frequency; it counts only for the
            // loudness, not for the sound itself.
            const double ear = f / (f + 60) * (1 + .58 * f * f / (f * f + 1700.0 * 1700));
            power += std::norm(coming[k]) * ear * ear;
        }
        for (Complex& harmonic : coming)
            harmonic *= .14 / std::sqrt(std::max(power, 1e-12)); // every vowel equally loud
        // The first hop has nothing to come from, so it starts with its own harmonics.
        if (harmonics.empty()) harmonics = coming;
        second.retune(Filter::bandPass(formants[1], 4));
        third.retune(Filter::bandPass(formants[2] * 1.1, 3));
        if (pose.noiseFrequency) friction.retune(Filter::bandPass(pose.noiseFrequency, 1.2));
        nextVoiced = pose.voiced;
        nextBreath = pose.breath + pose.voiced * gain(singer.breath);
        nextNoise = pose.noise;
        step = pitch / rate;
    }

    double sample(double share) {
        auto blend = [&](double from, double to) { return from + (to - from) * share; };
        phase += step;
        // The growl's cosine takes two periods to come round; going back after one would flip its
        // sign.
        if (phase >= 2) phase -= 2; // two periods, as a growl has half the pitch
        const Complex turn = std::polar(1.0, tau * phase);
        Complex wave = turn;
        double sung = 0;
        for (size_t k = 0; k < std::min(harmonics.size(), coming.size()); k++) {
            const Complex amplitude = harmonics[k] + (coming[k] - harmonics[k]) * share;
            sung += amplitude.real() * wave.real() - amplitude.imag() * wave.imag();
            // Multiplying by the same turn again gives the next harmonic, which saves a sine and a
            // cosine for each.
            wave *= turn;
        }
        if (singer.growl) sung *= 1 + singer.growl * roughness * 1.5 * std::cos(tau / 2 * phase);
        // One noise feeds all three filters. The pulse swings between .2 and 1 with the phase, so
        // breath beats along with the voice; friction does not.
        const double hiss = random.around(), pulse = .6 + .4 * std::cos(tau * phase);
        const double air = (second(hiss) + .7 * third(hiss)) * pulse * .35;
        return sung * blend(voiced, nextVoiced) + air * blend(breath, nextBreath) +
               friction(hiss) * .45 * blend(noise, nextNoise);
    }
};

void colour(Mono& voice, const Singing& singer) {
    if (singer.drive > 1)
        for (float& x : voice) x = float(std::tanh(x * singer.drive * 2) / (2 * std::pow(singer.drive, .8)));
    if (singer.bits) {
        const double levels = 1.6 * (1 << singer.bits);
        for (size_t i = 0; i < voice.size(); i++)
            voice[i] = i % 4 ? voice[i - 1] : float(std::round(voice[i] * levels) / levels);
        filter(voice, Filter::lowPass(5200));
    }
    filter(voice, Filter::highPass(110));
}

// The sung pitch: a scoop into each note, a glide from the last one, vibrato on long ones.
class Pitch {
public:
    // There has to be a first note. Starting from its own key, it has no glide. Notes and singer
    // are kept by reference.
    Pitch(const std::vector<Note>& notes, const Singing& singer)
        : notes(notes)
        , singer(singer)
        , from(notes[0].key) {}

    double operator()(double time) {
        // Moves on .012 seconds before a note starts, so that most of the glide is over on the
        // beat.
        while (now + 1 < notes.size() && time >= notes[now + 1].start - early) {
            const bool rested = notes[now + 1].start - notes[now].end() >= .03;
            // After a rest of .03 seconds or more the voice starts on the new key; otherwise it
            // glides from the old one.
            from = notes[rested ? now + 1 : now].key;
            now++;
        }
        const Note& note = notes[now];
        const double since = std::max(0.0, time - note.start), settling = note.slur ? .027 : .01125;
        // From 60 to 64 the pitch is at 64 - 4 * .37 = 62.5 after one settling time. Slurred notes
        // take more than twice as long.
        double key = note.key + (from - note.key) * std::exp(-std::max(0.0, time - note.start + early) / settling);
        if (!note.slur) key += singer.scoop / 100 * std::exp(-since / .016);
        // Nothing for the first .16 seconds, full at .36, so short notes stay straight.
        const double vibrato = std::clamp((since - .16) / .2, 0.0, 1.0) * singer.vibratoDepth / 100;
        return frequency(key + vibrato * std::sin(tau * singer.vibratoRate * since));
    }

private:
    static constexpr double early = .012;
    const std::vector<Note>& notes;
    const Singing& singer;
    double from;
    size_t now = 0;
};

} // namespace

Mono sing(const std::vector<Note>& notes, std::string_view name, size_t size) {
    Mono out(size);
    if (notes.empty()) return out;
    const Singing& singer = singing(name);
    Mouth mouth(singer.tract);
    for (size_t i = 0, next; i < notes.size(); i = next) {
        // Slurred notes get no syllable of their own: the first note's vowel is held through to
        // the end of the last, while Pitch still follows them all.
        for (next = i + 1; next < notes.size() && notes[next].slur;) next++;
        const Note& note = notes[i];
        double length = (notes[next - 1].end() - note.start) * .94;
        // Leaves at least 35 ms before the next syllable: a note of .5 seconds right before
        // another is held .465, not .47.
        if (next < notes.size()) length = std::min(length, notes[next].start - note.start - .035);
        // The consonants may use the rest before the note and .04 more, between .03 and .09 in
        // all: .04 when notes touch. The first note counts as well rested.
        const double rest = i ? note.start - notes[i - 1].end() : 1;
        mouth.syllable(singer.syllables[note.lane], note.start, std::max(length, .05), .9 * note.force,
                       std::clamp(rest + .04, .03, .09));
    }
    Throat(singer, 11, 0).sing(out, mouth.poses, Pitch(notes, singer));
    // A second voice with other noise, detuned by twin cents and 6 ms late, makes one singer sound
    // like two.
    if (singer.twin) {
        Mono other(size);
        Throat(singer, 23, singer.twin).sing(other, mouth.poses, Pitch(notes, singer));
        const size_t late = samples(.006);
        for (size_t i = size; i-- > 0;) out[i] = .85f * out[i] + (i >= late ? .55f * other[i - late] : 0);
    }
    colour(out, singer);
    return out;
}

// Needs at least one word, as Throat begins at the first pose.
Mono say(const std::vector<Spoken>& words, std::string_view name) {
    const Singing& singer = singing(name);
    Mouth mouth(singer.tract);
    double free = 0; // since when the mouth is
    for (const Spoken& word : words) {
        // Consonants may fill the gap since the last word ended, less the 2 ms that the silent
        // pose before them takes.
        mouth.syllable(word.text, word.start, word.length, 1, std::max(0.0, word.start - free - .002));
        free = word.start + word.length;
    }
    // Leaves .2 seconds after the last word for the voice to fade.
    Mono out(samples(free + .2));
    size_t now = 0;
    Throat(singer, 5, 0).sing(out, mouth.poses, [&](double time) {
        while (now + 1 < words.size() && time > words[now + 1].start - .02) now++;
        const Spoken& word = words[now];
        // Glides evenly in pitch, not in Hz: halfway from 200 to 100 it is at 141.
        return word.from * std::pow(word.to / word.from, std::clamp((time - word.start) / word.length, 0.0, 1.0));
    });
    colour(out, singer);
    return out;
}
