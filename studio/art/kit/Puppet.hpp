#pragma once
#include "kit/Pack.hpp"
#include "kit/Pen.hpp"
#include <map>
#include <string>

namespace art {

// An animation of pieces that a time line moves about, written as the folder of a texture atlas.
class Puppet {
public:
    struct Part {
        size_t piece;
        Matrix place = {};
        bool operator==(const Part&) const = default;
    };

    // A picture drawn around (0, 0), up to `reach` away from it.
    size_t piece(const std::function<void(cairo_t*)>& draw, int reach);
    // The next frames of a symbol; the last part lies on top.
    void show(const std::string& symbol, const std::vector<Part>& parts, int frames = 1);
    void write(const std::filesystem::path& folder) const;

private:
    struct Piece {
        size_t image;
        int left, top;
    };
    struct Picture {
        std::vector<Part> parts;
        int frames;
    };

    Pack images;
    std::vector<Piece> pieces;
    std::map<std::string, std::vector<Picture>> symbols;
};

} // namespace art
