/*
 * Reads sound files through libvorbisfile, libsndfile or mpg123 and hands out interleaved float
 * frames of one or two channels. `open` picks the reader: Vorbis is tried first, then libsndfile's
 * view of the format decides whether mpg123 takes over. A reader's constructor calls `describe`
 * only once its library has accepted the file, so 0 channels mark one that gave up. After that
 * `read` draws frames through the reader's own `decode` and folds them where the file has more
 * than two speakers.
 */
#include "platform/SoundFile.hpp"

#include <algorithm>
#include <filesystem>
#include <mpg123.h>
#include <sndfile.h>
#include <vector>
#include <vorbis/vorbisfile.h>

namespace platform {

// `places` is kept as a view, not copied, so it must outlive the object; the readers pass string
// literals. Its letters stand in the order in which `decode` delivers the speakers.
void SoundFile::describe(std::string_view places, int newRate, int64_t newFrames) {
    speakers = places;
    channels = std::min(int(places.size()), 2);
    rate = newRate;
    frames = newFrames;
}

int64_t SoundFile::read(float* samples, int64_t count) {
    if (speakers.size() <= 2) return decode(samples, count);
    // `decode` writes all speakers, which wouldn't fit into the caller's buffer with its two
    // channels.
    std::vector<float> all(size_t(count) * speakers.size());
    const int64_t done = decode(all.data(), count);
    // The loop below adds to what is there, so the frames that were read must start at 0. What
    // lies behind them in the buffer stays untouched.
    std::fill_n(samples, done * 2, 0.0f);
    // With LRMLR, i = 7 is frame 1 (7 / 5) and speaker 2 (7 % 5): M, so 0.7 of it goes to both
    // sides. The sum isn't limited: full volume everywhere gives 1 + 0.7 + 1 = 2.7.
    for (size_t i = 0; i < size_t(done) * speakers.size(); ++i) {
        const char place = speakers[i % speakers.size()];
        float* const both = samples + i / speakers.size() * 2;
        if (place != 'R') both[0] += all[i] * (place == 'L' ? 1 : 0.7f);
        if (place != 'L') both[1] += all[i] * (place == 'R' ? 1 : 0.7f);
    }
    return done;
}

namespace {

class AnyFile : public SoundFile {
public:
    explicit AnyFile(const std::string& path)
        : path(path)
        , file(sf_open(path.c_str(), SFM_READ, &info), sf_close) {
        // The index is the number of channels, in the order libsndfile delivers them. More than 8
        // have no entry and leave the file undescribed.
        constexpr std::string_view speakers[] = {"",      "M",      "LR",      "LRM",     "LRLR",
                                                 "LRMLR", "LRMMLR", "LRMMMLR", "LRMMLRLR"};
        if (file && info.channels > 0 && info.channels < int(std::size(speakers)))
            describe(speakers[info.channels], info.samplerate, info.frames);
    }
    int64_t decode(float* samples, int64_t count) override { return sf_readf_float(file.get(), samples, count); }
    bool seek(int64_t frame) override {
        if (sf_seek(file.get(), frame, SEEK_SET) == frame) return true;
        // The reopened file stands at its beginning, not at `frame`, hence the false below. With
        // another number of channels sf_readf_float would write more or less than the buffers were
        // made for.
        SF_INFO found = {};
        file.reset(sf_open(path.c_str(), SFM_READ, &found)); // after one place that isn't there, FLAC finds no other
        if (found.channels != info.channels) file.reset();   // somebody has replaced it
        return false;
    }
    void close() override { file.reset(); }

    // Both look only at `info`, so they answer even if the file wasn't described. This one goes by
    // the container, the next by the coding inside it.
    bool isMp3() const { return (info.format & SF_FORMAT_TYPEMASK) == SF_FORMAT_MPEG; }
    bool isVorbis() const { return (info.format & SF_FORMAT_SUBMASK) == SF_FORMAT_VORBIS; }

private:
    const std::string path;
    // Must stay above `file`: members are initialised in this order, and sf_open fills this in
    // while `file` is made. Placed below, it would be zeroed again afterwards.
    SF_INFO info = {};
    std::unique_ptr<SNDFILE, int (*)(SNDFILE*)> file;
};

// libsndfile is slower to open these and doesn't find every place in them.
class VorbisFile : public SoundFile {
public:
    explicit VorbisFile(const std::string& path) {
        if (ov_fopen(path.c_str(), &file) != 0) return;
        // Vorbis puts the middle between left and right: three channels are L, M, R here, but L,
        // R, M in the table for libsndfile.
        constexpr std::string_view speakers[] = {"",      "M",      "LR",      "LMR",     "LRLR",
                                                 "LMRLR", "LMRLRM", "LMRLRMM", "LMRLRLRM"};
        const vorbis_info& info = *ov_info(&file, -1);
        if (info.channels < int(std::size(speakers)))
            describe(speakers[info.channels], int(info.rate), ov_pcm_total(&file, -1));
        all = info.channels;
    }
    ~VorbisFile() override { VorbisFile::close(); }

