// Sound effects from recipes of one line: a loudness, then layers between "|".
//
//   name LUFS [r seconds,dB: room] [d drive] [c bits] [^ swell over all] | layer | layer
//   layer: kind what start length dB [flags]
//     sin tri saw sq noise   pitch in Hz, or from>to; of noise the centre of a band
//     gm                     program:key of the sound font
//     drum                   key, or kit:key
//     say                    singer:syllable:from>to; starts with the vowel
//     talk                   singer:sentence:pitch; its length is that of a syllable
//   flags: ~ level, ^ swells and fades (else it decays), a attack seconds, q width of noise, v vibrato rate:semitones,
//     t tremolo rate:depth, x times:every seconds, e dB from one to the next, ? scatters those
#pragma once
#include "synth.hpp"
#include "text.hpp"

struct Effect {
    std::string name;
    Stereo sound;
};

Effect effect(Synth&, const std::string& recipe);
