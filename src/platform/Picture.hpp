#pragma once
#include <cstdint>
#include <span>
#include <string>
#include <vector>

namespace platform {

// A decoded picture in memory: rows from top to bottom, one 32-bit number a pixel with red in its lowest byte and alpha
// in its highest. The colours are premultiplied by alpha, which is what the GPU takes as it is. May be made on any
// thread.
struct Picture {
    static constexpr int largestSide = 16384;
    static constexpr int mostPixels = 1 << 26; // 256 MB; a file of 32 KB may unpack to more

    int width = 0;
    int height = 0;
    std::vector<uint32_t> pixels;

    Picture() = default;
    Picture(int width, int height, uint32_t pixel = 0);

    // Reads PNG and JPEG, `times` smaller if wanted. Throws std::runtime_error with one clear line for anything that
    // can't be shown.
    static Picture load(const std::string& path, int times = 1);
    static Picture decode(std::span<const uint8_t> file, int times = 1);
    void savePng(const std::string& path) const;

    // Colours as the game knows them, 0xAARRGGBB and not premultiplied. Outside of the picture there is 0.
    uint32_t color(int x, int y) const;
    static uint32_t pixelOf(uint32_t color);
    static uint32_t colorOf(uint32_t pixel);

    // Replaces what is there; the part outside of the picture is left out.
    void fill(int x, int y, int width, int height, uint32_t pixel);

    Picture shrunk(int times) const;               // each pixel is the middle of a block
    Picture enlarged(int width, int height) const; // without new colours
};

} // namespace platform
