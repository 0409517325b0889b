/*
 * Filters, measures and reshapes whole sounds in memory. The makers of Filter turn a frequency and
 * a width into the coefficients of one second-order filter, whose memory lasts from sample to
 * sample, so each channel needs its own. Loudness rests on the powers of overlapping stretches
 * after two such filters. Filtering, amplifying, mixing and limiting change the sound in place,
 * while the room answers with a new one.
 */
#include "signal.hpp"
#include <algorithm>
#include <array>
#include <deque>

namespace {

// Radians per sample. The frequency is held just below half the rate, so 30000 Hz counts as 21609;
// beyond half the rate the formulas would fold back to lower tones.
double angle(double frequency) { return tau * std::min(frequency, rate * .49) / rate; }
double width(double frequency, double q) { return std::sin(angle(frequency)) / 2 / q; }

// The floor keeps silence finite, at about -120.7.
double lufs(double power) { return -.691 + 10 * std::log10(std::max(power, 1e-12)); }

// K-weighted powers of overlapping stretches.
std::vector<double> powers(const Stereo& sound, double seconds) {
    // Stretches of .4 seconds are 17640 samples and start every 4410. The hop is at least 1, or
    // the loop below would stand still.
    const size_t length = samples(seconds), hop = std::max<size_t>(1, length / 4);
    // sum[i] holds the weighted energy of both sides in the first i samples, so one subtraction
    // gives that of any stretch. The extra element is the zero at the start.
    std::vector<double> sum(sound.size() + 1);
    for (const Mono* side : {&sound.left, &sound.right}) {
        Filter head = Filter::head(), high = Filter::highPass(38.135, .5003);
        double power = 0;
        for (size_t i = 0; i < side->size(); i++) {
            const double weighted = high(head((*side)[i]));
            power += weighted * weighted;
            sum[i + 1] += power;
        }
    }
    // A sound shorter than one stretch counts as if silence filled it up. So there is a power even
    // for an empty sound, and loudest() can take the maximum.
    if (sound.size() < length) return {sum.back() / length};
    std::vector<double> powers;
    for (size_t i = 0; i + length <= sound.size(); i += hop) powers.push_back((sum[i + length] - sum[i]) / length);
    return powers;
}

double meanAbove(const std::vector<double>& powers, double gate) {
    double sum = 0;
    int count = 0;
    for (double power : powers)
        if (lufs(power) > gate) sum += power, count++;
    return count ? sum / count : 0;
}

} // namespace

Filter Filter::of(double b0, double b1, double b2, double a0, double a1, double a2) {
    Filter filter;
    // Dividing by a0 here spares the filter a division at each sample.
    filter.b0 = b0 / a0, filter.b1 = b1 / a0, filter.b2 = b2 / a0, filter.a1 = a1 / a0, filter.a2 = a2 / a0;
    return filter;
}

Filter Filter::lowPass(double frequency, double q) {
    const double c = std::cos(angle(frequency)), a = width(frequency, q);
    return of((1 - c) / 2, 1 - c, (1 - c) / 2, 1 + a, -2 * c, 1 - a);
}

Filter Filter::highPass(double frequency, double q) {
    const double c = std::cos(angle(frequency)), a = width(frequency, q);
    return of((1 + c) / 2, -1 - c, (1 + c) / 2, 1 + a, -2 * c, 1 - a);
}

Filter Filter::bandPass(double frequency, double q) {
    const double c = std::cos(angle(frequency)), a = width(frequency, q);
    return of(a, 0, -a, 1 + a, -2 * c, 1 - a);
}

Filter Filter::peak(double frequency, double q, double decibels) {
    // The lift works twice, above and below the fraction, hence 40 instead of 20: for 6 dB it is
    // 1.41, and the centre comes out 2 times as strong.
    const double lift = std::pow(10, decibels / 40), c = std::cos(angle(frequency)), a = width(frequency, q);
    return of(1 + a * lift, -2 * c, 1 - a * lift, 1 + a / lift, -2 * c, 1 - a / lift);
}

// A shelf: low tones pass unchanged and the highest grow by the factor high, about 4 dB. It is
// computed from the rate, so it follows if the rate changes.
Filter Filter::head() {
    constexpr double q = .7071752, high = 1.5848647, middle = 1.2587209;
    const double k = std::tan(angle(1681.97445) / 2), k2 = k * k;
    return of(high + middle * k / q + k2, 2 * (k2 - high), high - middle * k / q + k2, 1 + k / q + k2, 2 * (k2 - 1),
              1 - k / q + k2);
}

// The filter comes by value: each call, and so each side of a stereo sound, works on its own copy
// of the memory.
void filter(Mono& sound, Filter filter) {
    for (float& sample : sound) sample = float(filter(sample));
}

