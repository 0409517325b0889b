#include "platform/ComingPicture.hpp"
#include "platform/Workers.hpp"

#include <algorithm>
#include <array>
#include <fstream>
#include <optional>
#include <thread>

namespace platform {

namespace {
Workers& decoders() {
    static Workers& all = *new Workers(std::max(int(std::thread::hardware_concurrency()), 2));
    return all;
}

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
    const uint32_t width = number(16), height = number(20);
    if (std::max(width, height) > Picture::largestSide || width * height > Picture::mostPixels) return {};
    return std::pair(int(width), int(height));
}
} // namespace

ComingPicture::ComingPicture(const std::string& path) {
    if (const auto size = sizeOf(path)) {
        std::tie(width, height) = *size;
        const auto load = std::make_shared<std::packaged_task<Picture()>>([path] { return Picture::load(path); });
        pixels = load->get_future();
        decoders().add([load] { (*load)(); });
        return;
    }
    Picture picture = Picture::load(path);
    width = picture.width;
    height = picture.height;
    std::promise<Picture> here;
    here.set_value(std::move(picture));
    pixels = here.get_future();
}

} // namespace platform
