#pragma once
#include "kit/Canvas.hpp"
#include <vector>

namespace art {

// Pictures that share one file. Equal ones are kept once.
class Pack {
public:
    struct Image {
        int width, height;
        std::vector<uint32_t> pixels;
        bool tile = false; // its edges go on for a pixel around it, so that it joins others without a seam
        bool operator==(const Image&) const = default;
    };
    struct Place {
        int x, y;
    };

    // Returns the picture's number.
    size_t add(Image image);
    // What lies in the box.
    size_t add(const Canvas& canvas, Canvas::Bounds box);
    const Image& operator[](size_t number) const { return images[number]; }
    size_t size() const { return images.size(); }

    // Packs them as small as it gets and returns where each lies.
    std::vector<Place> write(const std::filesystem::path& png) const;

private:
    // Puts every picture into a sheet of this height and returns the sheet's width.
    int arrange(int sheetHeight, std::vector<Place>& places) const;

    std::vector<Image> images;
};

} // namespace art
