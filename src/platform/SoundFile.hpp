#pragma once
#include <cstdint>
#include <memory>
#include <string>

namespace platform {

// A sound file while it is read, from its beginning to its end. More than two speakers are laid onto two.
class SoundFile {
public:
    // Null for what can't be read.
    static std::unique_ptr<SoundFile> open(const std::string& path);
    virtual ~SoundFile() = default;

    // The channels in turn, 1 is full volume. Less than `count` at the end, or where the file breaks off.
    virtual int64_t read(float* samples, int64_t count) = 0;

    int channels = 0, rate = 0;
    int64_t frames = 0; // samples of one channel
};

} // namespace platform
