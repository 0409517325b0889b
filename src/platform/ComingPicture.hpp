#pragma once
#include "platform/Picture.hpp"
#include <future>

namespace platform {

// A picture on its way from a file: its size is known at once, its pixels are decoded on all cores.
class ComingPicture {
public:
    ComingPicture() = default;
    explicit ComingPicture(const std::string& path); // throws like Picture::load where a look at the file shows it

    bool expected() const { return pixels.valid(); }
    bool ready() const { return pixels.wait_for(std::chrono::seconds(0)) == std::future_status::ready; }
    Picture take() { return pixels.get(); } // waits, and throws like Picture::load

    int width = 0;
    int height = 0;

private:
    std::future<Picture> pixels;
};

} // namespace platform
