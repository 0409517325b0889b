// Week 3: a flat roof over the town, behind which the night train passes.
#include "kit/Scenery.hpp"

using namespace art;

namespace {

// Full-width shapes in these pictures are slabs that start at LEFT and are RIGHT - LEFT = 2400
// wide. RAIL is the height from which the viaduct's edge and body are measured.
constexpr double LEFT = -500, RIGHT = 1900, RAIL = 477;
constexpr Color NIGHT = hex(0x1F2560), DUSK = hex(0x2C2A6B), ROOF = hex(0x3A3178), BRICK = hex(0x4B3A86);

void sky(cairo_t* cr) {
    fade(cr, slab(LEFT, -400, RIGHT - LEFT, 1500, 0), {0, -40}, {0, 520},
         {{0, hex(0x1F2560)}, {.4, hex(0x5A3A8C)}, {.75, hex(0xE0688C)}, {1, hex(0xFFB36F)}});
    Dice dice(8);
    for (int i = 0; i < 90; i++) {
        // One throw serves as both radii, which keeps a star round.
        const double size = dice.between(1.2, 3.2);
        fill(cr, oval(dice.between(LEFT, RIGHT), dice.between(-300, 210), size, size),
             hex(0xFFF3D0, dice.between(.3, .9)));
    }
    // A faint halo, the disc, and a lighter disc moved 12 up and 12 to the left. That shift is
    // about 17 long, and 176 + 17 = 193 stays below 196, so the darker rim is closed all round:
    // thin at the upper left, broad at the lower right.
    fill(cr, oval(640, 330, 232, 232), hex(0xFFC99A, .25));
    fill(cr, oval(640, 330, 196, 196), hex(0xFFCF9A));
    fill(cr, oval(628, 318, 176, 176), hex(0xFFDDB0));
    for (const auto& [x, y, width] : {std::tuple{250.0, 250.0, 210.0},
                                      {1010.0, 206.0, 250.0},
                                      {560.0, 396.0, 260.0},
                                      {60.0, 360.0, 180.0},
                                      {1240.0, 330.0, 200.0}}) {
        // A cloud is two bars. With x 250 and width 210 the lower one runs from 145 to 355 and the
        // upper one from 187 to 302.5. They share 6 rows, where the half-transparent colours add
        // up to a denser strip.
        fill(cr, slab(x - width / 2, y, width, 20, 10), hex(0xFFB8A0, .5));
        fill(cr, slab(x - width * .3, y - 14, width * .55, 20, 10), hex(0xFFB8A0, .5));
    }
}

// The city and its windows both come through here, so the houses are built from the same numbers
// and differ in colour alone. Numbers changed in one caller instead would put the lit windows
// beside the walls.
void skyline(cairo_t* cr, Color wall, Color window) {
    town(cr, {-420, 480, 104, "fgfsfgdfgfmfgfsgfdfgf", wall, window, 31});
}
void city(cairo_t* cr) {
    // its glow in the haze: in low quality there is nothing but the dark behind it
    fade(cr, slab(LEFT, -200, RIGHT - LEFT, 700, 0), {0, 0}, {0, 470},
         {{0, hex(0x7A4A94, 0)}, {.5, hex(0x7A4AA4, .35)}, {1, hex(0xC860A0, .55)}});
    town(cr, {-460, 470, 92, "sgfdgfsgfgdgfsgdfgsgfgdsg", hex(0x7A4A94), hex(0xFFB36F, .55), 12});
    // The ground goes over the far row and under the near one. It has the colour of the near
    // walls, so the two merge.
    fill(cr, slab(LEFT, 470, RIGHT - LEFT, 600, 0), DUSK);
    skyline(cr, DUSK, hex(0x6A5AA8));
}
// A second picture holds nothing but the windows, to be lit in changing colours.
void windows(cairo_t* cr) { skyline(cr, hex(0, 0), hex(0xFFFFFF)); }

void viaduct(cairo_t* cr) {
    // A wire ends at x + 399, which is x + 69 of the next mast, so the spans join. Another step
    // than 330 needs other points for the wire.
    for (double x = -420; x < RIGHT; x += 330) { // masts and the wire
        fill(cr, slab(x, 140, 9, 340, 2), NIGHT);
        fill(cr, slab(x - 5, 170, 84, 7, 3), NIGHT);
        fill(cr, slab(x + 66, 160, 6, 22, 2), NIGHT);
        stroke(cr, line({{x + 69, 182}, {x + 234, 194}, {x + 399, 182}}), 3, NIGHT);
    }
    fill(cr, slab(LEFT, RAIL - 8, RIGHT - LEFT, 7, 0), hex(0x8A7AC0));
    // Painted last: the masts run down to 480, and this body, which begins at 476, hides their
    // feet.
    fill(cr, slab(LEFT, RAIL - 1, RIGHT - LEFT, 700, 0), NIGHT);
}

void roof(cairo_t* cr) {
    // what stands on the parapet
    fill(cr, slab(-130, 300, 120, 210, 6), ROOF); // the water tower
    fill(cr, card({{-146, 304}, {-70, 226}, {6, 304}}, 6), BRICK);
    for (const double y : {340.0, 390.0, 440.0}) fill(cr, slab(-130, y, 120, 6, 0), BRICK);
    fill(cr, slab(1180, 376, 74, 140, 5), ROOF);
    fill(cr, slab(1170, 368, 94, 18, 5), BRICK);
    for (const double x : {1188.0, 1222.0}) fill(cr, slab(x, 340, 22, 32, 4), ROOF);
    fill(cr, slab(1344, 250, 7, 260, 2), ROOF); // the aerial
    for (const auto& [y, half] : {std::pair{262.0, 56.0}, {292.0, 42.0}, {322.0, 28.0}})
        fill(cr, slab(1347 - half, y, half * 2, 6, 2), ROOF);
    // The parapet has to follow what stands on it. The tower and the aerial end at 510 and the
    // chimney at 516, all behind this stone.
    fill(cr, slab(LEFT, 494, RIGHT - LEFT, 46, 0), BRICK);
    fill(cr, slab(LEFT, 486, RIGHT - LEFT, 14, 4), hex(0x7259B0));
    for (int row = 0; row < 2; row++)
        for (int i = 0; i < 40; i++) fill(cr, slab(LEFT + i * 62.0 + row * 31, 504 + row * 13, 3, 11, 0), ROOF);

    // Kept as a path because it is used twice, as the painted area and as the clip for the lines
    // and the glow.
    const Path floor = slab(LEFT, SEAM, RIGHT - LEFT, 600, 0);
    fade(cr, floor, {0, SEAM}, {0, 720}, {{0, hex(0x6B4C9E)}, {.3, hex(0x51397F)}, {1, hex(0x2A2059)}});
    cairo_save(cr);
    floor.trace(cr);
    cairo_clip(cr);
    // The gaps grow towards the viewer, 30, 44, 62 and 86, which lays the floor flat.
    for (const double y : {548.0, 578.0, 622.0, 684.0, 770.0})
        fill(cr, slab(LEFT, y, RIGHT - LEFT, 3, 0), hex(0x1F2560, .35));
    // The lines are 110 apart at the seam and 230 apart at 760, fanning out from the upright one
    // at x 640.
    for (int i = -24; i <= 24; i++)
        stroke(cr, line({{640 + i * 110.0, SEAM}, {640 + i * 230.0, 760}}), 3, hex(0x1F2560, .35));
    glow(cr, {640, 612}, 680, .17, hex(0xFFB08C, .6));
    cairo_restore(cr);
    // This strip begins 4 above the floor, so it must wait until the clip is gone.
    fill(cr, slab(LEFT, SEAM - 4, RIGHT - LEFT, 9, 0), NIGHT);
}

// Somebody on the way home, seen against the light.
void passenger(cairo_t* cr, double x, double base, int kind) {
    // The shoulders reach 30 below `base`, so a caller has to clip to its window: with base 160
    // they end at 190, the panes at 172. `kind` 0 has pointed ears, 1 round and 2 angular ones;
    // another number leaves the head bare.
    const Color dark = hex(0x7A3A6A);
    fill(cr, oval(x, base - 26, 25, 24), dark);
    fill(cr, slab(x - 32, base - 10, 64, 40, 18), dark);
    for (const double side : {-1.0, 1.0}) {
        if (kind == 0)
            fill(cr, blob({{x + side * 6, base - 42}, {x + side * 16, base - 78}, {x + side * 26, base - 40}}), dark);
        if (kind == 1) fill(cr, oval(x + side * 18, base - 46, 10, 10), dark);
        if (kind == 2)
            fill(cr, card({{x + side * 4, base - 44}, {x + side * 26, base - 62}, {x + side * 24, base - 34}}, 3),
                 dark);
    }
}

// The nose, then cars that repeat every 600: the program lets the train jump by two of them. It waits not far beyond
// the right edge of the view, so the picture begins with a gap.
void drawTrain(const std::filesystem::path& folder) {
    const Canvas canvas(3850, 350);
    // This is the gap: 600 empty pixels before the nose. The last car then ends at 600 + 2650 +
    // 594 = 3844, just inside the canvas of 3850.
    cairo_translate(canvas, 600, 0);
    const Color body = hex(0xF2633D), shade = hex(0xB23E52), trim = hex(0xFFD9A0), glass = hex(0xFFE7A8);
    // The nose runs on to 300 although the first car begins at 256, so the car's rounded corners
    // lie on the nose and show no holes.
    const Path nose = blob({{300, 26, true}, {170, 32}, {40, 150}, {8, 262}, {22, 298, true}, {300, 298, true}});
    fill(canvas, nose, body);
    cairo_save(canvas);
    nose.trace(canvas);
    cairo_clip(canvas);
    fill(canvas, slab(0, 232, 300, 90, 0), shade);
    fill(canvas, slab(0, 212, 300, 14, 0), trim);
    cairo_restore(canvas);
    const Path cab = blob({{100, 172, true}, {128, 96}, {176, 66}, {228, 66, true}, {228, 172, true}});
    fill(canvas, cab, glass);
    cairo_save(canvas);
    cab.trace(canvas);
    cairo_clip(canvas);
    passenger(canvas, 184, 160, 1);
    cairo_restore(canvas);
    fill(canvas, oval(46, 246, 17, 15), WHITE);
    for (const double wheel : {110.0, 190.0})
        fill(canvas, oval(wheel, 314, 32, 32), NIGHT), fill(canvas, oval(wheel, 314, 15, 15), hex(0x6A5AA8));
    for (int car = 0; car < 5; car++) {
        const double x = 250 + car * 600;
        // Bridges the 12 pixels between two cars. The first car has the nose before it and needs
        // none.
        if (car) fill(canvas, slab(x - 14, 230, 40, 40, 4), NIGHT);
        fill(canvas, slab(x + 6, 26, 588, 272, 16), body);
        fill(canvas, slab(x + 6, 232, 588, 66, 12), shade);
        fill(canvas, slab(x + 6, 232, 588, 20, 0), shade); // round below, not at the stripe
        fill(canvas, slab(x + 20, 14, 560, 22, 10), shade);
        fill(canvas, slab(x + 6, 212, 588, 14, 0), trim);
        for (int i = 0; i < 4; i++) {
            const double left = x + 40 + i * 138;
            const Path pane = slab(left, 66, 108, 106, 16);
            fill(canvas, pane, glass);
            cairo_save(canvas);
            pane.trace(canvas);
            cairo_clip(canvas);
            // One window in each car stays empty, and not the same one next door: i = 1 in car 0,
            // i = 2 in car 1, i = 3 in car 2.
            if ((i + car * 3) % 4 != 1) passenger(canvas, left + 54, 160, (i + car) % 3);
            cairo_restore(canvas);
        }
        for (const double wheel : {96.0, 176.0, 424.0, 504.0}) {
            fill(canvas, oval(x + wheel, 314, 32, 32), NIGHT);
            fill(canvas, oval(x + wheel, 314, 15, 15), hex(0x6A5AA8));
        }
    }
    canvas.write(folder / "train.png");
}

void drawGlow(const std::filesystem::path& folder) {
    const Canvas gradient(16, 400), particle(32, 32);
    fade(gradient, slab(0, 0, 16, 400, 0), {0, 0}, {0, 400}, {{0, hex(0xFFFFFF, 0)}, {1, hex(0xFFFFFF)}});
    glow(particle, {16, 16}, 16, 1, hex(0xFFFFFF));
    // A solid core of radius 6 within the light that fades out towards 16.
    fill(particle, oval(16, 16, 6, 6), hex(0xFFFFFF));
    gradient.write(folder / "gradient.png");
    particle.write(folder / "particle.png");
}

} // namespace

void draw(const std::filesystem::path& assets) {
    const std::filesystem::path images = assets / "shared/images";
    constexpr double camera = 805;
    drawLayer(images, {"philly/sky", 1700, 800, -100, 0, .1, 1, camera}, sky);
    drawLayer(images, {"philly/city", 1700, 950, -10, 0, .3, .85, camera}, city);
    // The numbers must equal those of the city above, or the windows drift off their houses when
    // the camera moves.
    drawLayer(images, {"philly/window", 1700, 950, -10, 0, .3, .85, camera}, windows);
    drawLayer(images, {"philly/behindTrain", 1700, 900, -40, 50, 1, 1, camera}, viaduct);
    drawLayer(images, {"philly/street", 1700, 1100, -40, 50, 1, 1, camera}, roof);
    drawTrain(images / "philly");
    drawGlow(images / "philly");
    drawMenuScene(images, "philly", [](cairo_t* cr) { sky(cr), city(cr), roof(cr); });
}
