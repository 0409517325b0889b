#pragma once
#include "platform/Picture.hpp"
#include <future>

namespace platform {

// A picture on its way from a file: its size is known at once, its pixels are decoded on all cores.
class ComingPicture {
public:
    ComingPicture() = default;
    // Throws like Picture::load where a look at the file shows it. A picture of more than `mostPixels` comes smaller.
    ComingPicture(const std::string& path, int64_t mostPixels);

    bool expected() const { return pixels.valid(); }
    bool ready() const { return pixels.wait_for(std::chrono::seconds(0)) == std::future_status::ready; }
    Picture take() { return pixels.get(); } // waits, and throws like Picture::load

    int width = 0; // of the file
    int height = 0;
    int times = 1; // smaller than that

private:
    std::future<Picture> pixels;
};

} // namespace platform
