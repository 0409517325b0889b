#include "platform/SoundFile.hpp"

#include <algorithm>
#include <filesystem>
#include <mpg123.h>
#include <sndfile.h>
#include <string_view>
#include <vector>

namespace platform {

namespace {

class AnyFile : public SoundFile {
public:
    explicit AnyFile(const std::string& path)
        : file(sf_open(path.c_str(), SFM_READ, &info), sf_close) {
        if (!file || info.channels < 1 || info.channels >= int(std::size(speakers))) return;
        channels = std::min(info.channels, 2);
        rate = info.samplerate;
        frames = info.frames;
    }

    int64_t read(float* samples, int64_t count) override {
        if (info.channels <= 2) return sf_readf_float(file.get(), samples, count);
        std::vector<float> all(size_t(count * info.channels));
        const int64_t done = sf_readf_float(file.get(), all.data(), count);
        const bool isVorbis = (info.format & SF_FORMAT_SUBMASK) == SF_FORMAT_VORBIS;
        const std::string_view places = (isVorbis ? vorbisSpeakers : speakers)[info.channels];
        std::fill_n(samples, done * 2, 0.0f);
        for (size_t i = 0; i < size_t(done) * places.size(); ++i) {
            const char place = places[i % places.size()];
            float* const both = samples + i / places.size() * 2;
            if (place != 'R') both[0] += all[i] * (place == 'L' ? 1 : 0.7f);
            if (place != 'L') both[1] += all[i] * (place == 'R' ? 1 : 0.7f);
        }
        return done;
    }

    bool isMp3() const { return (info.format & SF_FORMAT_TYPEMASK) == SF_FORMAT_MPEG; }

private:
    // By the number of channels: on the left, on the right or in the middle. Vorbis has an order of its own.
    static constexpr std::string_view speakers[] = {"",      "M",      "LR",      "LRM",     "LRLR",
                                                    "LRMLR", "LRMMLR", "LRMMMLR", "LRMMLRLR"};
    static constexpr std::string_view vorbisSpeakers[] = {"",      "M",      "LR",      "LMR",     "LRLR",
                                                          "LMRLR", "LMRLRM", "LMRLRMM", "LMRLRLRM"};
    SF_INFO info = {};
    std::unique_ptr<SNDFILE, int (*)(SNDFILE*)> file;
};

// libsndfile only guesses how long these are.
class Mp3File : public SoundFile {
public:
    explicit Mp3File(const std::string& path)
        : file(mpg123_new(nullptr, nullptr), mpg123_delete) {
        long herz = 0;
        mpg123_param(file.get(), MPG123_ADD_FLAGS, MPG123_FORCE_FLOAT | MPG123_QUIET, 0);
        if (mpg123_open(file.get(), path.c_str()) != MPG123_OK || mpg123_scan(file.get()) != MPG123_OK ||
            mpg123_getformat(file.get(), &herz, &channels, nullptr) != MPG123_OK)
            return;
        rate = int(herz);
        frames = mpg123_length(file.get());
    }

    int64_t read(float* samples, int64_t count) override {
        const size_t frame = size_t(channels) * sizeof(float);
        size_t done = 0;
        mpg123_read(file.get(), samples, size_t(count) * frame, &done);
        return int64_t(done / frame);
    }

private:
    std::unique_ptr<mpg123_handle, void (*)(mpg123_handle*)> file;
};

// The length of a file that breaks off before it would tell.
int64_t count(SoundFile& file) {
    constexpr int64_t piece = 1 << 16;
    std::vector<float> ignored(size_t(piece * file.channels));
    int64_t frames = 0;
    while (const int64_t read = file.read(ignored.data(), piece)) frames += read;
    return frames;
}

} // namespace

std::unique_ptr<SoundFile> SoundFile::open(const std::string& path) {
    std::error_code error;
    if (!std::filesystem::is_regular_file(path, error)) return nullptr; // opening a pipe would wait for ever
    auto file = std::make_unique<AnyFile>(path);
    if (file->isMp3()) return std::make_unique<Mp3File>(path);
    if (file->frames < SF_COUNT_MAX) return file;
    const int64_t frames = count(*file);
    file = std::make_unique<AnyFile>(path);
    file->frames = frames;
    return file;
}

} // namespace platform
