// What an ear or a hand would object to, found from the notes alone.
#pragma once
#include "score.hpp"

Words complaints(const Score&);

// For whoever writes a song: how its tunes sit on the chords, how many arrows a second each difficulty has.
std::string figures(const Score&);
