#pragma once
#include "kit/Pack.hpp"
#include <functional>
#include <string>
#include <vector>

namespace art {

// Collects the frames of animations, trims them, keeps equal ones once and packs them into a picture with a Sparrow
// description beside it.
class Atlas {
public:
    // The frame gets the next free number behind its name. Up to `bleed` pixels may be drawn outside its box.
    void add(const std::string& name, int width, int height, const std::function<void(cairo_t*)>& draw, int bleed = 0);
    void add(const std::string& name, const Canvas& frame, int bleed = 0);
    // A frame that joins others without a seam: it isn't trimmed, and its edges go on for a pixel around it.
    void addTile(const std::string& name, int width, int height, const std::function<void(cairo_t*)>& draw);

    // The path is that of both files, without an ending.
    void write(const std::filesystem::path& path) const;

private:
    // The whole frame, and where in it the trimmed image lies.
    struct Box {
        int left, top, width, height;
    };
    struct Frame {
        std::string name;
        size_t image;
        Box box;
    };
    void addFrame(const std::string& name, size_t image, Box box);

    Pack images;
    std::vector<Frame> frames;
};

} // namespace art
