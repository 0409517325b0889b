// What lies behind the menus: the town at sunset, and the same in tones of blue and of a grey that takes any colour.
#include "figures/Bf.hpp"
#include "figures/Dad.hpp"
#include "figures/Gf.hpp"
#include "figures/Mom.hpp"
#include "figures/Monster.hpp"
#include "figures/Pico.hpp"
#include "figures/Spooky.hpp"
#include "figures/Tankman.hpp"
#include "kit/Canvas.hpp"
#include "kit/Character.hpp"
#include "kit/Scenery.hpp"
#include <cmath>

using namespace art;

namespace {

// Paints one sunset three times, with the sun and the front row of houses changed, for the title,
// the loading screen and the menus. The loading picture then gets the whole cast and the menu
// picture two friends. The menu picture must be finished before its two toned copies are made,
// because those are computed from its pixels.
constexpr int WIDTH = 1280, HEIGHT = 720;

void sunset(cairo_t* cr, Point sun, std::string_view houses) {
    fade(cr, slab(0, 0, WIDTH, HEIGHT, 0), {0, 40}, {0, 600},
         {{0, hex(0x40205F)}, {.35, hex(0x8A2F6C)}, {.72, hex(0xE8616C)}, {1, hex(0xFFAA6B)}});
    // Eighteen wedges, 10 degrees wide and 20 apart, leave gaps as wide as themselves. At 1500
    // long they run past the corners from any of the sun's places used here.
    for (int i = 0; i < 18; i++) {
        const Point left = turn(i * 20 - 5)({1500, 0}), right = turn(i * 20 + 5)({1500, 0});
        fill(cr, card({sun, sun + left, sun + right}, 0), hex(0xFFC27E, .13));
    }
    fill(cr, oval(sun.x, sun.y, 292, 292), hex(0xFFC27E, .28));
    fill(cr, oval(sun.x, sun.y, 256, 256), hex(0xFFCB86));
    fill(cr, oval(sun.x - 12, sun.y - 12, 228, 228), hex(0xFFDB9C));
    town(cr, {-20, 540, 74, "gfsgdgfgsgdgfsgdgfgsgdgfg", hex(0xB9446C), hex(0xFFB36F, .8), 11});
    town(cr, {-60, 604, 100, houses, hex(0x7A2C66), hex(0xFFB36F, .85), 23});
    fade(cr, slab(0, 590, WIDTH, 140, 0), {0, 590}, {0, HEIGHT}, {{0, hex(0x5B2454)}, {1, hex(0x33163F)}});
    for (int i = 0; i < 16; i++) fill(cr, slab(i * 84.0 - 10, 590, 4, 140, 0), hex(0x2B1238, .4));
    fill(cr, slab(0, 580, WIDTH, 10, 0), hex(0xF0A03C));
    bunting(cr, {-20, 46}, {650, 58}, 44, 12);
    bunting(cr, {630, 58}, {1300, 46}, 44, 12);
    confetti(cr, {60, 110}, {1220, 560}, 46, 3);
}

// The entries stand in the middle, and the main menu shows only the middle 1090 x 612: the friends keep to the sides.
void friends(cairo_t* cr) {
    shadow(cr, {244, 616}, 156);
    stand(cr, {244, 616}, [](Pen& pen) { gf(pen, gfBop(1)); }, {.size = .66, .weight = 1.15});
    shadow(cr, {1022, 630}, 106);
    stand(cr, {1022, 630}, [](Pen& pen) { bf(pen, bfPose(Dir::Up)); }, {.size = .84, .left = true, .weight = 1.05});
}

// For a loading screen: the whole cast, with a quiet edge below.
void everybody(cairo_t* cr) {
    // The order of this list is the order of painting: whoever comes later covers those before.
    // With y growing by 4 each time, from 596 to 624, the later ones also stand nearer.
    const struct {
        void (*draw)(Pen&, const Pose&);
        Pose pose;
        double x, size;
        bool left;
    } cast[] = {{monster, monsterPose(Dir::Idle), 138, .54, false}, {tankman, tankmanPose(Dir::Up), 1148, .6, true},
                {mom, momPose(Dir::Idle), 292, .62, false},         {dad, dadPose(Dir::Front), 428, .66, false},
                {pico, picoPose(Dir::Up), 1002, .7, true},          {gf, gfBop(1), 660, .62, false},
                {spooky, spookyPose(Dir::Up), 498, .5, false},      {bf, bfPose(Dir::Up), 852, .72, true}};
    double y = 596;
    for (const auto& [figure, pose, x, size, left] : cast) {
        // The shadow comes before its figure, so that the feet stand on it.
        shadow(cr, {x, y}, 130 * size + (figure == gf ? 60 : 0));
        stand(cr, {x, y}, [&](Pen& pen) { figure(pen, pose); }, {.size = size, .left = left, .weight = 1.15});
        y += 4;
    }
}

// The same picture in tones between two colours; `contrast` keeps it quiet behind text.
void toned(const Canvas& source, const std::filesystem::path& file, Color dark, Color light, double contrast) {
    const Canvas result(WIDTH, HEIGHT);
    for (int y = 0; y < HEIGHT; y++)
        for (int x = 0; x < WIDTH; x++) {
            const uint32_t pixel = source.row(y)[x];
            // Weighted for the eye, which sees green as brightest and blue as darkest; the result
            // runs from 0 to 1.
            const double grey = ((pixel >> 16 & 255) * .3 + (pixel >> 8 & 255) * .59 + (pixel & 255) * .11) / 255;
            // Both exponents passed in are below 1, which lifts the middle tones and leaves black
            // and white where they are: a grey of .25 becomes .33 with .8 and .38 with .7.
            const Color color = mix(dark, light, std::pow(grey, contrast));
            const auto byte = [](double part) { return uint32_t(std::lround(part * 255)); };
            result.row(y)[x] = 255u << 24 | byte(color.r) << 16 | byte(color.g) << 8 | byte(color.b);
        }
    // The loop wrote straight into the rows without a cairo call, so the canvas has to be told
    // before it is written out.
    result.pixelsChanged();
    result.write(file);
}

} // namespace

void draw(const std::filesystem::path& assets) {
    const std::filesystem::path images = assets / "shared/images";
    const Canvas title(WIDTH, HEIGHT), loading(WIDTH, HEIGHT), canvas(WIDTH, HEIGHT);
    sunset(title, {880, 370}, "fgdmgsfgdfgd");
    title.write(images / "titleBG.png");
    sunset(loading, {640, 340}, "gfgdsfgdfsgd");
    everybody(loading);
    loading.write(images / "briskay.png");

    sunset(canvas, {640, 372}, "fgdgsfgdgmgd");
    friends(canvas);
    canvas.write(images / "menuBG.png");
    toned(canvas, images / "menuBGBlue.png", hex(0x1B1E5C), hex(0x9CD8FF), .8);
    toned(canvas, images / "menuDesat.png", hex(0xA9A9A9), hex(0xFFFFFF), .7);
}
