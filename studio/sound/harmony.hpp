// Chords, scales, and the ladder of steps in which tunes are written.
#pragma once
#include <string>
#include <string_view>
#include <vector>

struct Chord {
    std::string name;
    int root = 0, bass = 0; // pitch classes, C is 0
    std::vector<int> tones; // semitones above the root
};

int pitchClass(std::string_view& text); // reads it off the front
Chord chord(std::string_view name);
const std::vector<int>& scale(std::string_view name);

// The key of that pitch class next to a centre.
int nearest(int pitchClass, int centre);

// Three or four tones in close position, moving as little as possible from the voicing before.
std::vector<int> voicing(const Chord&, int centre, const std::vector<int>& before);

constexpr std::string_view ladder = "wxyz123456789ABCDEF";
constexpr int tonicRung = 4;

inline int remainder(int value, int by) { return (value % by + by) % by; }
