/*
 * Plays a score's parts and drums on the synthesizer and mixes them into one stereo track. Notes
 * and hits become timed key events, which drive the synthesizer to fill one stem per channel:
 * parts from channel 0, drum groups from Synth::firstDrums. Each stem is then filtered, measured
 * and brought to its target level, ducked under the singing and added to the mix and to a shared
 * room feed. The room and the score's volume curve come last, because they work on the sum.
 */
#include "band.hpp"
#include "random.hpp"
#include <algorithm>
#include <fmt/format.h>
#include <set>
#include <stdexcept>

namespace {

// Levels are measured, never guessed: programs differ by 20 dB, kits by 17.
struct Place {
    double level;  // LUFS of a part as a whole, of drums in their loudest 50 ms
    double room;   // how much of it the room hears
    double duck;   // dB while somebody sings
    double lowest; // Hz
    double pan = 0;
};

const std::map<Role, Place> places = {
    {Role::bass, {-21, .02, 0, 35}},
    {Role::comp, {-22.5, .22, -3.5, 150}},
    {Role::line, {-21, .28, -4, 150}},
};

enum Drum { kick, snare, hats, others };
// Indexed by Drum, so the rows must keep the order of the enum.
constexpr Place drumPlaces[] = {{-13, .01, 0, 20}, {-14, .14, 0, 90}, {-25, .05, 0, 90, .15}, {-19, .16, 0, 90}};

Drum groupOf(int key) {
    static const std::set<int> snares = {37, 38, 39}, hatKeys = {42, 44, 46, 51, 53, 54, 70};
    return key == 36 ? kick : snares.contains(key) ? snare : hatKeys.contains(key) ? hats : others;
}

struct Key { // pressed or let go
    double time;
    int channel, key;
    double force; // 0 lets go
};

void addKeys(std::vector<Key>& keys, const Part& part, int channel, double late) {
    const bool strummed = part.role == Role::comp && part.program >= 24 && part.program <= 31; // guitars
    int string = 0;
    for (size_t i = 0; i < part.notes.size(); i++) {
        const Note& note = part.notes[i];
        // Counts the notes that start on the same step, so a chord's notes must be neighbours in
        // the list. A strummed chord of three starts 6 ms early, on time and 6 ms late.
        string = i && part.notes[i - 1].at == note.at ? string + 1 : 0;
        const double on = std::max(0.0, note.start - late + (strummed ? .006 * (string - 1) : 0));
        const double off = note.start + note.duration * (part.role == Role::comp ? .93 : .96) - late;
        keys.push_back({on, channel, note.key, note.force});
        // However short the note, its key stays down for at least 30 ms.
        keys.push_back({std::max(on + .03, off), channel, note.key, 0});
    }
}

void addKeys(std::vector<Key>& keys, const std::vector<Hit>& hits) {
    for (const Hit& hit : hits) {
        const double on = std::max(0.0, hit.start - .003);
        const int channel = Synth::firstDrums + groupOf(hit.key);
        keys.push_back({on, channel, hit.key, hit.force * 1.18});
        keys.push_back({on + .09, channel, hit.key, 0});
    }
}

Synth::Stems perform(Synth& synth, const Score& score, size_t size) {
    if (score.parts.size() > Synth::firstDrums) throw std::invalid_argument("more parts than channels");
    std::vector<Key> keys;
    Synth::Stems stems;
    for (size_t i = 0; i < score.parts.size(); i++) {
        const Part& part = score.parts[i];
        // The part is pressed earlier by the lateness of its sound, by 60 ms at most.
        addKeys(keys, part, int(i), std::min(.06, synth.lateness(part.program, part.centre)));
        stems[i].resize(size);
    }
    addKeys(keys, score.drums);
    synth.reset();
    for (size_t i = 0; i < score.parts.size(); i++) synth.program(int(i), score.parts[i].program);
    // The same kit sits on each drum channel, so that every group gets a stem of its own to level
    // and filter.
    for (int channel = Synth::firstDrums; channel < Synth::channels; channel++) {
        synth.program(channel, score.kit);
        stems[channel].resize(size);
    }
    // At equal times releases go before presses. Otherwise a repeated note would be cut off by the
    // end of the one before it.
    std::ranges::stable_sort(
        keys, [](const Key& a, const Key& b) { return a.time != b.time ? a.time < b.time : !a.force && b.force; });
    size_t now = 0;
    for (const Key& key : keys) { // each one exactly at its sample
        const size_t then = samples(key.time);
        if (then >= size) break;
        synth.render(stems, now, then);
        now = then;
        key.force ? synth.on(key.channel, key.key, key.force) : synth.off(key.channel, key.key);
    }
    // Renders what rings on after the last key. Releases at or beyond the end were not sent, so
    // keys may still be down here.
    synth.render(stems, now, size);
    synth.silence();
    return stems;
}

class Desk {
public:
    Desk(const Score& score, size_t size)
        : score(score)
        , sung(singing({&score.opponent, &score.player}, size))
        , out(size)
        , toRoom(size) {}

