// Who sings how, and what mouths do: the tables behind voice.cpp.
#pragma once
#include <array>
#include <string>
#include <string_view>

using Formants = std::array<double, 4>; // Hz

struct Consonant {
    double first, second, third; // formants; 0 for those of the vowel
    double voiced, breath, noise, noiseFrequency, length;
    bool stop;
    double slide = .03; // seconds in which the mouth opens to the vowel
};

struct Singing {
    std::string_view name;
    double tract;                            // stretches the formants
    double tilt;                             // Hz above which the voice gets softer
    double breath;                           // dB
    double growl;                            // how far half the pitch shows through
    double vibratoRate, vibratoDepth, scoop; // Hz, cents, cents
    double drive;
    double twin;                               // cents between two voices; 0 for one
    int bits;                                  // of a chip voice; 0 for none
    std::array<std::string_view, 4> syllables; // for left, down, up, right, so that mouth, ear and hand agree
};

bool isVowel(char);
const Formants& vowel(char);
const Consonant& consonant(char);
const Singing& singing(std::string_view name);
