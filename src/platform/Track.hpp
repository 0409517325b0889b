#pragma once
#include "platform/Recording.hpp"
#include <array>
#include <atomic>
#include <memory>

namespace platform {

// Where a recording stands: at `at` ms when the mixer reaches its sample `from`, and `step` ms further each sample.
struct Line {
    int64_t from = 0;
    double at = 0;
    double step = 0;
    unsigned start = 0; // counts the starts and seeks of the voice: the one that this line belongs to
    unsigned ends = 0;  // how often the end was reached since then
    bool over = false;

    double position(double sample) const { return at + (sample - from) * step; }
};

struct Gains {
    float left = 0, right = 0;
};

// The mixing side of a voice. All but `lines` belongs to the thread that mixes.
struct Track {
    explicit Track(std::shared_ptr<const Recording> recording)
        : recording(std::move(recording)) {}
    ~Track() { recording->release(heldFrom, heldTo); }

    void begin(int64_t now); // from where its line is now
    void changeStep(int64_t now);
    // Adds the next samples to `out`, left and right in turn; without `out` only the time passes.
    void mix(float* out, int64_t now, int count);
    bool finished() const;

    // Holds what it plays from now on: some seconds, so that no busy machine makes it wait.
    void hold(int64_t now);
    // Whether enough of that is there to play on for a moment.
    bool ready(int64_t now) const { return recording->ready(frameAt(now), frameAt(now, soon)); }
    void await(int64_t now) const { recording->await(frameAt(now), frameAt(now, soon)); }

    const std::shared_ptr<const Recording> recording;
    Track* next = nullptr;
    bool linked = false;
    bool waiting = false;  // for the beginnings of all that start with it
    bool begins = false;   // its own is there
    bool stopping = false; // fades out within one block
    uint64_t group = 0;    // those that start together
    Line line;
    double step = 0; // that of the line, once it runs
    bool looped = false;
    Gains gains, target;

    // What the voice gets to know: every change of the line, to be taken when its first sample is heard.
    struct {
        std::array<Line, 16> ring;
        std::atomic<unsigned> written = 0, taken = 0;
    } lines;

private:
    static constexpr double soon = 400;                   // ms, so that a busy machine leaves no gap
    int64_t frameAt(int64_t now, double ahead = 0) const; // of the recording, where the line is or will be
    int samplesToEnd(int64_t now, int most) const;
    void reachEnd(int64_t now);
    void render(float* out, double position, int count, Gains slope);
    std::array<float, 2> sampleAt(double index) const;
    float sample(int64_t index, int channel) const;
    void tell();

    bool untold = false;
    int64_t heldFrom = 0, heldTo = 0; // pieces of the recording
};

// What one voice is to do from the first sample of the batch on.
struct Order {
    Track* track;
    bool plays;
    unsigned start;
    double at;
    const Track* beside;
    double step;
    Gains gains;
    bool looped;
};

} // namespace platform
