// Week 4: the diva's boulevard. Everybody sings on the roof of a moving limousine, and a second one drives along.
#include "kit/Atlas.hpp"
#include "kit/Pen.hpp"
#include "kit/Scenery.hpp"
#include <cmath>

using namespace art;

namespace {

constexpr double LEFT = -600, RIGHT = 2000;
constexpr int LOOP = 4; // frames in which light runs along the cars
constexpr Color PAINT = hex(0x8E1F5F), PAINT_SHADE = hex(0x5E1450), CHROME = hex(0xF2C6DA), GLASS = hex(0x2E1150);

void palm(cairo_t* cr, double x, double base, double height, double lean, Color color) {
    const Point crown{x + lean, base - height};
    stroke(cr, line({{x, base}, {x + lean * .3, base - height * .5}, {crown.x, crown.y}}), height * .045, color);
    for (const double angle : {-196.0, -160.0, -122.0, -58.0, -20.0, 16.0}) {
        const double reach = height * (std::abs(angle + 90) > 60 ? .36 : .42);
        const Point end = crown + turn(angle)({reach, 0}) + Point{0, reach * .42},
                    middle = crown + turn(angle)({reach * .55, 0});
        fill(cr,
             blob({{crown.x, crown.y - 4},
                   {middle.x, middle.y - reach * .12},
                   {end.x, end.y, true},
                   {middle.x, middle.y + reach * .1}}),
             color);
    }
}

void sunset(cairo_t* cr) {
    fade(cr, slab(LEFT, -500, RIGHT - LEFT, 1700, 0), {0, -20}, {0, 540},
         {{0, hex(0x3A0F55)}, {.4, hex(0x8E1F7A)}, {.75, hex(0xE84F8C)}, {1, hex(0xFFB08C)}});
    fill(cr, oval(640, 330, 262, 262), hex(0xFFC29A, .25));
    const Path sun = oval(640, 330, 216, 216);
    fill(cr, sun, hex(0xFFD08C));
    cairo_save(cr);
    sun.trace(cr);
    cairo_clip(cr);
    for (int i = 0; i < 6; i++)
        fill(cr, slab(300, 336 + i * 34, 700, 5 + i * 3, 0), hex(0xF0668C, .7)); // cut into strips by the haze
    cairo_restore(cr);
    town(cr, {-420, 520, 84, "gfsgfdgfsgfgsgdfgsfgfsgdfgsf", hex(0xB23A86), hex(0xFFC29A, .8), 5});
    town(cr, {-420, 560, 96, "fgsfgdfgfmgfgsfdgfsgfgdf", hex(0x7A2470), hex(0xFFD08C, .9), 17});
    fill(cr, slab(LEFT, 540, RIGHT - LEFT, 700, 0), hex(0x4A1656));
    for (int i = 0; i < 8; i++) // the last ends where the picture does: wide windows show it mirrored beyond
        palm(cr, std::min(-260 + i * 232, 1329), 560, 330 + (i * 37) % 60, i % 2 ? 26 : -22, hex(0x4A1656));
}

// A long car from the side, its roof at the upper edge. `glint` runs from 0 to 1 along it.
void sideCar(cairo_t* cr, double glint) {
    fill(cr, cut({{140, 4, 40}, {1960, 4, 40}, {2070, 140, 60}, {2095, 330, 30}, {6, 330, 30}, {24, 150, 50}}), PAINT);
    fill(cr, slab(6, 236, 2089, 94, 24), PAINT_SHADE);
    fill(cr, slab(150, 0, 1800, 16, 8), CHROME);
    for (int i = 0; i < 7; i++) fill(cr, slab(176 + i * 252, 40, 224, 92, 18), GLASS);
    for (int i = 0; i < 7; i++)
        fill(cr,
             card({{196 + i * 252.0, 126}, {236 + i * 252.0, 46}, {276 + i * 252.0, 46}, {236 + i * 252.0, 126}}, 2),
             hex(0xB070D0, .45));
    fill(cr, slab(20, 190, 2060, 10, 0), CHROME);
    for (int i = 0; i < 9; i++) fill(cr, slab(20 + std::fmod(i + glint, 9) * 229, 190, 70, 10, 0), WHITE);
    for (const double x : {330.0, 1760.0}) {
        fill(cr, oval(x, 322, 74, 74), hex(0x2B0F3E));
        fill(cr, oval(x, 322, 38, 38), CHROME);
        for (int i = 0; i < 5; i++)
            fill(cr, slab(-5, -36, 10, 30, 3).by(move(x, 322) * turn(i * 72 + glint * 72)), hex(0x9A4A86));
    }
}

// Seen from above: the floor of this stage.
void roof(cairo_t* cr, double glint) {
    const double back = 506, front = 664;
    fill(cr, slab(LEFT, front + 110, RIGHT - LEFT, 500, 0), hex(0x24103A)); // the road, which only high windows show
    fill(cr,                                                                // the sides fall in under the roof
         cut({{-96, front - 20, 40},
              {1388, front - 20, 40},
              {1302, front + 130, 60},
              {1302, 1200, 0},
              {-10, 1200, 0},
              {-10, front + 130, 60}}),
         PAINT_SHADE);
    const Path top = cut({{20, back, 30}, {1270, back, 30}, {1392, front, 40}, {-100, front, 40}});
    fade(cr, top, {0, back}, {0, front}, {{0, hex(0xC23A7E)}, {1, hex(0x8E1F5F)}});
    cairo_save(cr);
    top.trace(cr);
    cairo_clip(cr);
    glow(cr, {640, 616}, 640, .16, hex(0xFFC2A0, .55));
    for (const double x : {330.0, 950.0})
        fill(cr,
             card({{x, back + 18},
                   {x + 110, back + 18},
                   {x + (x < 640 ? 86 : 148), back + 50},
                   {x - (x < 640 ? 38 : -24), back + 50}},
                  12),
             GLASS); // sunroofs
    cairo_restore(cr);
    stroke(cr, top, 7, CHROME);
    // below the line with the score
    fill(cr, slab(-56, front + 46, 1404, 8, 4), CHROME);
    for (int i = 0; i < 7; i++) fill(cr, slab(-50 + std::fmod(i + glint, 7) * 200, front + 46, 60, 8, 0), WHITE);
    for (int i = 0; i < 6; i++) fill(cr, slab(16 + i * 212, front + 70, 190, 200, 20), GLASS);
}

// A bus that races past to the right, so high that the limousine's roof hides the road below it.
void drawRacer(const std::filesystem::path& images) {
    const Canvas canvas(900, 620);
    stand(canvas, {450, 0}, [](Pen& pen) {
        pen.part(cut({{-434, 12, 50}, {396, 12, 70}, {434, 300, 30}, {434, 570, 30}, {-434, 570, 30}}), hex(0x35B6D6),
                 [&] { pen.patch(slab(-440, 262, 880, 20, 0), GOLD); });
        for (int i = 0; i < 5; i++)
            for (const double y : {62.0, 326.0}) pen.part(slab(-396 + i * 162, y, 140, 150, 18), GLASS);
        pen.part(oval(414, 520, 18, 24), WHITE);
        for (const double x : {-270.0, 270.0})
            pen.part(oval(x, 552, 62, 62), hex(0x4D2C7D)), pen.part(oval(x, 552, 28, 28), hex(0xCFC3E6));
    });
    cairo_set_operator(canvas, CAIRO_OPERATOR_ATOP); // the air of the evening: it mustn't flash
    fill(canvas, slab(0, 0, 900, 620, 0), hex(0x8A2470, .5));
    canvas.write(images / "limo/fastCarLol.png");
}

} // namespace

void draw(const std::filesystem::path& assets) {
    const std::filesystem::path images = assets / "shared/images";
    drawLayer(images, {"limo/limoSunset", 1700, 1000, -120, -50, .1, 1, 690}, sunset);
    drawMenuScene(images, "limo", [](cairo_t* cr) { sunset(cr), roof(cr, 0); });
    drawRacer(images);

    Atlas behind, below;
    for (int frame = 0; frame < LOOP; frame++) {
        behind.add("background limo pink", 2100, 400, [&](cairo_t* cr) { sideCar(cr, double(frame) / LOOP); });
        below.add("Limo stage", 1720, 600, [&](cairo_t* cr) {
            toScreen(cr, {"", 0, 0, -120, 550, 1, 1, 690});
            roof(cr, double(frame) / LOOP);
        });
    }
    behind.write(images / "limo/bgLimo");
    below.write(images / "limo/limoDrive");
}
