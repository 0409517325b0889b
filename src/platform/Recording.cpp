#include "platform/Recording.hpp"
#include "platform/Machine.hpp"
#include "platform/SoundFile.hpp"
#include "platform/Workers.hpp"
#include <algorithm>
#include <limits>
#include <thread>
#include <vector>

namespace platform {

// The rest of the work on one file.
class Decoding {
public:
    Decoding(std::unique_ptr<SoundFile> file, const std::shared_ptr<Recording>& recording)
        : file(std::move(file))
        , target(recording) {}

    // False when there is no more to do: all is decoded, the file breaks off, or nobody wants the recording any more.
    bool continuePiece() {
        const std::shared_ptr<Recording> recording = target.lock();
        if (!recording) return false;
        const int64_t wanted = std::min(piece, recording->frames - done);
        std::vector<float> buffer(wanted * recording->channels);
        const int64_t read = file->read(buffer.data(), wanted);
        // Lossy formats overshoot: their peaks are cut here, the decoders' own integers would wrap around.
        const auto integer = [](float sample) {
            const float scaled = sample * 32768 + (sample < 0 ? -0.5f : 0.5f);
            return static_cast<int16_t>(scaled < 32767 ? (scaled > -32768 ? scaled : -32768) : 32767);
        };
        const auto end = buffer.begin() + read * recording->channels;
        // Untouched memory is silent and takes no room, and a singer is silent half of the time.
        if (std::any_of(buffer.begin(), end, integer))
            std::transform(buffer.begin(), end, recording->memory.get() + done * recording->channels, integer);
        done = read == wanted ? done + read : recording->frames; // what is missing at the end stays silent
        recording->decoded.store(done, std::memory_order_release);
        recording->decoded.notify_all();
        return done < recording->frames;
    }

    int64_t done = 0;

private:
    static constexpr int64_t piece = 16384;
    std::unique_ptr<SoundFile> file;
    std::weak_ptr<Recording> target;
};

namespace {

// A piece at a time, always of the file of which least is there: every beginning comes early, however much else is
// waiting.
void decode(const std::shared_ptr<Decoding>& decoding) {
    static Workers& decoders = *new Workers(std::clamp<int>(std::thread::hardware_concurrency() / 2, 2, 4));
    const auto piece = [decoding] {
        if (decoding->continuePiece()) decode(decoding);
    };
    decoders.add(piece, decoding->done);
}

// A header may claim anything; no game has a sound of three hours.
constexpr int64_t mostSamples = int64_t{1} << 30;
constexpr int highestRate = 768000;

} // namespace

Recording::Recording(int channels, int rate, int64_t frames, bool silent)
    : channels(channels)
    , rate(rate)
    , frames(frames)
    , memory(silent || frames == 0 ? nullptr : static_cast<int16_t*>(std::calloc(frames * channels, sizeof(int16_t))))
    , decoded(memory ? 0 : frames) {}

std::shared_ptr<const Recording> Recording::load(const std::string& path) {
    auto file = SoundFile::open(path);
    if (!file || file->channels < 1 || file->channels > 2 || file->rate < 1 || file->rate > highestRate) return empty();
    if (file->frames < 1 || file->frames > mostSamples / file->channels) return empty();
    auto recording = std::make_shared<Recording>(file->channels, file->rate, file->frames);
    if (!recording->samples()) return empty();
    Machine::loaded += file->frames * file->channels * int64_t(sizeof(int16_t));
    decode(std::make_shared<Decoding>(std::move(file), recording));
    return recording;
}

std::shared_ptr<const Recording> Recording::empty() {
    static const auto nothing = std::make_shared<const Recording>(2, 44100, 0);
    return nothing;
}

std::shared_ptr<const Recording> Recording::endlessSilence() {
    static const auto silence =
        std::make_shared<const Recording>(1, 1000, std::numeric_limits<int64_t>::max() / 2, true);
    return silence;
}

void Recording::await(int64_t frame) const {
    const int64_t wanted = std::min(frame, frames);
    for (int64_t there = ready(); there < wanted; there = ready()) decoded.wait(there, std::memory_order_acquire);
}

} // namespace platform
