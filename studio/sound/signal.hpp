// The toolbox for sound in memory: filters, loudness (ITU-R BS.1770), a room, a limiter.
#pragma once
#include <cmath>
#include <numbers>
#include <vector>

constexpr int rate = 44100;
constexpr double tau = 2 * std::numbers::pi;

using Mono = std::vector<float>;

struct Stereo {
    Mono left, right;
    explicit Stereo(size_t size = 0)
        : left(size)
        , right(size) {}
    explicit Stereo(const Mono& both)
        : left(both)
        , right(both) {}
    size_t size() const { return left.size(); }
    void resize(size_t size) { left.resize(size), right.resize(size); }
};

inline size_t samples(double seconds) { return size_t(std::max(0.0, seconds) * rate + .5); }
inline double gain(double decibels) { return std::pow(10, decibels / 20); }
inline double frequency(double key) { return 440 * std::exp2((key - 69) / 12); }

class Filter {
public:
    static Filter lowPass(double frequency, double q = .707);
    static Filter highPass(double frequency, double q = .707);
    static Filter bandPass(double frequency, double q);
    static Filter peak(double frequency, double q, double decibels);
    static Filter head(); // what a head does to sound, as the loudness standard has it

    void retune(const Filter& other) { b0 = other.b0, b1 = other.b1, b2 = other.b2, a1 = other.a1, a2 = other.a2; }
    double operator()(double in) {
        const double out = b0 * in + z1;
        z1 = b1 * in - a1 * out + z2;
        z2 = b2 * in - a2 * out;
        return out;
    }

private:
    double b0 = 1, b1 = 0, b2 = 0, a1 = 0, a2 = 0, z1 = 0, z2 = 0;
    static Filter of(double b0, double b1, double b2, double a0, double a1, double a2);
};

void filter(Mono&, Filter);
void filter(Stereo&, const Filter&);
void amplify(Stereo&, double left, double right);
inline void amplify(Stereo& sound, double by) { amplify(sound, by, by); }
void mix(Stereo& into, const Stereo&, double gain = 1);

double loudness(const Stereo&);                // LUFS of the whole
double loudest(const Stereo&, double seconds); // LUFS of the loudest stretch of that length
double peak(const Stereo&);

// What a room of that reverberation time answers; damping 0 to 1.
Stereo room(const Mono&, double seconds, double damping, double delay = .012);

// One gain curve from the sum of the stems, applied to each: together they never clip, whichever is muted.
void limit(std::vector<Stereo*> stems, double ceiling);
