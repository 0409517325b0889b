// The band plays a score: each part and each group of drums is a stem of its own, levelled by measurement, then mixed.
#pragma once
#include "score.hpp"
#include "synth.hpp"

Stereo play(Synth&, const Score&, size_t size);
