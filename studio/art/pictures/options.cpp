// Pictures of the options, the mods menu, the credits and the editors.
#include "kit/Atlas.hpp"
#include "kit/Dots.hpp"
#include "kit/Notes.hpp"
#include "kit/Pen.hpp"
#include <algorithm>
#include <cmath>
#include <numbers>

using namespace art;

namespace {

// Hue from 0 to 1, from red over yellow.
Color hsv(double hue, double saturation, double value) {
    // Each channel is the same wave, moved by a third of the circle. At hue 0 the wave is 2 for
    // red and 0 for green and blue, which clamps to pure red; at 1/6 red and green are both 1,
    // which gives yellow. A lower saturation lifts the low channels towards the value. The hue
    // plus shift must not be negative, because fmod would keep the sign.
    const auto part = [&](double shift) {
        const double wave = std::abs(std::fmod(hue + shift, 1.0) * 6 - 3) - 1;
        return value * (1 - saturation * (1 - std::clamp(wave, 0.0, 1.0)));
    };
    return {part(0), part(2 / 3.0), part(1 / 3.0)};
}

void drawColorWheel(const std::filesystem::path& folder) {
    constexpr int size = 360;
    const Canvas canvas(size, size);
    for (int y = 0; y < size; y++)
        for (int x = 0; x < size; x++) {
            // Measured from the middle of the pixel. The size is even, so the whole-number half of
            // 180 is exact.
            const double dx = x + .5 - size / 2, dy = y + .5 - size / 2, radius = std::hypot(dx, dy);
            if (radius > size / 2 + .5) continue;
            // With these arguments the angle is 0 at the top and grows clockwise. It comes out
            // between -.5 and .5 of a circle; adding 1 keeps it positive for hsv, which drops
            // whole turns.
            Color color = hsv(std::atan2(dx, -dy) / (2 * std::numbers::pi) + 1, std::min(1.0, radius / (size / 2)), 1);
            // The rim fades over one pixel: opaque up to 179.5, half at 180, gone at 180.5.
            color.a = std::min(1.0, size / 2 + .5 - radius);
            dot(canvas, x, y, color);
        }
    canvas.write(folder / "colorWheel.png");
}

// Nineteen hues from pale to dark, and greys.
void drawPalette(const std::filesystem::path& folder) {
    // Saturation and value for each row: first the colour gets stronger, then darker.
    constexpr std::pair<double, double> tones[] = {{.22, 1}, {.55, 1}, {.9, 1}, {.85, .66}, {.8, .36}};
    const Canvas canvas(20, 5);
    for (int row = 0; row < 5; row++) {
        for (int column = 0; column < 19; column++)
            dot(canvas, column, row, hsv(column / 19.0, tones[row].first, tones[row].second));
        // The last column is grey, from white in row 0 by steps of .25 to black in row 4. The hues
        // stop at 18/19, so red does not come twice.
        dot(canvas, 19, row, hsv(0, 0, 1 - row * .25));
    }
    canvas.write(folder / "palette.png");
}

// A note of stone in which one part after the other shines.
void drawNoteParts(const std::filesystem::path& folder) {
    const Canvas canvas(480, 160);
    for (int part = 0; part < 3; part++) {
        // Made anew for each part, so the part that shone before is stone again.
        Lane lane{hex(0x6C5A8C), hex(0x9484B0), hex(0x37264F)};
        (part == 0 ? lane.main : part == 1 ? lane.highlight : lane.outline) = part == 1 ? WHITE : GOLD;
        cairo_save(canvas);
        cairo_translate(canvas, part * 160 + 80, 80);
        note(canvas, 0, lane);
        cairo_restore(canvas);
    }
    canvas.write(folder / "note.png");
}

// A card with an ink outline, on which a symbol lies.
void badge(cairo_t* cr, Point at, double half, Color color, const Figure& symbol) {
    // The symbol is drawn with the same pen after the card, so it lies on top and its coordinates
    // count from the card's middle.
    stand(cr, at,
          [&](Pen& pen) {
              pen.part(slab(-half, -half, half * 2, half * 2, half * .4), color);
              symbol(pen);
          },
          {.weight = .7});
}

void drawClipboards(const std::filesystem::path& folder) {
    const auto lines = [](Pen& pen, double x, double y) {
        for (const double down : {8.0, 15.0, 22.0})
            pen.stroke(line({{x + 6, y + down}, {x + 20, y + down}}), 3, hex(0x9A72C7));
    };
    const Canvas copy(70, 70), paste(70, 70);
    badge(copy, {35, 35}, 28, MINT, [&](Pen& pen) {
        // The sheet behind comes first; the front one, 11 to the right and 10 lower, covers most
        // of it.
        pen.part(slab(-19, -20, 26, 30, 5), hex(0xE7C3B0));
        pen.part(slab(-8, -10, 26, 30, 5), WHITE);
        lines(pen, -8, -10);
    });
    badge(paste, {35, 35}, 28, GOLD, [&](Pen& pen) {
        pen.part(slab(-17, -16, 34, 36, 6), hex(0xB06A5C));
        pen.part(slab(-13, -10, 26, 27, 4), WHITE);
        lines(pen, -13, -12);
        // Last, because the clip reaches over the upper edge of both board and sheet.
        pen.part(slab(-8, -22, 16, 10, 4), hex(0xCFC3E6));
    });
    copy.write(folder / "copy.png");
    paste.write(folder / "paste.png");
}

// White, because the program turns them black on a light button.
void drawModButtons(const std::filesystem::path& images) {
    const Canvas canvas(270, 54);
    // Goes back to the identity first, so places do not add up: index 3 always means x = 189, the
    // middle of the fourth cell of 54.
    const auto place = [&](int index) { cairo_identity_matrix(canvas), cairo_translate(canvas, index * 54 + 27, 27); };
    const auto arrowhead = [&](double y, double up) {
        // y grows downwards, so up = 1 lifts the tip above the two ends and -1 turns the arrowhead
        // over.
        stroke(canvas, line({{-15, y + up * 8}, {0, y - up * 8, true}, {15, y + up * 8}}), 8, WHITE);
    };
    place(0), arrowhead(12, 1), arrowhead(-4, 1), stroke(canvas, line({{-15, -20}, {15, -20}}), 7, WHITE);
    place(1), arrowhead(0, 1);
    place(2), arrowhead(0, -1);
    place(3);
    // The teeth reach from 11 to 23 and the ring below from 8 to 16, so their feet merge with it
    // into one gear.
    for (int tooth = 0; tooth < 8; tooth++) fill(canvas, slab(-5, -23, 10, 12, 2.5).by(turn(tooth * 45)), WHITE);
    stroke(canvas, oval(0, 0, 12, 12), 8, WHITE);
    place(4);
    // An arc is joined by a line to the end of any path still open, so the path is cleared first.
    cairo_new_path(canvas);
    // Runs from the upper right through the bottom to the upper left and leaves 80 degrees open at
    // the top for the upright stroke.
    cairo_arc(canvas, 0, 2, 16, radians(-50), radians(230));
    setColor(canvas, WHITE);
    cairo_set_line_width(canvas, 7);
    cairo_stroke(canvas);
    stroke(canvas, line({{0, -20}, {0, -2}}), 7, WHITE);
    canvas.write(images / "modsMenuButtons.png");
}

void drawControllers(const std::filesystem::path& images) {
    const Canvas canvas(164, 60);
    stand(canvas, {41, 30},
          [](Pen& pen) {
              pen.part(slab(-36, -22, 72, 44, 9), hex(0xCFC3E6));
              for (int row = 0; row < 2; row++)
                  for (int key = 0; key < 5; key++)
                      pen.patch(slab(-29 + key * 12 + row * 2, -14 + row * 11, 8, 7, 2), hex(0x4D2C7D));
              pen.patch(slab(-17, 9, 34, 6, 2), hex(0x4D2C7D));
          },
          {.weight = .6});
    stand(canvas, {123, 30},
          [](Pen& pen) {
              pen.part(blob({{-22, -18},
                             {0, -14},
                             {22, -18},
                             {35, 2},
                             {33, 21},
                             {21, 17},
                             {10, 8},
                             {-10, 8},
                             {-21, 17},
                             {-33, 21},
                             {-35, 2}}),
                       hex(0xCFC3E6));
              pen.patch(slab(-25, -7, 15, 5, 1.5), hex(0x4D2C7D));
              pen.patch(slab(-20, -12, 5, 15, 1.5), hex(0x4D2C7D));
              for (int i = 0; i < 4; i++) {
                  // Starts on the right and goes clockwise: right, down, left, up, in the colours
                  // of lanes 0 to 3.
                  const Point button = Point{18, -4} + turn(i * 90)({6.5, 0});
                  pen.patch(oval(button.x, button.y, 3.3, 3.3), LANES[i].main);
              }
          },
          {.weight = .6});
    canvas.write(images / "controllertype.png");
}

// Somebody without a picture: a fennec's shadow.
void drawMissingIcon(const std::filesystem::path& images) {
    const Canvas canvas(150, 150);
    stand(canvas, {75, 88}, [](Pen& pen) {
        // The ears come before the head, which hides their roots; one shape serves both, mirrored
        // for the left.
        for (const double side : {-1.0, 1.0})
            pen.in(scale(side, 1), [&] {
                pen.part(blob({{12, -20}, {26, -62}, {50, -76}, {60, -48}, {44, -6}}), hex(0x6C3FA0));
            });
        pen.part(blob({{0, -38}, {44, -22}, {62, 12}, {40, 40}, {0, 50}, {-40, 40}, {-62, 12}, {-44, -22}}),
                 hex(0x7D4FB5));
    });
    write(canvas, {75, 118}, "?", {68, PLAIN_ENAMEL});
    canvas.write(images / "credits/missing_icon.png");
}

void drawLockedAward(const std::filesystem::path& images) {
    const Canvas canvas(150, 150);
    stand(canvas, {75, 75}, [](Pen& pen) {
        pen.part(oval(0, 0, 62, 62), hex(0x8087B0), [&] { pen.patch(oval(0, 0, 47, 47), hex(0x5F6690)); });
        // The shackle comes before the body: its ends at -4 vanish behind the body, whose top is
        // at -8.
        pen.rod(line({{-15, -4}, {-15, -18}, {0, -32}, {15, -18}, {15, -4}}), 13, hex(0xCFC3E6));
        pen.part(slab(-26, -8, 52, 40, 10), hex(0xC7CBE0));
        pen.patch(oval(0, 8, 6, 6), INK);
        pen.patch(card({{-3, 8}, {3, 8}, {4.5, 22}, {-4.5, 22}}, 1), INK);
    });
    canvas.write(images / "achievements/lockedachievement.png");
}

void drawEditorMarks(const std::filesystem::path& images) {
    const Canvas event(80, 80);
    cairo_translate(event, 40, 40);
    // The note is drawn for a cell of 160 elsewhere; .48 of that is 76.8 and fits the 80 here.
    cairo_scale(event, .48, .48);
    note(event, 90, {GOLD, WHITE, INK});
    event.write(images / "eventArrow.png");

    // One colour for each division of the beat, from quarters to 192nds.
    constexpr unsigned colors[] = {0xFF4B68, 0x2EB6FF, 0xA45CFF, 0xFFC93C, 0xC7CBE0, 0xFF86AE,
                                   0xF2633D, 0x3CCFB8, 0x5CDB4A, 0xE0348A, 0xFFFBF0};
    // All eleven frames share one name, so a colour's place in the list is the number of its
    // frame. New colours belong where their division comes in that order.
    Atlas marks;
    for (const unsigned color : colors)
        marks.add("chart_quant", 32, 32, [&](cairo_t* cr) {
            stand(cr, {16, 16},
                  [&](Pen& pen) {
                      pen.part(cut({{-9, -11, 3}, {11, 0, 4}, {-9, 11, 3}}), hex(color));
                  },
                  {.weight = .55});
        });
    marks.write(images / "chart_quant");
}

} // namespace

void draw(const std::filesystem::path& assets) {
    const std::filesystem::path images = assets / "shared/images", colors = images / "noteColorMenu";
    drawColorWheel(colors);
    drawPalette(colors);
    drawNoteParts(colors);
    drawClipboards(colors);
    drawModButtons(images);
    drawControllers(images);
    drawMissingIcon(images);
    drawLockedAward(images);
    drawEditorMarks(images);
}
