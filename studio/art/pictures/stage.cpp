// The theatre in which everything begins: a paper town on the back wall, boards to one vanishing point, dark curtains.
#include "kit/Canvas.hpp"
#include "kit/Scenery.hpp"

using namespace art;

namespace {

constexpr double CAMERA = 690; // looks at gf
constexpr double LEFT = -700, RIGHT = 1980;

// Paints from back to front: sky, sun, towns, ground, light. Later fills cover earlier ones, so
// the order of the calls is the depth of the scene.
void wall(cairo_t* cr) {
    fade(cr, slab(LEFT, -500, RIGHT - LEFT, SEAM + 520, 0), {0, -60}, {0, SEAM},
         {{0, hex(0x3C1B56)}, {.42, hex(0x7D2C68)}, {.76, hex(0xD45A6C)}, {1, hex(0xF58F68)}});
    // the paper sun on its strings
    for (const double x : {560.0, 720.0}) fill(cr, slab(x, -500, 3, 680, 1), hex(0x2B1238, .35));
    for (const auto& [radius, alpha] : {std::pair{268.0, .16}, {236.0, .3}})
        fill(cr, oval(640, 336, radius, radius), hex(0xFFB877, alpha));
    fill(cr, oval(640, 336, 204, 204), hex(0xFFC27E));
    // Smaller by 22 and moved 12 up and 12 left, so the darker disc stays visible as a rim, about
    // 5 wide at the upper left and 39 at the lower right.
    fill(cr, oval(628, 324, 182, 182), hex(0xFFD08C));
    town(cr, {-420, SEAM, 92, "gfgsdgfgsgdgfgsgdgfsggdsfg", hex(0xA83F6C), hex(0xF58F68, .8), 4});
    town(cr, {-430, SEAM + 2, 80, "gsfgdgfgsdgg", hex(0x742A64), hex(0xFFC27E, .9), 9});
    town(cr, {826, SEAM + 2, 80, "mgfsgdgsfgdg", hex(0x742A64), hex(0xFFC27E, .9), 21});
    // Comes after the towns and hides what hangs below SEAM, such as the last 20 of the sky.
    fill(cr, slab(LEFT, SEAM, RIGHT - LEFT, 600, 0), hex(0x54234F));
    // the lamp's cone; the lamp itself hangs above the picture
    fade(cr, card({{596, -80}, {684, -80}, {950, 600}, {330, 600}}, 8), {0, 0}, {0, 560},
         {{0, hex(0xFFEDB3, .26)}, {1, hex(0xFFD999, 0)}});
}

void floor(cairo_t* cr) {
    const Path boards = slab(LEFT, SEAM, RIGHT - LEFT, 800, 0);
    fade(cr, boards, {0, SEAM}, {0, 720}, {{0, hex(0xB65262)}, {.25, hex(0x94405F)}, {1, hex(0x54234F)}});
    // The clip holds seams and glow to the boards. It must be lifted before the strip at the wall,
    // which starts 5 above SEAM and would lose its upper half.
    cairo_save(cr);
    boards.trace(cr);
    cairo_clip(cr);
    for (int i = -40; i <= 40; i++) { // 74 apart at the wall and 142 at the screen's edge
        // Linear in y, so two points make a seam. Seam 1 runs from 714 at the wall to 782 at y
        // 720, while seam 0 stays at 640, below the vanishing point.
        const auto along = [&](double y) { return 640 + i * (74 + 68 * (y - SEAM) / (720 - SEAM)); };
        stroke(cr, line({{along(SEAM), SEAM}, {along(1300), 1300}}), 3, hex(0x3B1445, .42));
    }
    glow(cr, {640, 612}, 700, .17, hex(0xFFC27E, .7));
    cairo_restore(cr);
    fill(cr, slab(LEFT, SEAM - 5, RIGHT - LEFT, 10, 0), hex(0x6E2A5C));
}

// A lamp on its rope, turned to the middle of the stage.
void lamp(cairo_t* cr) {
    cairo_save(cr);
    cairo_translate(cr, 44, 66);
    // Drawn before the rotation, so the rope stays upright while all that follows tilts. It ends
    // at -20, behind the lamp's top at -26.
    fill(cr, slab(-4, -500, 8, 480, 0), INK);
    cairo_rotate(cr, radians(-21));
    // The light has faded out at 320, before its shape ends at 330, so no lower edge shows. The
    // housing, drawn next, covers the upper end.
    fade(cr, card({{-32, 30}, {32, 30}, {76, 330}, {-62, 330}}, 6), {0, 30}, {0, 320},
         {{0, hex(0xFFEDB3, .34)}, {1, hex(0xFFD999, 0)}});
    fill(cr, blob({{-42, 32, true}, {-36, -4}, {0, -26}, {36, -4}, {42, 32, true}, {0, 38}}), INK);
    fill(cr, blob({{-34, 0}, {0, -19}, {10, -16}, {-18, 6}, {-33, 27, true}}), hex(0x6E2A5C));
    fill(cr, blob({{-30, 30, true}, {0, 26}, {30, 30, true}, {0, 54}}), hex(0xFFF3D0));
    cairo_restore(cr);
}

void curtain(cairo_t* cr) {
    // The folds hang from the inner edge outwards and are gathered by a golden band.
    const Path cloth = blob({{-600, -700, true},
                             {70, -700, true},
                             {58, 0},
                             {44, 220},
                             {-12, 420, true},
                             {16, 560},
                             {32, 1500, true},
                             {-600, 1500, true}});
    fill(cr, cloth, hex(0x7A1A4C));
    cairo_save(cr);
    cloth.trace(cr);
    cairo_clip(cr);
    for (int i = 0; i < 11; i++) {
        // Folds are 52 apart at the top and the foot but 42 at the band, which gathers them: fold
        // 0 goes from 30 to -36, fold 10 from -490 to -456.
        const double x = 30 - i * 52.0, band = -36 - i * 42.0;
        fill(cr,
             blob({{x, -700, true},
                   {x + 22, -700, true},
                   {x + 14, 100},
                   {band + 16, 420},
                   {x - 4, 1500, true},
                   {x - 28, 1500, true},
                   {band, 420},
                   {x - 8, 100}}),
             hex(0x5A1244));
    }
    stroke(cr, cloth, 9, hex(0xED5C6B));
    cairo_restore(cr);
    // Comes after the restore, because it reaches to -4 while the cloth is drawn in to -12 there;
    // the clip would cut it.
    fill(cr, card({{-600, 392}, {-4, 408}, {-4, 434}, {-600, 426}}, 8), hex(0xF0A03C));
}

void curtains(cairo_t* cr) {
    cairo_save(cr);
    cairo_translate(cr, -90, 0);
    curtain(cr);
    cairo_restore(cr);
    cairo_save(cr);
    // With the mirroring, x lands at 1370 - x, against x - 90 on the left: the inner edges at 70
    // come to 1300 and -20, both 660 from the middle at 640.
    cairo_translate(cr, 1370, 0);
    cairo_scale(cr, -1, 1);
    curtain(cr);
    cairo_restore(cr);
    for (int i = -5; i < 14; i++) { // the valance
        // Pieces stand 160 apart but are 172 wide, so neighbours overlap by 12 and no gap opens.
        const double x = i * 160.0;
        fill(cr, blob({{x - 6, -700, true}, {x + 166, -700, true}, {x + 164, 4, true}, {x + 80, 36}, {x - 4, 4, true}}),
             hex(0x7A1A4C));
        fill(cr, blob({{x - 4, 4, true}, {x + 80, 36}, {x + 164, 4, true}, {x + 80, 26}}), hex(0xF0A03C));
        fill(cr, blob({{x + 30, -700, true}, {x + 60, -700, true}, {x + 72, 24, true}, {x + 40, 0}}), hex(0x5A1244));
        fill(cr, blob({{x + 104, -700, true}, {x + 130, -700, true}, {x + 122, 4}, {x + 92, 24, true}}), hex(0x5A1244));
    }
}

// Light and smoke are white: they are added to what is behind them.
void drawSpotlight(const std::filesystem::path& images) {
    const Canvas canvas(600, 1300);
    const Path cone = cut({{270, 0, 0}, {330, 0, 0}, {580, 1230, 30}, {20, 1230, 30}});
    fade(canvas, cone, {0, 0}, {0, 1230}, {{0, hex(0xFFFFFF, .8)}, {.45, hex(0xFFFFFF, .3)}, {1, hex(0xFFFFFF, .12)}});
    fade(canvas, cut({{285, 0, 0}, {315, 0, 0}, {470, 1230, 30}, {130, 1230, 30}}), {0, 0}, {0, 1230},
         {{0, hex(0xFFFFFF, .4)}, {.6, hex(0xFFFFFF, .04)}});
    fill(canvas, oval(300, 1226, 285, 62), hex(0xFFFFFF, .55));
    canvas.write(images / "spotlight.png");
}

void drawSmoke(const std::filesystem::path& images) {
    const Canvas canvas(1800, 350);
    Dice dice(5);
    for (int i = 0; i < 150; i++) {
        const double radius = dice.between(50, 120), x = dice.between(radius, 1800 - radius);
        const double middle = 1 - std::abs(x - 900) / 900; // thick in the middle, thin at both ends
        // At x 900 middle is 1, and a puff of radius 100 lies between 120 and 288; at x 100 it is
        // .11 and the range is 218 to 288. The lower limit rises with the radius to keep big puffs
        // off the bottom edge.
        const double y = dice.between(230 - 110 * middle, 350 - radius * .62);
        glow(canvas, {x, std::max(y, radius * .62)}, radius, .62, hex(0xFFFFFF, .08 + .14 * middle));
    }
    canvas.write(images / "smoke.png");
}

} // namespace

void draw(const std::filesystem::path& assets) {
    const std::filesystem::path images = assets / "shared/images";
    drawLayer(images, {"stageback", 2280, 1260, -600, -200, .9, 1, CAMERA}, wall);
    drawLayer(images, {"stagefront", 2110, 580, -650, 600, .9, 1.1, CAMERA}, floor);
    drawLayer(images, {"stage_light", 300, 650, -125, -100, .9, 1.1, CAMERA}, lamp);
    drawLayer(images, {"stagecurtains", 2460, 1800, -500, -300, 1.3, .9, CAMERA}, curtains);
    drawMenuScene(images, "stage", [](cairo_t* cr) {
        wall(cr);
        floor(cr);
        // Wall and floor are done, so the curtains alone move down. Their cloth then starts at
        // -570 instead of -700, still well above 0.
        cairo_translate(cr, 0, 130);
        curtains(cr);
    });
    drawSpotlight(images);
    drawSmoke(images);
}
