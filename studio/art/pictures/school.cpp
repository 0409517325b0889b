// Week 6: the heron prince's school, in pixel art, and what is left of it when the spirit sings.
#include "kit/Atlas.hpp"
#include "kit/Dots.hpp"
#include "kit/Scenery.hpp"
#include <algorithm>
#include <cmath>
#include <fstream>
#include <numbers>

using namespace art;

namespace {

// The camera at rest, in units of the program, of which PIXEL make one pixel of the art.
constexpr double CAMERA_X = 710, CAMERA_Y = 560, PIXEL = 6;
constexpr double FLOOR = 91, TERRACE = 66; // lines on a screen of 214 x 120 pixels

// A layer at its own size; it is drawn as the screen shows it at rest, in pixels of the art.
struct PixelLayer {
    // The size counts pixels of the art, while x and y are in the program's units, six to a pixel.
    // The scroll factors say how far the layer follows the camera.
    const char* file;
    int width, height;
    double x, y, scrollX, scrollY;
};
void toScreen(cairo_t* cr, const PixelLayer& layer) {
    cairo_set_antialias(cr, CAIRO_ANTIALIAS_NONE);
    // Puts the origin of the 214 x 120 screen where it falls on this layer. For the school, x is
    // (.6 * 70 + 200) / 6 = 40.3, so 40, and y is .9 * 200 / 6 = 30. Rounding keeps the art on
    // whole pixels. The shift adds to the one already set, so call this once on a new canvas or
    // between save and restore.
    cairo_translate(cr, std::round((layer.scrollX * (CAMERA_X - 640) - layer.x) / PIXEL),
                    std::round((layer.scrollY * (CAMERA_Y - 360) - layer.y) / PIXEL));
}
void drawPixels(const std::filesystem::path& folder, const PixelLayer& layer, Scene scene) {
    const Canvas canvas(layer.width, layer.height);
    toScreen(canvas, layer);
    scene(canvas);
    canvas.write(folder / (std::string(layer.file) + ".png"));
}

// Flat bands, each dithered into the next by two rows.
void bands(cairo_t* cr, const std::vector<Color>& colors, double top, double step) {
    // The bands must be painted from the top down, since the dots of each lie on the one before.
    // The last is 300 high and fills what remains below.
    for (size_t i = 0; i < colors.size(); i++) {
        const double y = top + i * step;
        block(cr, -120, y, 460, i + 1 == colors.size() ? 300 : step, colors[i]);
        if (i)
            for (int x = -120; x < 340; x += 2) {
                // Half the pixels of the row just above the edge and a quarter of the row above
                // that: for an edge at 17, these are rows 16 and 15. The first band has nothing
                // above it to mix with.
                dot(cr, x + 1, int(y) - 1, colors[i]);
                if (x % 4 == 0) dot(cr, x, int(y) - 2, colors[i]);
            }
    }
}

void sky(cairo_t* cr) {
    bands(cr, {hex(0x5A3A8C), hex(0x9A4A9C), hex(0xE0688C), hex(0xFF9C7A), hex(0xFFD08C)}, 0, 17);
    // The bands begin at 0; this carries the topmost colour on upwards for layers that show more
    // than the screen.
    block(cr, -120, -120, 460, 120, hex(0x5A3A8C));
    fill(cr, oval(107, 46, 36, 36), hex(0xFFF0B8));
    for (const auto& [x, y, width] :
         {std::tuple{18.0, 24.0, 40.0}, {150.0, 14.0, 34.0}, {172.0, 40.0, 44.0}, {60.0, 54.0, 26.0}}) {
        block(cr, x, y, width, 3, hex(0xFFC9B0));
        block(cr, x + 6, y - 2, width * .5, 2, hex(0xFFC9B0));
    }
}

void tower(cairo_t* cr, double x, double width, double top, Color wall, Color roof) {
    block(cr, x, top, width, 110 - top, wall);
    block(cr, x + width - 3, top, 3, 110 - top, mix(wall, INK, .25));
    fill(cr, card({{x - 2, top}, {x + width / 2, top - width * 1.1}, {x + width + 2, top}}, 0), roof);
    // Rounded down so that the window sits on whole pixels: in a tower 13 wide it starts at 5 and
    // leaves 5 on either side.
    block(cr, x + std::floor(width / 2) - 1, top + 6, 3, 6, hex(0xFFE27A));
}

// `ruin` 1: the colours of the spirit.
void school(cairo_t* cr, double ruin) {
    const Color wall = mix(hex(0xC99ADA), hex(0x6B2A58), ruin), light = mix(hex(0xB68AD0), hex(0x7A3060), ruin),
                roof = mix(hex(0x6A4AA8), hex(0x2B1238), ruin), pane = mix(hex(0x7A55B0), hex(0xFF3D5E), ruin);
    // Towers before the wall: they reach down to 110, and the wall from 56 on hides all but their
    // upper part. Their lit windows end at 52, just above the battlements at 53.
    for (const double x : {-46.0, 14.0, 62.0, 140.0, 188.0, 236.0}) tower(cr, x, 13, 40, light, roof);
    block(cr, -76, 56, 366, 60, wall);
    for (int i = 0; i < 46; i++) block(cr, -76 + i * 8, 53, 5, 4, wall);
    for (int i = 0; i < 23; i++) block(cr, -69 + i * 16, 60, 4, 8, pane);
    // the metronome over the gate
    fill(cr, card({{98, 60}, {104, 22}, {110, 22}, {116, 60}}, 0), roof);
    fill(cr, card({{102, 54}, {105, 26}, {109, 26}, {112, 54}}, 0), mix(hex(0xFFD08C), hex(0x7B2FD0), ruin));
    stroke(cr, line({{107, 52}, {110, 28}}), 1, roof);
}

void street(cairo_t* cr) {
    Dice dice(4);
    // a terrace on which admirers find room
    block(cr, -60, TERRACE, 340, 26, hex(0xB68AD0));
    for (int i = 0; i < 43; i++) block(cr, -60 + i * 8, TERRACE + 4, 1, 18, hex(0x9A72BE));
    for (int i = 0; i < 60; i++) fill(cr, oval(-60 + i * 5.6, 87, 6, 5 + dice.below(3)), hex(0x2F7D5B));
    for (int i = 0; i < 60; i++) fill(cr, oval(-59 + i * 5.6, 85, 4, 3), hex(0x4FB06A));
    for (int i = 0; i < 40; i++) block(cr, dice.below(330) - 60, 82 + dice.below(9), 2, 2, hex(0xFF6F91));
    // The pavement follows the hedge and the blossoms, which hang a little below FLOOR, and cuts
    // them off in a straight line.
    block(cr, -60, FLOOR, 340, 120, hex(0xE8B98A));
    // Each row is one pixel higher than the last, for depth: they start at 91, 95, 100, 106 and so
    // on. `y` has to grow before `row` does. Odd rows are shifted by 12, half a stone, and a joint
    // is one pixel longer than its row so that it meets the next line.
    for (int y = int(FLOOR), row = 0; y < 175; y += 4 + row, row++)
        for (int x = (row % 2) * 12 - 80; x < 280; x += 24)
            block(cr, x, y, 1, 5 + row, hex(0xC48E70)), block(cr, x, y, 24, 1, hex(0xC48E70));
}

void bushes(cairo_t* cr) {
    for (const auto& [x, size] : {std::pair{-4.0, 15.0}, {30.0, 11.0}, {182.0, 12.0}, {214.0, 16.0}}) {
        block(cr, x - 1, 62, 3, 30, hex(0x6A4030));
        fill(cr, oval(x, 58, size, size * .9), hex(0x3E8F66));
        fill(cr, oval(x - 2, 55, size * .72, size * .6), hex(0x5CB878));
    }
}

// Two cherry trees whose crowns frame the stage; `phase` moves them in the wind.
void cherryTrees(cairo_t* cr, double phase) {
    for (const double side : {-1.0, 1.0}) {
        const double foot = side < 0 ? -12 : 224;
        // The swing grows with the height above the ground and is rounded to whole pixels. Up to a
        // height of 41 it stays below half a pixel, so the foot stands still; at 112 it reaches
        // one. A `phase` of 1 gives the same as 0, which closes the loop.
        const auto sway = [&](double height) {
            return std::round(std::sin(phase * 2 * std::numbers::pi + height * .06 + side) * height * .012);
        };
        // Row by row, as each sways by its own amount. Below 80 the trunk spreads, up to 4.4 on
        // either side at 91.
        for (int y = -20; y < 92; y++)
            block(cr, foot - 5 - (y > 80 ? (y - 80) * .4 : 0) + sway(92 - y), y, 10 + (y > 80 ? (y - 80) * .8 : 0), 1,
                  hex(0x5A3038));
        // Measured from the foot, with positive x towards the middle of the stage, so that one
        // list serves both trees.
        const struct {
            double x, y, radius;
        } crown[] = {{0, -22, 34}, {-24, -8, 24}, {22, -12, 26}, {6, 6, 20}, {34, -30, 24}, {-30, -36, 26}};
        // All the balls in the dark colour first, then smaller and higher in the lighter ones.
        // Finishing ball by ball would let the dark of one cover the light of its neighbour.
        for (const auto& [color, shift, size] :
             {std::tuple{hex(0xA8487E), 0.0, 1.0}, {hex(0xD0689A), -3.0, .8}, {hex(0xEE92B4), -6.0, .5}})
            for (const auto& [x, y, radius] : crown)
                fill(cr, oval(foot - side * x + sway(92 - y), y + shift, radius * size, radius * size * .8), color);
    }
}

// Written for the packer's reader: a line a frame, in playing order.
void drawTrees(const std::filesystem::path& folder) {
    constexpr int frames = 19, columns = 9;
    constexpr PixelLayer layer{"weebTrees", 420, 330, -580, -800, .85, .85};
    // Rounded up to whole rows: 19 frames in 9 columns need 3.
    const Canvas sheet(layer.width * columns, layer.height * ((frames + columns - 1) / columns));
    std::ofstream list(folder / "weebTrees.txt");
    for (int i = 0; i < frames; i++) {
        const int x = i % columns * layer.width, y = i / columns * layer.height;
        // The clip keeps branches out of the neighbouring frames, and the restore takes back the
        // shift to this cell, which would otherwise add to the next.
        cairo_save(sheet);
        cairo_rectangle(sheet, x, y, layer.width, layer.height);
        cairo_clip(sheet);
        cairo_translate(sheet, x, y);
        toScreen(sheet, layer);
        // Stops at 18/19, because a phase of 1 would show the first frame twice.
        cherryTrees(sheet, double(i) / frames);
        cairo_restore(sheet);
        list << "trees_" << i << " = " << x << ' ' << y << ' ' << layer.width << ' ' << layer.height << '\n';
    }
    sheet.write(folder / "weebTrees.png");
}

void drawPetals(const std::filesystem::path& folder) {
    constexpr int frames = 48, fall = 66; // a petal takes the place of the one below it
    Atlas atlas;
    for (int frame = 0; frame < frames; frame++)
        atlas.add("PETALS ALL", 300, 200, [&](cairo_t* cr) {
            cairo_set_antialias(cr, CAIRO_ANTIALIAS_NONE);
            // Made anew for each frame from the same number, so that the same 14 petals come back.
            // A single one outside the loop would scatter them afresh in every frame.
            Dice dice(30);
            for (int i = 0; i < 14; i++) {
                const double x = dice.below(300), y = dice.below(fall), turning = dice.between(0, 6);
                // Five copies, 66 apart, cover the height of 200 at all times: the first starts
                // above the top edge, and the last is already below the bottom one.
                for (int copy = -1; copy < 4; copy++) {
                    const double t = double(frame) / frames, down = y + (copy + t) * fall;
                    // Each copy drifts 12 to the left per fall, which also puts it in the place of
                    // the next one after 48 frames. Adding 300 keeps the sum positive before the
                    // remainder, so a petal that leaves on the left returns on the right.
                    const int left =
                        int(x + std::sin(t * 2 * std::numbers::pi + turning) * 4 - (copy + t) * 12 + 300) % 300;
                    // Turns over every 8 frames. That makes 6 changes in a round, an even number,
                    // so the last frame leads back into the first.
                    const bool flat = int(turning + frame / 8) % 2;
                    block(cr, left, std::floor(down), flat ? 3 : 2, flat ? 1 : 2, hex(0xFFB8D0));
                    dot(cr, left, int(std::floor(down)), hex(0xFF86AE));
                }
            }
        });
    atlas.write(folder / "petals");
}

// Admirers on the terrace; when they are put off they turn their backs.
void drawAdmirers(const std::filesystem::path& folder) {
    constexpr PixelLayer layer{"bgFreaks", 270, 65, -100, 190, .9, .9};
    constexpr unsigned coats[] = {0x4A63D0, 0xFF86AE, 0x3CCFB8, 0xFFC93C, 0x9A72C7};
    Atlas atlas;
    for (const bool putOff : {false, true})
        for (int frame = 0; frame < 30; frame++) {
            // Two halves of 15 frames, one to each side. `t` runs 0, .25, .5, .75, 1 and then
            // stays, so they hop over during the first four steps and rest for the others.
            const double side = frame < 15 ? -1 : 1, t = std::min(1.0, frame % 15 / 4.0),
                         hop = std::sin(t * std::numbers::pi);
            atlas.add(putOff ? "BG fangirls dissuaded" : "BG girls group", layer.width, layer.height, [&](cairo_t* cr) {
                toScreen(cr, layer);
                for (int i = 0; i < 16; i++) {
                    const int kind = i * 11;
                    cairo_save(cr);
                    // From one side to the other: in the first half from 2 to -2, in the second
                    // back from -2 to 2, so both ends of the loop meet. Those put off move half as
                    // far.
                    cairo_translate(cr, std::round(-16 + i * 17 + side * (2 * t - 1) * (putOff ? 1 : 2)),
                                    std::round(TERRACE + (putOff ? 4 : 2) - hop * 2));
                    cairo_scale(cr, .115, .115);
                    // Every third figure differs, and the choice moves on with the side: 0, 3, 6
                    // in the first half, 2, 5, 8 in the second.
                    draw(cr, Townsman{kind, hex(coats[i % 5]), hex(0xC99ADA), .38, 0,
                                      !putOff && (i + (side > 0)) % 3 == 0, putOff});
                    cairo_restore(cr);
                }
                block(cr, -60, TERRACE - 8, 340, 2, hex(0xE3C6EE)); // the rail before them
                for (int i = 0; i < 85; i++) block(cr, -60 + i * 4, TERRACE - 6, 1, 8, hex(0xE3C6EE));
            });
        }
    atlas.write(folder / "bgFreaks");
}

// Rows that slip to and fro, more the higher they are.
void waver(const Canvas& canvas, double phase) {
    for (int y = 0; y < canvas.height(); y++) {
        // Up to 2.4 pixels at the top and less than half a pixel in the lowest rows, which
        // therefore stay in place.
        const int slip = int(std::lround(std::sin(y * .11 + phase * 2 * std::numbers::pi) * 2.4 *
                                         (1 - double(y) / canvas.height() * .8)));
        uint32_t* row = canvas.row(y);
        // Adding the width makes a slip to the other side a valid position: -2 becomes 288 in a
        // row of 290. What leaves at one edge comes in at the other.
        std::rotate(row, row + (slip + canvas.width()) % canvas.width(), row + canvas.width());
    }
    // The rows were changed without cairo's knowledge, so it has to be told before the canvas is
    // used again.
    canvas.pixelsChanged();
}

void ruins(cairo_t* cr) {
    bands(cr, {hex(0x1A0B2E), hex(0x2E1046), hex(0x4E1550), hex(0x7A1D50), hex(0xA82A4C)}, -20, 20);
    block(cr, -120, -120, 460, 100, hex(0x1A0B2E));
    fill(cr, oval(107, 36, 34, 34), hex(0xFF3D5E));
    fill(cr, oval(107, 36, 28, 28), hex(0xFF7A70));
    school(cr, 1);
    Dice dice(12);
    for (int i = 0; i < 26; i++) { // pieces that have forgotten how to fall
        const double x = dice.below(280) - 60, y = dice.below(74) - 20, size = 3 + dice.below(8);
        block(cr, x, y, size, size * .7, hex(0x6B2A58));
        block(cr, x, y, size, 1, hex(0xB04A78));
    }
    // Covers the foot of the school, whose wall reaches down to 116.
    block(cr, -120, FLOOR, 460, 170, hex(0x5A2048));
    for (int y = int(FLOOR), row = 0; y < 240; y += 4 + row, row++)
        for (int x = (row % 2) * 12 - 140; x < 320; x += 24)
            block(cr, x, y, 1, 5 + row, hex(0x36123A)), block(cr, x, y, 24, 1, hex(0x36123A));
    for (int i = 0; i < 12; i++) { // cracks
        const double x = i * 27 - 50 + dice.below(9), y = 94 + dice.below(18);
        stroke(cr, line({{x, y, true}, {x + 5, y + 4, true}, {x + 4, y + 8, true}, {x + 11, y + 13, true}}), 1,
               hex(0x1A0B2E));
    }
}

void drawRuins(const std::filesystem::path& folder) {
    // The program enlarges it about its middle.
    constexpr int width = 290, height = 290;
    // The place of the enlarged picture, not of the small one: 400 + 145 - 870 = -325 is its left
    // edge once it has grown sixfold about its middle, and 200 + 145 - 870 = -525 its top.
    constexpr PixelLayer layer{"animatedEvilSchool",          width, height, 400 + width / 2 - width * 3,
                               200 + height / 2 - height * 3, .8,    .9};
    Atlas atlas;
    for (int frame = 0; frame < 24; frame++) {
        const Canvas canvas(width, height);
        toScreen(canvas, layer);
        ruins(canvas);
        // Works on finished pixels, so it must come after the drawing and before the atlas takes
        // the frame.
        waver(canvas, frame / 24.0);
        atlas.add("background 2", canvas);
        if (frame == 0) canvas.write(folder / "animatedEvilSchool_low.png");
    }
    atlas.write(folder / "animatedEvilSchool");
}

// They rise behind the ruins, howl and are gone.
void drawGhouls(const std::filesystem::path& folder) {
    constexpr int frames = 20;
    constexpr PixelLayer layer{"bgGhouls", 270, 94, -100, 190, .9, .9};
    Atlas atlas;
    for (int frame = 0; frame < frames; frame++) {
        const Canvas canvas(layer.width, layer.height);
        toScreen(canvas, layer);
        // Half a wave, 0 in the first frame and again in the last.
        const double rise = std::sin(frame * std::numbers::pi / (frames - 1));
        for (int i = 0; i < 8; i++) {
            // They rise by 46, 55 or 64 in turn, so that their heads do not form a line.
            const double x = -8 + i * 33, y = 92 - rise * (46 + i % 3 * 9);
            const Color sheet = i % 2 ? hex(0xC9A8E8) : hex(0xF0E0FF);
            fill(canvas, oval(x, y, 12, 12), sheet);
            // Long enough that even the highest, at 28, ends below the picture and shows no lower
            // edge.
            block(canvas, x - 12, y, 24, 90, sheet);
            for (const double side : {-1.0, 1.0}) block(canvas, x + side * 5 - 1, y - 3, 3, 5, hex(0x7B2FD0));
            block(canvas, x - 2, y + 5, 5, 4 + rise * 4, hex(0x7B2FD0));
        }
        slip(canvas, frame);
        atlas.add("BG freaks glitch instance", canvas);
    }
    atlas.write(folder / "bgGhouls");
}

void drawMenu(const std::filesystem::path& images) {
    // Six times 214 x 65 is 1284 x 390, so the right and lower edges lose 4 pixels.
    const Canvas small(214, 65), large(1280, 386);
    cairo_set_antialias(small, CAIRO_ANTIALIAS_NONE);
    cairo_translate(small, 0, -39);
    for (const Scene scene : {Scene(sky), Scene([](cairo_t* cr) { school(cr, 0); }), Scene(street)}) scene(small);
    cairo_scale(large, PIXEL, PIXEL);
    cairo_set_source_surface(large, small.surface(), 0, 0);
    // The filter belongs to the source, so it has to be set after it. Cairo's default would blur
    // the enlarged pixels.
    cairo_pattern_set_filter(cairo_get_source(large), CAIRO_FILTER_NEAREST);
    cairo_paint(large);
    large.write(images / "menubackgrounds/menu_school.png");
}

} // namespace

void draw(const std::filesystem::path& assets) {
    const std::filesystem::path images = assets / "shared/images", folder = images / "weeb";
    drawPixels(folder, {"weebSky", 300, 200, 0, 0, .1, .1}, sky);
    drawPixels(folder, {"weebSchool", 300, 200, -200, 0, .6, .9}, [](cairo_t* cr) { school(cr, 0); });
    drawPixels(folder, {"weebStreet", 300, 200, -200, 0, .95, .95}, street);
    drawPixels(folder, {"weebTreesBack", 240, 110, -30, 130, .9, .9}, bushes);
    drawTrees(folder);
    drawPetals(folder);
    drawAdmirers(folder);
    drawRuins(folder);
    drawGhouls(folder);
    drawMenu(images);
}
