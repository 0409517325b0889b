// The singers. No samples: the harmonics of the sung pitch, each weighed by the formants of the vowel, so that pitch
// and loudness are exact.
#pragma once
#include "score.hpp"
#include "signal.hpp"
#include "singers.hpp"

Mono sing(const std::vector<Note>&, std::string_view singer, size_t size);

// A word or a syllable of speech: its vowel starts then, and its pitch glides from one frequency to the other.
struct Spoken {
    std::string text;
    double start, length;
    double from, to; // Hz
};
Mono say(const std::vector<Spoken>&, std::string_view singer);
