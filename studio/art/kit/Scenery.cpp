/*
 * Paints stage backgrounds and what fills them: a town, its people, confetti, bunting and soft
 * lights. `drawLayer` and `drawMenuScene` each make a canvas, set its matrix and let the scene
 * draw before they write the image. The painters work on the context they are given. Where chance
 * decides, the dice start from a given seed, so the order and number of rolls are part of the
 * picture.
 */
#include "kit/Scenery.hpp"
#include "kit/Notes.hpp"
#include <numbers>

namespace art {
namespace {

// Fills the current path, so that must be traced first. Takes over the pattern and destroys it.
void paintPattern(cairo_t* cr, cairo_pattern_t* pattern, const std::vector<Stop>& stops) {
    for (const auto& [at, color] : stops)
        cairo_pattern_add_color_stop_rgba(pattern, at, color.r, color.g, color.b, color.a);
    cairo_set_source(cr, pattern);
    cairo_fill(cr);
    cairo_pattern_destroy(pattern);
}

// The town's landmark, in every stage that shows the town.
void metronomeTower(cairo_t* cr, double x, double width, const Town& town) {
    const double top = town.base - town.unit * 3.3, middle = x + width / 2, unit = town.unit;
    fill(cr,
         card({{x, town.base + 9}, {middle - width * .2, top}, {middle + width * .2, top}, {x + width, town.base + 9}},
              8),
         town.wall);
    fill(cr,
         card({{middle - width * .13, top + 16},
               {middle + width * .13, top + 16},
               {middle + width * .25, town.base - unit * .8},
               {middle - width * .25, town.base - unit * .8}},
              6),
         town.window);
    // The bar and the block on it have the colour of the wall, so they show up against the window
    // and must be drawn after it.
    fill(cr,
         card({{middle + 2, town.base - unit * .85},
               {middle - 2, town.base - unit * .85},
               {middle + width * .13, top + 20},
               {middle + width * .17, top + 22}},
              1),
         town.wall);
    fill(cr,
         card({{middle + width * .05, top + unit},
               {middle + width * .22, top + unit * 1.05},
               {middle + width * .19, top + unit * 1.3},
               {middle + width * .02, top + unit * 1.25}},
              3),
         town.wall);
}

void house(cairo_t* cr, double x, double width, double top, char roof, const Town& town, Dice& dice) {
    const double middle = x + width / 2;
    // The wall goes 10 below the base line. A letter that matches no roof below leaves the house
    // without one.
    fill(cr, slab(x, top, width, town.base - top + 10, 2), town.wall);
    if (roof == 'g')
        fill(cr, card({{x - 6, top + 3}, {middle, top - width * .55}, {x + width + 6, top + 3}}, 5), town.wall);
    if (roof == 's')
        fill(cr, card({{x - 4, top + 3}, {middle, top - width * 1.9}, {x + width + 4, top + 3}}, 4), town.wall);
    if (roof == 'd')
        fill(cr, oval(middle, top + 4, width * .46, width * .46), town.wall),
            fill(cr, oval(middle, top - width * .5, 5, 14), town.wall);
    if (roof == 'f')
        fill(cr, slab(x + width * .6, top - 20, 12, 30, 2), town.wall),
            fill(cr, slab(x - 4, top - 4, width + 8, 9, 3), town.wall);
    // Four rolls for each house, lit window or not. With a unit of 100 the rows start 14 and 56
    // below the top, and each window is 24 high.
    for (const double column : {.2, .56})
        for (const double row : {0.0, .42})
            if (dice.below(3))
                fill(cr, slab(x + width * column, top + 14 + row * town.unit, width * .2, town.unit * .24, 4),
                     town.window);
}

} // namespace

void toScreen(cairo_t* cr, const Layer& layer) {
    constexpr double zoom = .9, cameraY = 580 - 360;
    cairo_scale(cr, 1 / layer.enlarged, 1 / layer.enlarged);
    // Calls apply to a point from the last to the first: away from the screen's middle, divided by
    // the zoom, moved to the camera's view in the layer, then divided by `enlarged`. With scroll
    // 1, camera 640 and the layer at (0, 0), the screen's middle (640, 360) lands on (640, 580),
    // or on (320, 290) if `enlarged` is 2.
    cairo_translate(cr, 640 + layer.scroll * (layer.camera - 640) - layer.x, 360 + layer.scroll * cameraY - layer.y);
    cairo_scale(cr, 1 / zoom, 1 / zoom);
    cairo_translate(cr, -640, -360);
}

void drawLayer(const std::filesystem::path& images, const Layer& layer, Scene scene) {
    const Canvas canvas(layer.width, layer.height);
    toScreen(canvas, layer);
    scene(canvas);
    canvas.write(images / (std::string(layer.file) + ".png"));
}

void drawMenuScene(const std::filesystem::path& images, const std::string& stage, Scene scene) {
    const Canvas canvas(1280, 386);
    cairo_translate(canvas, 640, -98);
    // Shows the scene at three quarters of its size, from about -213 to 1493 across and 131 to 645
    // down. A scene that stops at 0 and 1280 leaves bare strips at the sides.
    cairo_scale(canvas, .75, .75);
    cairo_translate(canvas, -640, 0);
    scene(canvas);
    canvas.write(images / "menubackgrounds" / ("menu_" + stage + ".png"));
}

void fade(cairo_t* cr, const Path& path, Point from, Point to, const std::vector<Stop>& stops) {
    path.trace(cr);
    paintPattern(cr, cairo_pattern_create_linear(from.x, from.y, to.x, to.y), stops);
}

void glow(cairo_t* cr, Point at, double radius, double flatten, Color color) {
    Color half = color, none = color;
    // The outer stop keeps the colour and loses just its alpha. An alpha of .8 is .36 halfway out
    // and 0 at the rim.
    half.a *= .45, none.a = 0;
    cairo_save(cr);
    cairo_translate(cr, at.x, at.y);
    // Flattens the circle and its gradient together; 0 would leave cairo with a matrix it can't
    // invert.
    cairo_scale(cr, 1, flatten);
    // Without this, a point left from earlier drawing would be joined to the arc by a line.
    cairo_new_path(cr);
    cairo_arc(cr, 0, 0, radius, 0, 2 * std::numbers::pi);
    paintPattern(cr, cairo_pattern_create_radial(0, 0, 0, 0, 0, radius), {{0, color}, {.5, half}, {1, none}});
    cairo_restore(cr);
}

void town(cairo_t* cr, const Town& town) {
    Dice dice(town.seed);
    double x = town.x;
    for (const char roof : town.roofs) {
        if (roof == 'm') {
            metronomeTower(cr, x, town.unit * 1.5, town);
            x += town.unit * 1.42;
            continue;
        }
        // An 's' takes no roll for its width, so changing one letter can alter all the houses
        // after it. With a unit of 100, a house is 80 wide under an 's' and at least 100 under
        // other roofs.
        const double width = town.unit * (roof == 's' ? .8 : 1 + dice.below(5) * .12);
        house(cr, x, width, town.base - town.unit * (1 + dice.below(5) * .17), roof, town, dice);
        // Steps a little less than the width, so that neighbours overlap and no sky shows between
        // them.
        x += width * .97;
    }
}

void draw(cairo_t* cr, const Townsman& who) {
    constexpr Color furs[] = {hex(0xF0B878), hex(0xB08060), hex(0xE8E0F0), hex(0x9A8FC0), hex(0xF2A08A)};
    const auto in = [&](Color color) { return mix(color, who.air, who.haze); };
    const Color fur = in(furs[who.kind % 5]), coat = in(who.coat), dark = in(INK);
    // Fur repeats after 5 kinds and ears after 4, which makes 20 different townsmen: kind 7 has
    // the third fur and, with 3 here, a beak and no ears.
    const int ears = who.kind % 4;
    cairo_save(cr);
    cairo_scale(cr, 1 - who.stretch * .03, 1 + who.stretch * .06);
    // Arms and ears come before body and head, which then cover the joints.
    for (const double side : {-1.0, 1.0}) {
        if (who.cheers)
            stroke(cr, line({{side * 40, -88}, {side * 76, -140}, {side * 70, -196}}), 26, coat),
                fill(cr, oval(side * 70, -202, 17, 17), fur);
        else stroke(cr, line({{side * 46, -84}, {side * 62, -50}, {side * 54, -16}}), 26, coat);
        if (ears == 0)
            fill(cr,
                 blob({{side * 14, -176}, {side * 18, -236}, {side * 38, -258}, {side * 50, -230}, {side * 44, -172}}),
                 fur);
        if (ears == 1) fill(cr, oval(side * 44, -196, 22, 22), fur);
        if (ears == 2) fill(cr, cut({{side * 10, -186, 4}, {side * 50, -226, 6}, {side * 58, -160, 4}}), fur);
    }
    fill(cr, slab(-54, -104, 108, 140, 40), coat);
    fill(cr, oval(0, -146, 62, 54), fur);
    fill(cr, slab(-42, -106, 84, 22, 11), in(mix(who.coat, WHITE, .6)));
    if (who.behind) {
        cairo_restore(cr);
        return;
    }
    for (const double side : {-1.0, 1.0}) fill(cr, oval(side * 24, -152, 7, 9), dark);
    if (ears == 3) fill(cr, cut({{-14, -140, 4}, {14, -140, 4}, {0, -116, 5}}), in(hex(0xFFB02E)));
    else fill(cr, oval(0, -134, 9, 7), dark);
    if (who.cheers) fill(cr, oval(0, -114, 14, 9), in(MOUTH));
    cairo_restore(cr);
}

void confetti(cairo_t* cr, Point low, Point high, int count, unsigned seed) {
    constexpr Color papers[] = {hex(0xFFC93C), hex(0xFF5F7E), hex(0x5CC9F0), hex(0x8EDB4F), hex(0xFFF6E0)};
    Dice dice(seed);
    for (int i = 0; i < count; i++) {
        const double x = dice.between(low.x, high.x), y = dice.between(low.y, high.y), size = dice.between(.7, 1.3);
        const int angle = dice.below(180); // rolled here: in one call each compiler would roll in its own order
        // The slip is centred on (0, 0), so it turns about its own middle before it moves.
        fill(cr, slab(-8 * size, -5 * size, 16 * size, 10 * size, 3).by(move(x, y) * turn(angle)),
             papers[dice.below(5)]);
    }
}

void bunting(cairo_t* cr, Point from, Point to, double sag, int flags) {
    // The sag is greatest halfway, where 4t(1 - t) is 1: a sag of 60 hangs the middle 60 lower and
    // leaves both ends in place.
    const auto rope = [&](double t) { return from + (to - from) * t + Point{0, sag * 4 * t * (1 - t)}; };
    for (int i = 0; i < flags; i++) {
        // Each flag takes the middle 72 hundredths of its share of the rope, so gaps remain
        // between them.
        const Point left = rope((i + .14) / flags), right = rope((i + .86) / flags), middle = (left + right) * .5;
        Color color = LANES[i % 4].main;
        color.a = .92;
        fill(cr, card({left, right, middle + Point{0, 40}}, 4), color);
        fill(cr, card({left, right, middle + Point{0, 11}}, 2), hex(0x2B1238, .25));
    }
    std::vector<Node> cord;
    for (int i = 0; i <= 8; i++) cord.push_back({rope(i / 8.0).x, rope(i / 8.0).y});
    // Drawn last, over the upper edges of the flags; with no flags the cord still hangs.
    stroke(cr, line(cord), 4, INK);
}

} // namespace art
