#pragma once
#include "kit/Atlas.hpp"
#include "kit/Pen.hpp"
#include <array>

namespace art {

// One frame of a figure; `gloom` takes the lamp off it.
struct Cel {
    Figure figure;
    bool gloom = false;
};
using Motion = std::function<Cel(int frame)>;

// Where a figure stands, how it is drawn, and what its character file says.
struct Sheet {
    std::string name, image; // "bf", "BOYFRIEND"
    int width, height;       // the room of the idle figure
    double size = 1;
    bool left = false; // looks left in its pictures
    std::array<int, 2> position{}, camera{};
    std::string icon;
    unsigned color = 0;
    double shadow = 110; // half as wide as the shadow on the floor
    Color floor = hex(0x2B1238, .42);
};

// Draws a singer's atlas and writes its character file. All its frames have one box, the room of the idle figure, with
// the soles in the middle of the lower edge; gestures reach out of it. So a figure stands still while it sings,
// whichever way it looks, and needs no offsets.
class Character {
public:
    explicit Character(const Sheet& sheet)
        : sheet(sheet) {}

    // `frames` names them in the atlas.
    void add(const std::string& animation, const std::string& frames, int count, const Motion& motion,
             bool loop = false);
    void write(const std::filesystem::path& assets) const;

private:
    struct Animation {
        std::string name, frames;
        bool loop;
    };
    void writeFile(const std::filesystem::path& path) const;

    Sheet sheet;
    Atlas atlas;
    std::vector<Animation> animations;
};

// The flat ellipse under a figure.
void shadow(cairo_t* cr, Point at, double radius, Color color = hex(0x2B1238, .42));
// Throws if something reaches the border of the canvas, for there it is cut off.
void expectWhole(const Canvas& canvas, const std::string& name);

} // namespace art
