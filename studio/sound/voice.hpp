// The singers. No samples: the harmonics of the sung pitch, each weighed by the formants of the vowel, so that pitch
// and loudness are exact.
#pragma once
#include "score.hpp"
#include "signal.hpp"
#include "singers.hpp"

Mono sing(const std::vector<Note>&, std::string_view singer, size_t size);

// Spoken for the effects: the vowel starts after so many seconds, and its pitch glides from one frequency to the other.
Mono say(std::string_view word, double before, double seconds, double from, double to, std::string_view singer);

// What stands before the vowel, in seconds, if nobody hurries.
double lead(std::string_view word);
