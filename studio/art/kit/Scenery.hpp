#pragma once
#include "kit/Canvas.hpp"
#include "kit/Shape.hpp"
#include <random>
#include <string_view>

// What stands behind the figures: soft, flat, without outlines, told apart by tone.
namespace art {

// A layer of a stage: where the program puts its picture, how fast it scrolls, how much it is enlarged.
struct Layer {
    const char* file;
    int width, height;
    double x, y, scroll, enlarged = 1;
    double camera = 640; // where it looks between the singers; 580 down
};
// Lets a layer be drawn as the screen shows it at rest, 1280 x 720, when stages are seen at .9 of their size. The wall
// meets the floor at SEAM.
void toScreen(cairo_t* cr, const Layer& layer);
constexpr double SEAM = 528;
using Scene = void (*)(cairo_t*);
void drawLayer(const std::filesystem::path& images, const Layer& layer, Scene scene);
// The same behind three friends in the story menu.
void drawMenuScene(const std::filesystem::path& images, const std::string& stage, Scene scene);

// The same numbers on every machine.
class Dice {
public:
    explicit Dice(unsigned seed)
        : engine(seed) {}
    int below(int n) { return int(engine() % unsigned(n)); }
    double between(double low, double high) { return low + (high - low) * (engine() % 10007) / 10006.0; }

private:
    std::minstd_rand engine;
};

struct Stop {
    double at;
    Color color;
};
void fade(cairo_t* cr, const Path& path, Point from, Point to, const std::vector<Stop>& stops);
// A soft spot of light, as high as `flatten` of its width.
void glow(cairo_t* cr, Point at, double radius, double flatten, Color color);

// A row of cut-out houses; each roof is a letter: g gable, f flat, d dome, s steeple, m the metronome tower.
struct Town {
    double x, base, unit;
    std::string_view roofs;
    Color wall, window;
    unsigned seed;
};
void town(cairo_t* cr, const Town& town);

// Somebody in a crowd, standing at (0, 0) and about 230 high. Flat, and sunk into the colour of the air around.
struct Townsman {
    int kind; // of ears and faces; any number
    Color coat, air;
    double haze = .35;   // how much of the air
    double stretch = 0;  // -1 squashed on the beat, 1 on tiptoe
    bool cheers = false; // both arms up
    bool behind = false; // seen from behind
};
void draw(cairo_t* cr, const Townsman& townsman);

// Floating scraps of paper.
void confetti(cairo_t* cr, Point low, Point high, int count, unsigned seed);
// A rope with flags in the colours of the lanes.
void bunting(cairo_t* cr, Point from, Point to, double sag, int flags);

} // namespace art
