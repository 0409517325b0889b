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
    double landing;  // a phrase's last note is held from so many beats, if it falls on one; others from 1.5
    double longest;  // hold, in beats: one that is missed costs as much as it is long
    double lightest; // a lighter note is left out
};

constexpr Difficulty difficulties[] = {
    {"-easy", .6, .5, .15, .34, 1.5, 2, .5},
    {"", .75, .25, .126, .24, 1, 99, 0},
    {"-hard", 1, 0, 0, .17, 1, 99, 0},
};
constexpr int hard = 2;

// Gives every syllable its lane in the hard chart: the other charts lean on it, and the singer's vowels follow it.
void assignLanes(const Score&, std::vector<Note>&);

struct Chart {
    std::vector<Arrow> opponent, player;
};
Chart arrows(const Score&, int difficulty);

// How many lone arrows would be as hard as the hardest five seconds.
double effort(const std::vector<Arrow>&);

// Arrows a second over the whole song.
double pace(const Score&, const std::vector<Arrow>&);
