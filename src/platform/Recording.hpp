#pragma once
#include <atomic>
#include <cstdint>
#include <memory>
#include <string>

namespace platform {

class SoundFile;

// A sound file as 16-bit samples, shared by all who play it. Its length is known at once, the samples are decoded in
// the background. The beginning stays; the rest is there only while somebody holds it.
class Recording {
public:
    // A file that can't be read gives an empty recording.
    static std::shared_ptr<const Recording> load(const std::string& path);
    static std::shared_ptr<const Recording> empty();
    // What runs in the place of missing music: no sound and no end.
    static std::shared_ptr<const Recording> endlessSilence();

    Recording(int channels, int rate, int64_t frames);
    explicit Recording(std::unique_ptr<SoundFile> file);
    ~Recording();

    const int channels;
    const int rate;
    const int64_t frames;                                    // samples of one channel
    double length() const { return frames * 1000.0 / rate; } // ms

    // The channels in turn. What isn't there is 0; null when there is nothing to hear.
    const int16_t* samples() const { return memory; }
    bool ready(int64_t from, int64_t to) const;
    void await(int64_t from, int64_t to) const;

    // Pieces of equal length, counted from 0. Whoever holds one releases it, too. Neither takes a lock.
    static constexpr int64_t piece = 16384;
    void hold(int64_t first, int64_t end) const;
    void release(int64_t first, int64_t end) const;
    void keep() const; // all, for good

private:
    friend class Decoders;
    struct Piece {
        std::atomic<int> holders = 0;
        std::atomic<bool> there = false;
    };

    struct Missing {
        int64_t index, distance; // behind the piece that was asked for last
    };
    Missing missing() const; // the next piece that is held and not there, `count` for none
    void ask() const;
    bool work(); // a step; false when there is nothing to do
    void decode(int64_t index);
    void drop(int64_t index);

    const std::unique_ptr<SoundFile> file;
    const int64_t count; // of pieces
    int16_t* const memory;
    const std::unique_ptr<Piece[]> pieces;
    int64_t next = 0;  // the piece at which the file stands
    bool busy = false; // with one of the decoders

    mutable std::atomic<int64_t> wanted = 0; // the piece that was asked for last
    mutable std::atomic<bool> asked = true;  // there may be something to do
    mutable std::atomic<int> arrived = 0;    // counts the pieces that came
    mutable std::atomic<bool> kept = false;
};

} // namespace platform