void filter(Stereo& sound, const Filter& by) { filter(sound.left, by), filter(sound.right, by); }

void amplify(Stereo& sound, double left, double right) {
    for (float& sample : sound.left) sample *= float(left);
    for (float& sample : sound.right) sample *= float(right);
}

void mix(Stereo& into, const Stereo& sound, double gain) {
    for (size_t i = 0; i < std::min(into.size(), sound.size()); i++) {
        into.left[i] += float(gain * sound.left[i]);
        into.right[i] += float(gain * sound.right[i]);
    }
}

double loudness(const Stereo& sound) {
    const auto all = powers(sound, .4);
    // Two gates: the mean of all above -70 sets a second one 10 lower. Stretches at -20 and -50
    // average -23, so the gate is -33 and the result -20; pauses don't pull it down.
    return lufs(meanAbove(all, std::max(-70.0, lufs(meanAbove(all, -70)) - 10)));
}

double loudest(const Stereo& sound, double seconds) { return lufs(std::ranges::max(powers(sound, seconds))); }

double peak(const Stereo& sound) {
    float peak = 0;
    for (const Mono* side : {&sound.left, &sound.right})
        for (float sample : *side) peak = std::max(peak, std::fabs(sample));
    return peak;
}

// Eight delay lines that feed each other.
Stereo room(const Mono& in, double seconds, double damping, double delay) {
    constexpr std::array<int, 8> lengths = {1116, 1327, 1491, 1617, 1787, 1933, 2053, 2239};
    std::array<Mono, 8> lines;
    std::array<double, 8> decay, damped{};
    std::array<int, 8> at{};
    for (int k = 0; k < 8; k++) {
        lines[k].resize(lengths[k]);
        // Each line loses its share of 60 dB in the given time: 1116 samples at 1.2 seconds give
        // .864 a pass.
        decay[k] = std::pow(10, -3.0 * lengths[k] / rate / seconds);
    }
    Stereo out(in.size());
    const size_t late = samples(delay);
    for (size_t i = 0; i < in.size(); i++) {
        std::array<double, 8> heard;
        double sum = 0;
        for (int k = 0; k < 8; k++) {
            heard[k] = lines[k][at[k]];
            // A low pass in the loop, so high tones die sooner the closer damping is to 1.
            damped[k] += (1 - damping) * (heard[k] - damped[k]);
            sum += damped[k];
        }
        const double entering = i >= late ? in[i - late] : 0;
        for (int k = 0; k < 8; k++) {
            // Taking a quarter of the sum from each of eight lines spreads the sound among them
            // without changing its energy. Only decay and damping make it fade.
            lines[k][at[k]] = float(decay[k] * (damped[k] - sum / 4) + entering);
            if (++at[k] == lengths[k]) at[k] = 0;
        }
        out.left[i] = float((heard[0] - heard[2] + heard[4] - heard[6]) * .35);
        out.right[i] = float((heard[1] - heard[3] + heard[5] - heard[7]) * .35);
    }
    return out;
}

// Needs at least one stem, and all as long as the first.
void limit(std::vector<Stereo*> stems, double ceiling) {
    const size_t size = stems[0]->size(), ahead = samples(.004);
    const double release = 1 - std::exp(-1 / (.12 * rate));
    // The gain comes out as many samples late as it looks ahead, so the curve runs on past the end
    // with gains of 1.
    std::vector<float> needed(size + ahead, 1);
    for (size_t i = 0; i < size; i++) {
        double left = 0, right = 0;
        for (const Stereo* stem : stems) left += stem->left[i], right += stem->right[i];
        needed[i] = float(std::min(1.0, ceiling / std::max({std::fabs(left), std::fabs(right), 1e-9})));
    }
    // The least gain needed soon, slowly released, then averaged over the same time: it never exceeds what is needed.
    std::deque<size_t> least;
    std::vector<float> eased(size + ahead);
    double current = 1, sum = 0;
    for (size_t i = 0; i < size + ahead; i++) {
        while (!least.empty() && needed[least.back()] >= needed[i]) least.pop_back();
        // The gains at these indices rise from front to back, so the front is the least of the
        // current window.
        least.push_back(i);
        if (least.front() + ahead < i) least.pop_front();
        const double target = needed[least.front()];
        current = target < current ? target : current + (target - current) * release;
        eased[i] = float(current);
        // A running sum of the last eased gains; each of them already knew of the sample that is
        // scaled below.
        sum += current - (i >= ahead ? eased[i - ahead] : 0);
        if (i < ahead) continue;
        const double gain = std::min(1.0, sum / ahead);
        for (Stereo* stem : stems) {
            stem->left[i - ahead] *= float(gain);
            stem->right[i - ahead] *= float(gain);
        }
    }
}
