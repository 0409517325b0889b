#pragma once
#include <atomic>
#include <cstdint>
#include <cstdlib>
#include <memory>
#include <string>

namespace platform {

// A sound file as 16-bit samples, shared by all who play it. Its length is known at once; the samples are decoded in
// the background, the beginnings of all recordings first.
class Recording {
public:
    // A file that can't be read gives an empty recording.
    static std::shared_ptr<const Recording> load(const std::string& path);
    static std::shared_ptr<const Recording> empty();
    // What runs in the place of missing music: no sound and no end.
    static std::shared_ptr<const Recording> endlessSilence();

    Recording(int channels, int rate, int64_t frames, bool silent = false);

    const int channels;
    const int rate;
    const int64_t frames;                                    // samples of one channel
    double length() const { return frames * 1000.0 / rate; } // ms

    // The channels in turn. What isn't decoded yet is 0; null when there is nothing to hear.
    const int16_t* samples() const { return memory.get(); }
    int64_t ready() const { return decoded.load(std::memory_order_acquire); }
    void await(int64_t frame) const; // until everything before this one is decoded

private:
    friend class Decoding;
    struct Free {
        void operator()(int16_t* samples) const { std::free(samples); }
    };
    const std::unique_ptr<int16_t[], Free> memory;
    std::atomic<int64_t> decoded = 0;
};

} // namespace platform
