#include "recording.hpp"
#include "band.hpp"
#include "voice.hpp"

namespace {

constexpr double voiceLevel = -20.5; // LUFS beside the band's parts

Stereo stand(const Singer& singer, const Score& score, size_t size, double pan) {
    Stereo out(size);
    if (singer.notes.empty()) return out;
    const Mono voice = sing(singer.notes, singer.voice, size);
    out = Stereo(voice);
    const double level = gain(voiceLevel - loudness(out));
    amplify(out, level * std::sqrt(1 - pan), level * std::sqrt(1 + pan));
    Stereo echo = room(voice, score.reverb, .4, .02);
    filter(echo, Filter::highPass(300));
    mix(out, echo, level * .1);
    rideVolume(out, score, 2 / 3.);
    return out;
}

// In a duet the player hears himself best, and so whether he hits.
void stepBack(Stereo& opponent, const Score& score) {
    const Mono sung = singing({&score.player}, opponent.size());
    const double less = 1 - gain(-4);
    for (Mono* side : {&opponent.left, &opponent.right})
        for (size_t i = 0; i < sung.size(); i++) (*side)[i] *= float(1 - less * sung[i]);
}

// Instruments don't swing alike in every round, so the end fades over into what came before the beginning.
void cutLoop(Stereo& sound, size_t from, size_t to) {
    const size_t seam = samples(.005);
    for (Mono* side : {&sound.left, &sound.right}) {
        for (size_t left = seam; left > 0; left--) {
            float& end = (*side)[to - left];
            end += ((*side)[from - left] - end) * (seam - left + 1) / seam;
        }
        *side = Mono(side->begin() + from, side->begin() + to);
    }
}

} // namespace

Stereo Recording::voices() const {
    Stereo sum = opponent;
    mix(sum, player);
    return sum;
}

Stereo Recording::all() const {
    Stereo sum = band;
    mix(sum, voices());
    return sum;
}

Recording record(Synth& synth, const Score& score) {
    // Of a loop's three rounds the middle one is kept; the last only gives it the early notes of its first beat.
    const double round = score.time(score.steps() / 3);
    const size_t size = samples(score.loop ? round * 2 + .1 : score.time(score.steps()) + score.tail);
    Recording recording{play(synth, score, size), stand(score.opponent, score, size, -.12),
                        stand(score.player, score, size, .12)};
    stepBack(recording.opponent, score);
    const std::vector<Stereo*> stems = {&recording.band, &recording.opponent, &recording.player};
    const double up = gain(score.loudness - loudness(recording.all()));
    for (Stereo* stem : stems) amplify(*stem, up);
    limit(stems, gain(-1.5));
    if (score.loop)
        for (Stereo* stem : stems) cutLoop(*stem, samples(round), samples(round * 2));
    return recording;
}
