/*
 * Mixes a recording into blocks of stereo samples, resampled to the step that is asked for. A line
 * maps the mixer's samples to milliseconds of the recording; starting, changing the step and
 * reaching the end each lay a new one from the current sample on and mark it as untold. `mix` cuts
 * a block where the recording ends, so that a loop goes on within it, and finally passes an untold
 * line to the voice through the ring.
 */
#include "platform/Track.hpp"
#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

namespace platform {

namespace {

// Windowed sinc, one set of weights for each of 256 places between two samples.
constexpr int taps = 16;
constexpr int phases = 256;
const auto weights = [] {
    std::array<std::array<float, taps>, phases + 1> all;
    for (int phase = 0; phase <= phases; ++phase) {
        double sum = 0;
        std::array<double, taps> set;
        for (int tap = 0; tap < taps; ++tap) {
            // Tap 7 is the sample at or before the place, so at phase 128 taps 7 and 8 lie half a
            // sample to either side. x / taps stays within a quarter turn, where the window falls
            // to 0.
            const double x = std::numbers::pi * (tap - (taps / 2 - 1) - double(phase) / phases);
            const double window = std::cos(x / taps);
            set[tap] = (x == 0 ? 1 : std::sin(x) / x) * window * window;
            sum += set[tap];
        }
        // Weights that add up to 1 keep the volume the same at all phases.
        for (int tap = 0; tap < taps; ++tap) all[phase][tap] = static_cast<float>(set[tap] / sum);
    }
    return all;
}();

} // namespace

void Track::begin(int64_t now) {
    line.at = line.position(now);
    line.from = now;
    line.step = step;
    gains = target; // an attack isn't faded in
    waiting = false;
    untold = true;
}

// Lays the new line through the place reached so far. From sample 1000 at 0.02 ms each, sample
// 1500 is at 10 ms; doubling the step alone would make it jump to 20.
void Track::changeStep(int64_t now) {
    if (step == line.step || line.over) return;
    line.at = line.position(now);
    line.from = now;
    line.step = step;
    untold = true;
}

void Track::hold(int64_t now) {
    constexpr int64_t before = 1, behind = 16; // pieces
    const int64_t at = frameAt(now) / Recording::piece, from = std::max<int64_t>(at - before, 0), to = at + behind;
    if (from == heldFrom && to == heldTo) return;
    // Holds the new range before releasing the old one, so that pieces in both are never without a
    // holder. Frame 50000 is in piece 3, which gives 2 up to, but not including, 19.
    recording->hold(from, to);
    recording->release(std::exchange(heldFrom, from), std::exchange(heldTo, to));
}

int64_t Track::frameAt(int64_t now, double ahead) const {
    const double index = (line.position(now) + ahead * (1 + step)) * recording->rate / 1000;
    return static_cast<int64_t>(std::clamp(index, 0.0, static_cast<double>(recording->frames)));
}

// `count` must be above 0, as the change of the gains is spread over it.
void Track::mix(float* out, int64_t now, int count) {
    if (stopping) target = {};
    const Gains slope = {(target.left - gains.left) / count, (target.right - gains.right) / count};
    for (int done = 0; done < count && !line.over;) {
        const int part = samplesToEnd(now + done, count - done);
        if (out && line.step > 0) render(out + 2 * done, line.position(now + done), part, slope);
        done += part;
        if (samplesToEnd(now + done, 1) == 0) reachEnd(now + done);
    }
    gains = target;
    if (untold) tell();
}

// Counts the samples that still lie before the end: 10 ms at a step of 4 give 3, at 0, 4 and 8.
// `rounding` keeps a tiny error from adding one more. A step of 0 before the end never gets there.
int Track::samplesToEnd(int64_t now, int most) const {
    constexpr double rounding = 1e-6;
    const double left = recording->length() - line.position(now);
    if (left <= line.step * rounding) return 0;
    return line.step > 0 ? static_cast<int>(std::min<double>(std::ceil(left / line.step - rounding), most)) : most;
}

void Track::reachEnd(int64_t now) {
    const double length = recording->length();
    // A loop keeps what went beyond the end: at 1003 ms of 1000 it goes on at 3, so it doesn't
    // drift.
    const double past = std::max(line.position(now) - length, 0.0);
    ++line.ends;
    line.from = now;
    line.over = !looped || length == 0;
    line.at = line.over ? std::max(line.at, length) : std::fmod(past, length);
    if (line.over) line.step = 0;
    untold = true;
}

void Track::render(float* out, double position, int count, Gains slope) {
    if (!recording->samples()) return;
    const double step = line.step * recording->rate / 1000;
    const double first = position * recording->rate / 1000;
    for (int i = 0; i < count; ++i) {
        const auto [left, right] = sampleAt(first + i * step);
        out[2 * i] += left * gains.left;
        out[2 * i + 1] += right * gains.right;
        gains.left += slope.left;
        gains.right += slope.right;
    }
}

std::array<float, 2> Track::sampleAt(double index) const {
    constexpr double rounding = 1e-6;
    const int64_t truncated = static_cast<int64_t>(index + rounding);
    // The cast cuts towards 0, so places below 0 need one less: -0.5 belongs to base -1.
    const int64_t base = truncated > index + rounding ? truncated - 1 : truncated;
    const int second = recording->channels > 1 ? 1 : 0;
    const double phase = (index - base) * phases;
    // On a whole sample no filter is needed. This also catches a phase slightly below 0, left by
    // the rounding above, which mustn't become an index.
    if (phase < 2 * rounding * phases) return {sample(base, 0), sample(base, second)};

    const int set = static_cast<int>(phase);
    const float between = static_cast<float>(phase - set);
    std::array<float, 2> sum = {};
    for (int tap = 0; tap < taps; ++tap) {
        const float weight = weights[set][tap] + between * (weights[set + 1][tap] - weights[set][tap]);
        const int64_t at = base + tap - (taps / 2 - 1);
        sum[0] += weight * sample(at, 0);
        sum[1] += weight * sample(at, second);
    }
    return sum;
}

float Track::sample(int64_t index, int channel) const {
    if (index < 0 || index >= recording->frames) {
        const bool before = index < 0 && line.ends == 0;
        if (!looped || before) return 0;
        // % keeps the sign: of 100 frames, -3 becomes 97. Thus the filter sees the end of the
        // recording before its beginning once a loop has come round.
        index = (index % recording->frames + recording->frames) % recording->frames;
    }
    return recording->samples()[index * recording->channels + channel] / 32768.0f;
}

// The end counts only when its line is in the ring; otherwise the voice might not hear of it.
bool Track::finished() const { return stopping || (line.over && !untold); }

// One thread writes and one takes, so two counters do without a lock; their difference holds even
// when they overflow. If the ring is full, `untold` stays set, and a newer line may replace this
// one, but `ends` still counts each end.
void Track::tell() {
    const unsigned written = lines.written.load(std::memory_order_relaxed);
    if (written - lines.taken.load(std::memory_order_acquire) == lines.ring.size()) return; // again in the next block
    lines.ring[written % lines.ring.size()] = line;
    lines.written.store(written + 1, std::memory_order_release);
    untold = false;
}

} // namespace platform
