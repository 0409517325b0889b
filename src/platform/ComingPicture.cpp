/*
 * Reads a PNG's size from its header on the calling thread and leaves the decoding to background
 * threads, which hand the pixels over through a future. A file that doesn't pass the quick look is
 * loaded on the spot, and its future is ready from the start. Either way the size and the divisor
 * are set when the constructor returns.
 */
#include "platform/ComingPicture.hpp"

#include <algorithm>
#include <array>
#include <cmath>
#include <condition_variable>
#include <deque>
#include <fstream>
#include <mutex>
#include <optional>
#include <thread>

namespace platform {

namespace {
// Threads that load one picture after the other until the process ends.
class Loaders {
public:
    Loaders() {
        // hardware_concurrency() may return 0 when it can't tell.
        for (unsigned i = std::max(std::thread::hardware_concurrency(), 2u); i > 0; --i)
            std::thread([this] { run(); }).detach();
    }
    std::future<Picture> add(const std::string& path, int times) {
        std::packaged_task<Picture()> job([=] { return Picture::load(path, times); });
        // The future has to be taken before the job is moved into the queue. An exception in the
        // job is kept in it and comes out in take(), so it doesn't end the thread.
        auto picture = job.get_future();
        {
            const std::lock_guard lock(mutex);
            waiting.push_back(std::move(job));
        }
        arrived.notify_one();
        return picture;
    }

private:
    [[noreturn]] void run() {
        for (;;) {
            std::unique_lock lock(mutex);
            arrived.wait(lock, [this] { return !waiting.empty(); });
            auto job = std::move(waiting.front());
            waiting.pop_front();
            // Decoding happens without the lock, or the threads would work one at a time.
            lock.unlock();
            job();
        }
    }

    std::mutex mutex;
    std::condition_variable arrived;
    std::deque<std::packaged_task<Picture()>> waiting;
};

// The size that a PNG claims, if it is one and seems to be whole.
std::optional<std::pair<int, int>> sizeOf(const std::string& path) {
    constexpr std::string_view begin = "\x89PNG", end = "IEND\xAE\x42\x60\x82";
    std::array<char, 24> first;
    std::array<char, end.size()> last;
    std::ifstream file(path, std::ios::binary);
    file.read(first.data(), first.size());
    file.seekg(-std::streamoff(last.size()), std::ios::end);
    file.read(last.data(), last.size());
    if (!file || !std::equal(begin.begin(), begin.end(), first.begin()) || !std::ranges::equal(last, end)) return {};
    const auto number = [&](size_t at) {
        return uint32_t(uint8_t(first[at])) << 24 | uint8_t(first[at + 1]) << 16 | uint8_t(first[at + 2]) << 8 |
               uint8_t(first[at + 3]);
    };
    // A PNG has 8 bytes of signature, then the length and name of its first chunk, 4 bytes each;
    // width and height follow, big-endian.
    const uint32_t width = number(16), height = number(20);
    if (std::max(width, height) > Picture::largestSide || width * height > Picture::mostPixels) return {};
    return std::pair(int(width), int(height));
}
} // namespace

ComingPicture::ComingPicture(const std::string& path, int64_t mostPixels) {
    const auto measure = [&](int fileWidth, int fileHeight) {
        width = fileWidth;
        height = fileHeight;
        // The divisor counts per side, hence the root: 4000 × 3000 with 3,000,000 allowed gives
        // √4, so 2. Rounding up keeps the result within the limit.
        times = std::max(1, int(std::ceil(std::sqrt(double(width) * height / double(mostPixels)))));
    };
    if (const auto size = sizeOf(path)) {
        // Never destroyed, because the detached threads still use its mutex while the process
        // ends.
        static Loaders& loaders = *new Loaders;
        measure(size->first, size->second);
        pixels = loaders.add(path, times);
        return;
    }
    Picture picture = Picture::load(path);
    // Measured before shrinking, as width and height are those of the file.
    measure(picture.width, picture.height);
    if (times > 1) picture = picture.shrunk(times);
    std::promise<Picture> here;
    here.set_value(std::move(picture));
    pixels = here.get_future();
}

} // namespace platform
