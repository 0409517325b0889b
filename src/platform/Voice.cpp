/*
 * Steers one voice from outside the mixing thread. Setters change what is wanted and note the
 * voice with the mixer, `order` puts that into one entry, and `listen` learns from the track's
 * ring which lines have been heard by now. Until the first line of a start arrives, the time comes
 * from `place` or from a guide, another voice it starts beside. `start` tells the lines of this
 * start from older ones.
 */
#include "platform/Mixer.hpp"
#include <algorithm>
#include <cmath>
#include <utility>

namespace platform {

Voice::Voice(Mixer& mixer, std::shared_ptr<const Recording> recording)
    : mixer(mixer)
    , track(std::make_unique<Track>(std::move(recording))) {
    mixer.voices.push_back(this);
}

// Followers must let go of this voice before it disappears. The track goes to the mixer instead of
// being deleted, since its state belongs to the mixing thread.
Voice::~Voice() {
    leave();
    std::erase(mixer.voices, this);
    std::erase(mixer.changed, this);
    mixer.dropped.push_back(std::move(track));
}

void Voice::play() {
    listen();
    if (running || ended) return;
    running = true;
    // After a pause that `settle` hasn't closed yet, the old start just goes on, without a new
    // beginning.
    if (!pausedNow) begin();
    mixer.note(this);
}

void Voice::playFrom(double ms) {
    moveTo(ms);
    running = true;
    begin();
}

void Voice::pause() {
    listen();
    if (!running) return;
    // Must come before `running` is cleared, because then time() would return the old `place`.
    place = time();
    running = false;
    pausedNow = true;
    mixer.note(this);
}

void Voice::stop() {
    pause();
    moveTo(0);
}

bool Voice::playing() {
    listen();
    return running;
}

bool Voice::finished() {
    listen();
    return ended;
}

double Voice::time() {
    listen();
    if (!running) return place;
    if (line) return line->position(mixer.now());
    return guide ? guide->time() : place;
}

void Voice::setTime(double ms) {
    if (moving() && time() == ms) return;
    // Looks for a voice already running at exactly this time, to start beside it. It becomes the
    // guide only after moveTo, which clears the guide.
    const auto other = std::find_if(mixer.voices.begin(), mixer.voices.end(), [ms](Voice* voice) {
        const double time = voice->time();
        return voice->moving() && !voice->begun && time == ms;
    });
    moveTo(ms);
    if (other != mixer.voices.end()) guide = *other;
    if (running) begin();
    mixer.note(this);
}

void Voice::moveTo(double ms) {
    constexpr double farthest = 1e12;
    listen();
    leave();
    guide = nullptr;
    place = std::isnan(ms) ? 0 : std::clamp(ms, -farthest, farthest);
    ended = pausedNow = false;
    endsTaken = endsHeard;
}

void Voice::begin() {
    ++start;
    begun = true;
    endsHeard = endsTaken = 0;
    line.reset();
    mixer.note(this);
}

// Hands its place, line and guide to those it guides, so callers run it before they change these
// or the voice goes.
void Voice::leave() {
    for (Voice* voice : mixer.voices) {
        if (voice->guide != this) continue;
        voice->place = place;
        voice->line = line;
        voice->guide = guide;
    }
}

void Voice::listen() {
    const double now = mixer.now(); // before looking: whatever began until then has been told
    auto& [ring, written, taken] = track->lines;
    const unsigned end = written.load(std::memory_order_acquire);
    for (unsigned next = taken.load(std::memory_order_relaxed); next != end;) {
        const Line& heard = ring[next % ring.size()];
        // Not heard yet, so it stays in the ring for a later call. Lines of an older start are
        // taken below, but ignored.
        if (heard.from > now) return;
        if (heard.start == start && moving()) hear(heard);
        taken.store(++next, std::memory_order_release);
    }
}

void Voice::hear(const Line& heard) {
    line = heard;
    guide = nullptr;
    endsHeard = heard.ends;
    if (!heard.over) return;
    leave();
    place = heard.at;
    running = false;
    ended = true;
}

// Reports each end once: 3 heard and 1 taken give 2, then 0.
unsigned Voice::takeEnds() {
    listen();
    return endsHeard - std::exchange(endsTaken, endsHeard);
}

void Voice::setVolume(double value) {
    volume = value > 0 ? value : 0;
    mixer.note(this);
}

void Voice::setPan(double value) {
    pan = std::isnan(value) ? 0 : std::clamp(value, -1.0, 1.0);
    mixer.note(this);
}

void Voice::setPitch(double value) {
    constexpr double highest = 100;
    pitch = value > 0 ? std::min(value, highest) : 0;
    mixer.note(this);
}

void Voice::setLooped(bool value) {
    looped = value;
    mixer.note(this);
}

Order Voice::order() const {
    // Panning only lowers the far side: 0.5 gives half the volume on the left and all of it on the
    // right.
    const Gains gains = {static_cast<float>(volume * std::min(1.0, 1 - pan)),
                         static_cast<float>(volume * std::min(1.0, 1 + pan))};
    const Track* beside = begun && guide ? guide->track.get() : nullptr;
    return {track.get(), running, start, place, beside, pitch * 1000 / Mixer::rate, gains, looped};
}

void Voice::settle() {
    begun = pausedNow = false;
    if (running) return;
    leave();
    guide = nullptr;
    line.reset();
}

} // namespace platform