    void add(Stereo& stem, const Place& place, double level, double pan) {
        const double by = gain(level);
        for (size_t i = 0; i < stem.size(); i++) {
            // Follows the singing smoothly: the full level at sung 0, lowered by the whole duck at
            // 1.
            const double now = by * (1 - sung[i] * (1 - gain(place.duck)));
            // The squares of the two pan factors add up to 2, so power stays even: .15 gives about
            // .92 left and 1.07 right.
            stem.left[i] *= float(now * std::sqrt(1 - pan));
            stem.right[i] *= float(now * std::sqrt(1 + pan));
            toRoom[i] += float(place.room * (stem.left[i] + stem.right[i]) / 2);
        }
        mix(out, stem);
    }

    // Call it once, after the last add: it moves the mix out of the desk.
    Stereo finish() {
        filter(toRoom, Filter::highPass(250));
        mix(out, room(toRoom, score.reverb, .35));
        rideVolume(out, score);
        return std::move(out);
    }

private:
    const Score& score;
    Mono sung;
    Stereo out;
    Mono toRoom;
};

} // namespace

Mono singing(std::initializer_list<const Singer*> singers, size_t size) {
    Mono sung(size);
    for (const Singer* singer : singers)
        for (const Note& note : singer->notes)
            for (size_t i = samples(note.start - .03); i < std::min(size, samples(note.end() + .05)); i++) sung[i] = 1;
    double level = 0;
    for (float& x : sung) {
        // Rises with a time constant of 30 ms and falls with 250 ms, so short gaps between notes
        // hardly let the band swell.
        level += (x - level) / (rate * (x > level ? .03 : .25));
        x = float(level);
    }
    return sung;
}

void rideVolume(Stereo& sound, const Score& score, double share) {
    if (score.volume.empty()) return;
    const double bar = score.time(score.bar) * rate;
    // Starts at the first bar's volume, so the song doesn't fade in from silence.
    double now = gain(score.volume[0] * share);
    for (size_t i = 0; i < sound.size(); i++) {
        // One value per bar, and the last holds for any bars beyond the list. The share scales
        // decibels: -6 at .5 becomes -3.
        const double wanted = gain(score.volume[std::min(score.volume.size() - 1, size_t(i / bar))] * share);
        now += (wanted - now) / (rate * .15);
        sound.left[i] *= float(now), sound.right[i] *= float(now);
    }
}

Stereo play(Synth& synth, const Score& score, size_t size) {
    auto stems = perform(synth, score, size);
    Desk desk(score, size);
    for (size_t i = 0; i < score.parts.size(); i++) {
        const Part& part = score.parts[i];
        const Place& place = places.at(part.role);
        if (part.notes.empty()) continue;
        filter(stems[i], Filter::highPass(place.lowest));
        filter(stems[i], part.role == Role::bass ? Filter::peak(250, 1, -2) : Filter::peak(1500, .7, -3));
        // Measured after filtering, so the target holds for what is heard: a bass at -27 is raised
        // by 6 to reach -21, then shifted by the part's own level.
        desk.add(stems[i], place, place.level - loudness(stems[i]) + part.level, part.pan);
    }
    for (int drum : {kick, snare, hats, others}) {
        Stereo& stem = stems[Synth::firstDrums + drum];
        const Place& place = drumPlaces[drum];
        // A group that hardly sounds has no useful loudness: lifting it to its target would take a
        // huge gain.
        if (peak(stem) < 1e-5) continue;
        filter(stem, Filter::highPass(place.lowest));
        desk.add(stem, place, place.level - loudest(stem, .05) + score.drumLevel, place.pan);
    }
    return desk.finish();
}
