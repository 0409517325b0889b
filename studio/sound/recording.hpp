// Renders a whole score: the band and both singers, mixed to stand together at one volume.
#pragma once
#include "score.hpp"
#include "synth.hpp"

struct Recording {
    Stereo band, opponent, player;
    Stereo voices() const;
    Stereo all() const;
};

Recording record(Synth&, const Score&);
