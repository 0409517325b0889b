// From tune to arrows: which syllables each difficulty asks for, and in which lane.
#pragma once
#include "score.hpp"

struct Arrow {
    int at; // step
    double start, hold;
    int lane; // 0 to 3: left, down, up, right
};

struct Difficulty {
    const char* suffix;
    double share;                 // of a bar's notes
    double closestBeats, closest; // in beats and in seconds
    double repeat;                // a lane again after so many seconds at the earliest
    double holdBeats;             // a longer note is held
    double lightest;              // a lighter note is left out
};

constexpr Difficulty difficulties[] = {
    {"-easy", .6, .5, .15, .34, 2, .5},
    {"", .75, .25, .126, .24, 1.5, 0},
    {"-hard", 1, 0, 0, .17, 1.5, 0},
};
constexpr int hard = 2;

// Gives every syllable its lane in the hard chart: the other charts lean on it, and the singer's vowels follow it.
void assignLanes(const Score&, std::vector<Note>&);

std::vector<Arrow> arrows(const Score&, const std::vector<Note>&, int difficulty);

// How many lone arrows would be as hard as the hardest five seconds.
double effort(const std::vector<Arrow>&);
