// The band plays a score: each part and each group of drums is a stem of its own, levelled by measurement, then mixed.
#pragma once
#include "score.hpp"
#include "synth.hpp"

Stereo play(Synth&, const Score&, size_t size);

Mono singing(std::initializer_list<const Singer*>, size_t size); // 1 while one of them sings, with soft edges
void rideVolume(Stereo&, const Score&, double share = 1);        // follows the bars of `vol`, or a share of their dB