    // One call of the library gives only a part, so this repeats until `count` is reached. Asked
    // for 1000 frames at 5000 while the library already stands at 5300, it writes 300 silent
    // frames and then decodes up to 700.
    int64_t decode(float* samples, int64_t count) override {
        const int64_t end = at + count;
        while (at < end) {
            // The library jumps over damage. What it leaves out is silent, so that the rest stays in time.
            const int64_t lost = std::max<int64_t>(ov_pcm_tell(&file) - at, 0);
            // A gap as long as what is still wanted ends the read here; a longer one, filled in
            // whole, would run past the caller's buffer.
            if (lost >= end - at) break;
            samples = std::fill_n(samples, lost * all, 0.0f);
            at += lost;

            float** decoded = nullptr;
            const long part = ov_read_float(&file, &decoded, int(end - at), nullptr);
            // Nothing was decoded, but the library has moved on; the next round measures the gap
            // with ov_pcm_tell.
            if (part == OV_HOLE) continue;
            closeIfBroken(part);
            // A chained file may go on with another number of channels, which `all` and the
            // speakers no longer fit. The order matters: if the file was just closed, `part` is
            // negative and ov_info isn't asked.
            if (part <= 0 || ov_info(&file, -1)->channels != all) break;
            for (long i = 0; i < part; ++i)
                for (int channel = 0; channel < all; ++channel) *samples++ = decoded[channel][i];
            at += part;
        }
        return count - (end - at);
    }
    bool seek(int64_t frame) override {
        const int result = ov_pcm_seek(&file, frame);
        closeIfBroken(result);
        at = frame;
        return result == 0;
    }
    void close() override { ov_clear(&file); }

private:
    // After a header that it can't use, the library would crash at the next call.
    void closeIfBroken(long result) {
        if (result == OV_EBADLINK) close();
    }

    // Zeroed, because the destructor runs ov_clear even if the file couldn't be opened.
    OggVorbis_File file = {};
    int all = 0;    // channels
    int64_t at = 0; // the next frame
};

// libsndfile only guesses how long these are.
class Mp3File : public SoundFile {
public:
    explicit Mp3File(const std::string& path)
        : file(mpg123_new(nullptr, nullptr), mpg123_delete) {
        constexpr long before = 8; // frames to decode before a place, until it sounds as if all had been
        long herz = 0;
        // `decode` counts in sizeof(float), so the output has to be float whatever the library's
        // default is. The parameters must be set before the file is opened.
        mpg123_param(file.get(), MPG123_ADD_FLAGS, MPG123_FORCE_FLOAT | MPG123_QUIET, 0);
        mpg123_param(file.get(), MPG123_PREFRAMES, before, 0);
        // The scan goes through the whole file, which makes mpg123_length exact. Asking for the
        // format also keeps the first mpg123_read from returning with a notice of a new format
        // instead of samples.
        if (mpg123_open(file.get(), path.c_str()) != MPG123_OK || mpg123_scan(file.get()) != MPG123_OK ||
            mpg123_getformat(file.get(), &herz, &all, nullptr) != MPG123_OK)
            return;
        describe(all == 1 ? "M" : "LR", int(herz), mpg123_length(file.get()));
    }

    // mpg123 counts bytes: in stereo a frame has 8, so 4000 bytes make 500 frames. The result code
    // isn't needed, as `done` also tells how much came before the end.
    int64_t decode(float* samples, int64_t count) override {
        const size_t frame = size_t(all) * sizeof(float);
        size_t done = 0;
        mpg123_read(file.get(), samples, size_t(count) * frame, &done);
        return int64_t(done / frame);
    }
    bool seek(int64_t frame) override { return mpg123_seek(file.get(), frame, SEEK_SET) == frame; }
    void close() override { file.reset(); }

private:
    std::unique_ptr<mpg123_handle, void (*)(mpg123_handle*)> file;
    int all = 0; // channels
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
    if (auto vorbis = std::make_unique<VorbisFile>(path); vorbis->channels > 0) return vorbis;
    auto file = std::make_unique<AnyFile>(path);
    if (file->isMp3()) return std::make_unique<Mp3File>(path);
    if (file->isVorbis()) return nullptr; // too broken for its own library; libsndfile would crash on it
    // libsndfile gives SF_COUNT_MAX as the length when the header doesn't tell it.
    if (file->frames < SF_COUNT_MAX) return file;
    const int64_t frames = count(*file);
    file->seek(0);
    file->frames = frames;
    return file;
}

} // namespace platform
