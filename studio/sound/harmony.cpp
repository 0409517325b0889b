/*
 * Reads the names of chords and scales and places chords on the keyboard. chord() takes the root
 * off the front of a name and looks up what is left in a table of intervals. voicing() then tries
 * every inversion in three octaves and keeps the cheapest, weighing the distance from a centre
 * against the movement from the voicing before.
 */
#include "harmony.hpp"
#include <algorithm>
#include <cmath>
#include <fmt/format.h>
#include <map>
#include <stdexcept>

namespace {

using Table = std::map<std::string, std::vector<int>, std::less<>>;

// Semitones above the root, in rising order; 13 and 14 are ninths. voicing() expects a fifth to
// stand third.
const Table qualities = {
    {"", {0, 4, 7}},           {"m", {0, 3, 7}},
    {"7", {0, 4, 7, 10}},      {"m7", {0, 3, 7, 10}},
    {"M7", {0, 4, 7, 11}},     {"6", {0, 4, 7, 9}},
    {"m6", {0, 3, 7, 9}},      {"9", {0, 4, 7, 10, 14}},
    {"m9", {0, 3, 7, 10, 14}}, {"M9", {0, 4, 7, 11, 14}},
    {"add9", {0, 4, 7, 14}},   {"madd9", {0, 3, 7, 14}},
    {"dim", {0, 3, 6}},        {"dim7", {0, 3, 6, 9}},
    {"m7b5", {0, 3, 6, 10}},   {"aug", {0, 4, 8}},
    {"sus2", {0, 2, 7}},       {"sus4", {0, 5, 7}},
    {"7sus4", {0, 5, 7, 10}},  {"7b9", {0, 4, 7, 10, 13}},
    {"mM7", {0, 3, 7, 11}},    {"5", {0, 7}},
};

const Table scales = {
    {"major", {0, 2, 4, 5, 7, 9, 11}},   {"minor", {0, 2, 3, 5, 7, 8, 10}},      {"harmonic", {0, 2, 3, 5, 7, 8, 11}},
    {"melodic", {0, 2, 3, 5, 7, 9, 11}}, {"dorian", {0, 2, 3, 5, 7, 9, 10}},     {"phrygian", {0, 1, 3, 5, 7, 8, 10}},
    {"lydian", {0, 2, 4, 6, 7, 9, 11}},  {"mixolydian", {0, 2, 4, 5, 7, 9, 10}}, {"hijaz", {0, 1, 4, 5, 7, 8, 10}},
};

// The reference points into a constant table, so it stays valid while the program runs. An unknown
// name throws.
const std::vector<int>& lookUp(const Table& table, std::string_view name, const char* kind) {
    const auto entry = table.find(name);
    if (entry == table.end()) throw std::invalid_argument(fmt::format("no {} '{}'", kind, name));
    return entry->second;
}

// `lowest` must already be the tone that the inversion starts with. Each further tone takes the
// first key above the one before: from 60, the third of C is 61 + remainder(4 - 61, 12) = 64 and
// the fifth 67.
std::vector<int> closePosition(const Chord& chord, const std::vector<int>& tones, size_t inversion, int lowest) {
    std::vector<int> keys = {lowest};
    for (size_t i = 1; i < tones.size(); i++) {
        const int wanted = (chord.root + tones[(inversion + i) % tones.size()]) % 12;
        keys.push_back(keys.back() + 1 + remainder(wanted - keys.back() - 1, 12));
    }
    return keys;
}

double movement(const std::vector<int>& keys, const std::vector<int>& before) {
    double sum = 0;
    for (int key : keys) {
        // With nothing before, movement is free and the centre alone decides.
        int least = before.empty() ? 0 : 99;
        for (int old : before) least = std::min(least, std::abs(key - old));
        sum += least;
    }
    return sum;
}

} // namespace

// Moves `text` past what it has read, so the caller goes on with the rest. Bb is 11 - 1 = 10, and
// Cb wraps from -1 to 11. No chord quality may begin with "b" or "#", as it would be taken for an
// accidental.
int pitchClass(std::string_view& text) {
    static constexpr int white[] = {9, 11, 0, 2, 4, 5, 7}; // A to G
    if (text.empty() || text[0] < 'A' || text[0] > 'G') throw std::invalid_argument(fmt::format("no pitch '{}'", text));
    int pitch = white[text[0] - 'A'];
    for (text.remove_prefix(1); text.starts_with('#') || text.starts_with('b'); text.remove_prefix(1))
        pitch += text[0] == '#' ? 1 : -1;
    return remainder(pitch, 12);
}

Chord chord(std::string_view name) {
    Chord chord;
    chord.name = name;
    chord.root = chord.bass = pitchClass(name);
    const size_t slash = name.find('/');
    chord.tones = lookUp(qualities, name.substr(0, slash), "chord");
    if (slash != name.npos) {
        name.remove_prefix(slash + 1);
        chord.bass = pitchClass(name);
    }
    return chord;
}

const std::vector<int>& scale(std::string_view name) { return lookUp(scales, name, "scale"); }

// For C and a centre of 67 `below` is 7, so 60 gives way to 72; at a tie of 6 the lower key wins.
int nearest(int pitchClass, int centre) {
    const int below = remainder(centre - pitchClass, 12);
    return centre - below + (below > 6 ? 12 : 0);
}

std::vector<int> voicing(const Chord& chord, int centre, const std::vector<int>& before) {
    auto tones = chord.tones;
    if (tones.size() > 3 && tones[2] == 7) tones.erase(tones.begin() + 2); // of four tones the fifth says least
    std::vector<int> best;
    double least = 1e9;
    for (size_t inversion = 0; inversion < tones.size(); inversion++)
        for (int octave : {-12, 0, 12}) {
            const int lowest = nearest((chord.root + tones[inversion]) % 12, centre - 4) + octave;
            auto keys = closePosition(chord, tones, inversion, lowest);
            double middle = 0;
            for (int key : keys) middle += double(key) / keys.size();
            // A semitone off the centre costs .6, a semitone of movement 1. From C (60 64 67) to F
            // around 64, the keys 60 65 69 cost .4 + 3, while 65 69 72 cost 2.8 + 8. On a tie the
            // first one found stays.
            const double cost = std::fabs(middle - centre) * .6 + movement(keys, before);
            if (cost < least) least = cost, best = std::move(keys);
        }
    return best;
}
