#include "platform/Recording.hpp"
#include "platform/Machine.hpp"
#include "platform/SoundFile.hpp"
#include <algorithm>
#include <limits>
#include <mutex>
#include <sys/mman.h>
#include <thread>
#include <vector>

namespace platform {

namespace {
constexpr int beginning = 4; // seconds that stay: all of most effects, and music starts at once

// A header may claim anything; no game has a sound of three hours.
constexpr int64_t mostSamples = int64_t{1} << 30;
constexpr int highestRate = 768000;

// Untouched memory is silent and takes no room, unless the system hands it out in large pages.
int16_t* reserve(size_t bytes) {
    void* const memory =
        mmap(nullptr, bytes, PROT_READ | PROT_WRITE, MAP_PRIVATE | MAP_ANONYMOUS | MAP_NORESERVE, -1, 0);
    if (memory == MAP_FAILED) return nullptr;
    madvise(memory, bytes, MADV_NOHUGEPAGE);
    return static_cast<int16_t*>(memory);
}
} // namespace

// Threads that decode a piece at a time, always of the recording that will need one first.
class Decoders {
public:
    Decoders() {
        const int threads = std::clamp<int>(std::thread::hardware_concurrency() / 2, 2, 4);
        for (int i = 0; i < threads; ++i) std::thread([this] { run(); }).detach();
    }
    void add(const std::shared_ptr<Recording>& recording) {
        {
            const std::lock_guard lock(mutex);
            std::erase_if(recordings, [](const auto& known) { return known.expired(); });
            recordings.push_back(recording);
        }
        wake();
    }
    void wake() {
        ++calls;
        calls.notify_one();
    }

private:
    [[noreturn]] void run() {
        for (;;) {
            const int before = calls;
            const auto recording = choose();
            if (!recording) {
                calls.wait(before);
                continue;
            }
            recording->asked = false;
            if (recording->work()) recording->asked = true;
            const std::lock_guard lock(mutex);
            recording->busy = false;
        }
    }
    std::shared_ptr<Recording> choose() {
        const std::lock_guard lock(mutex);
        std::shared_ptr<Recording> first;
        for (const auto& known : recordings) {
            const auto recording = known.lock();
            if (!recording || recording->busy || !recording->asked) continue;
            if (!first || recording->missing().distance < first->missing().distance) first = recording;
        }
        if (first) first->busy = true;
        return first;
    }

    std::mutex mutex;
    std::vector<std::weak_ptr<Recording>> recordings;
    std::atomic<int> calls = 0;
};

namespace {
Decoders& decoders() {
    static Decoders& all = *new Decoders; // their threads run until the process ends
    return all;
}
} // namespace

Recording::Recording(int channels, int rate, int64_t frames)
    : channels(channels)
    , rate(rate)
    , frames(frames)
    , count(0)
    , memory(nullptr) {}

Recording::Recording(std::unique_ptr<SoundFile> opened)
    : channels(opened->channels)
    , rate(opened->rate)
    , frames(opened->frames)
    , file(std::move(opened))
    , count((frames + piece - 1) / piece)
    , memory(reserve(size_t(count * piece * channels) * sizeof(int16_t)))
    , pieces(std::make_unique<Piece[]>(size_t(count))) {
    for (int64_t i = 0; i < count && i * piece < beginning * rate; ++i) pieces[i].holders = 1;
    kept = count > 0 && pieces[count - 1].holders == 1;
}

Recording::~Recording() {
    if (memory) munmap(memory, size_t(count * piece * channels) * sizeof(int16_t));
}

std::shared_ptr<const Recording> Recording::load(const std::string& path) {
    auto file = SoundFile::open(path);
    if (!file || file->channels < 1 || file->channels > 2 || file->rate < 1 || file->rate > highestRate) return empty();
    if (file->frames < 1 || file->frames > mostSamples / file->channels) return empty();
    const auto recording = std::make_shared<Recording>(std::move(file));
    if (!recording->memory) return empty();
    decoders().add(recording);
    return recording;
}

std::shared_ptr<const Recording> Recording::empty() {
    static const auto nothing = std::make_shared<const Recording>(2, 44100, 0);
    return nothing;
}

std::shared_ptr<const Recording> Recording::endlessSilence() {
    static const auto silence = std::make_shared<const Recording>(1, 1000, std::numeric_limits<int64_t>::max() / 2);
    return silence;
}

bool Recording::ready(int64_t from, int64_t to) const {
    for (int64_t i = from / piece; i < count && i * piece < to; ++i)
        if (!pieces[i].there) return false;
    return true;
}

void Recording::await(int64_t from, int64_t to) const {
    for (int before = arrived; !ready(from, to); before = arrived) arrived.wait(before);
}

void Recording::hold(int64_t first, int64_t end) const {
    bool complete = true;
    for (int64_t i = first; i < std::min(end, count); ++i) {
        ++pieces[i].holders;
        complete &= pieces[i].there;
    }
    if (complete) return;
    wanted = first;
    ask();
}

void Recording::release(int64_t first, int64_t end) const {
    bool idle = false;
    for (int64_t i = first; i < std::min(end, count); ++i) idle |= --pieces[i].holders == 0;
    if (idle) ask();
}

void Recording::keep() const {
    if (kept) return;
    hold(0, count);
    kept = true;
    ask();
}

void Recording::ask() const {
    asked = true;
    decoders().wake();
}

Recording::Missing Recording::missing() const {
    const int64_t from = wanted;
    for (int64_t far = 0; far < count; ++far) {
        const int64_t index = (from + far) % count;
        if (pieces[index].holders > 0 && !pieces[index].there) return {index, far};
    }
    return {count, count};
}

bool Recording::work() {
    const bool all = kept;
    for (int64_t i = 0; i < count; ++i)
        if (pieces[i].there && pieces[i].holders == 0) drop(i);
    if (const int64_t index = missing().index; index < count) decode(index);
    const bool done = missing().index == count;
    if (done && all) file->close(); // hundreds of effects would be more files than a program may have open
    return !done;
}

void Recording::decode(int64_t index) {
    const int64_t size = std::min(piece, frames - index * piece);
    std::vector<float> buffer(size_t(size * channels));
    const bool found = next == index || file->seek(index * piece);
    const int64_t read = found ? file->read(buffer.data(), size) : 0;
    next = read == size ? index + 1 : -1; // behind a damaged place the file stands anywhere
    // Lossy formats overshoot: their peaks are cut here, the decoders' own integers would wrap around.
    const auto integer = [](float sample) {
        const float scaled = sample * 32768 + (sample < 0 ? -0.5f : 0.5f);
        return static_cast<int16_t>(scaled < 32767 ? (scaled > -32768 ? scaled : -32768) : 32767);
    };
    const auto end = buffer.begin() + read * channels; // what is missing, where a file is damaged, stays silent
    if (std::any_of(buffer.begin(), end, integer))     // a singer is silent half of the time
        std::transform(buffer.begin(), end, memory + index * piece * channels, integer);
    Machine::loaded += int64_t(buffer.size() * sizeof(int16_t));
    pieces[index].there = true;
    ++arrived;
    arrived.notify_all();
}

// Who holds it just now sees that it isn't there, or is seen here.
void Recording::drop(int64_t index) {
    pieces[index].there = false;
    if (pieces[index].holders > 0) pieces[index].there = true;
    else madvise(memory + index * piece * channels, size_t(piece * channels) * sizeof(int16_t), MADV_DONTNEED);
}

} // namespace platform
