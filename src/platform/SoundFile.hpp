#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

namespace platform {

// A sound file while it is read. More than two speakers are laid onto two.
class SoundFile {
public:
    // Null for what can't be read.
    static std::unique_ptr<SoundFile> open(const std::string& path);
    virtual ~SoundFile() = default;

    // The channels in turn, 1 is full volume. Less than `count` at the end, or where the file breaks off.
    int64_t read(float* samples, int64_t count);
    virtual bool seek(int64_t frame) = 0; // false where there is nothing to read
    virtual void close() = 0;             // once all that is wanted has been read

    int channels = 0, rate = 0;
    int64_t frames = 0; // samples of one channel

protected:
    // Where each speaker of the file stands: on the left, on the right or in the middle (L, R, M).
    void describe(std::string_view speakers, int rate, int64_t frames);
    virtual int64_t decode(float* samples, int64_t count) = 0; // of all speakers

private:
    std::string_view speakers;
};

} // namespace platform
