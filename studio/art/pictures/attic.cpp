// Week 2: the attic of the bat twins, with the moon in its round window and now and then a stroke of lightning.
#include "kit/Atlas.hpp"
#include "kit/Scenery.hpp"

using namespace art;

namespace {

// Wall, roof beams, floor and the final wash of light start at LEFT and are RIGHT - LEFT = 2100
// units wide. Widen them together here, and check that the roof slopes in attic() still reach the
// new edges.
constexpr double LEFT = -400, RIGHT = 1700;
constexpr Color BEAM = hex(0x1C1142), FAR = hex(0x3A2478), NEAR = hex(0x2A185C), LID = hex(0x4A2F8E);

// The window is built from back to front around the centre (640, 292): frame, sky, moon, town and
// lightning, then the bars. That centre is written out again for the bars, so moving the window
// means changing it in several places.
void window(cairo_t* cr, double flash) {
    const Path pane = oval(640, 292, 214, 214);
    fill(cr, oval(640, 292, 246, 246), BEAM);
    fill(cr, oval(640, 292, 230, 230), hex(0x6A45AE));
    cairo_save(cr);
    // The clip cuts what follows at the round edge of the pane. The lightning needs it: its first
    // point (560, 60) lies about 245 units from the centre, while the pane has a radius of 214.
    pane.trace(cr);
    cairo_clip(cr);
    // The stops of the sky go through this one mix, so they drift together towards the same bluish
    // white as `flash` grows.
    const auto sky = [flash](unsigned color) { return mix(hex(color), hex(0xF2F4FF), flash); };
    fade(cr, pane, {0, 80}, {0, 500}, {{0, sky(0x4B2E8C)}, {.5, sky(0x8E5FC4)}, {1, sky(0xFF9A4F)}});
    fill(cr, oval(664, 268, 128, 128), mix(hex(0xFFD79A), WHITE, flash));
    fill(cr, oval(652, 256, 110, 110), mix(hex(0xFFE8BE), WHITE, flash));
    town(cr, {400, 506, 52, "gsgdfmgsgdgfg", hex(0x5A357F), hex(0xFFC27E, .9), 7});
    // The bolt appears above one half only. Frames at .48 keep the brightened sky but show no
    // bolt, which gives the afterglow in draw().
    if (flash > .5)
        stroke(cr,
               line({{560, 60, true},
                     {596, 150, true},
                     {566, 158, true},
                     {606, 250, true},
                     {580, 256, true},
                     {618, 350, true}}),
               9, WHITE);
    // This ends the clip. Otherwise the bars and the rest of the attic, drawn on the same cairo
    // context, would show only inside the pane.
    cairo_restore(cr);
    // One slab, centred on the origin and 428 long like the pane's diameter, is turned about its
    // own middle and then moved into place. At 0 degrees it is the upright bar, at 90 the
    // crossbar.
    for (const double degrees : {0.0, 90.0})
        fill(cr, slab(-7, -214, 14, 428, 0).by(move(640, 292) * turn(degrees)), BEAM);
}

// `base` is the lower edge, and y grows downwards. The lid starts 6 above the body, so a box of
// height 84 standing on SEAM + 6 has its top at SEAM - 84. Whatever is to stand on it needs a base
// near that value.
void box(cairo_t* cr, double x, double base, double width, double height, Color color) {
    fill(cr, slab(x, base - height, width, height, 6), color);
    fill(cr, slab(x - 5, base - height - 6, width + 10, 20, 5), mix(color, LID, .7));
    // The strip of tape takes 16 percent of the width, from 42 to 58, and so stays centred on a
    // box of whatever width.
    fill(cr, slab(x + width * .42, base - height, width * .16, height, 0), hex(0xFF9A4F, .16));
}

void lantern(cairo_t* cr, double x, double y) {
    // The cord runs from y = -400 to the top of the body, which is 24 above the centre. For y =
    // 176 it is 552 long and ends at 152.
    fill(cr, slab(x - 2, -400, 4, 400 + y - 24, 0), BEAM);
    glow(cr, {x, y}, 110, 1, hex(0xFF9A4F, .4));
    fill(cr, oval(x, y, 25, 24), hex(0xFF9A4F));
    fill(cr, oval(x - 4, y - 4, 17, 17), hex(0xFFC27E));
    fill(cr, slab(x - 8, y - 31, 16, 12, 4), BEAM);
    for (const double side : {-1.0, 1.0}) fill(cr, oval(x + side * 9, y - 3, 3.5, 5), hex(0x7A2C4A));
    fill(cr, blob({{x - 11, y + 7, true}, {x, y + 10}, {x + 11, y + 7, true}, {x, y + 17}}), hex(0x7A2C4A));
}

// Just the sign of `side` counts: a positive one spreads the web down and to the right of the
// corner, the other down and to the left.
void web(cairo_t* cr, Point corner, double side) {
    const Color thread = hex(0x8E5FC4, .45);
    for (int i = 0; i < 5; i++) {
        // Five threads share a right angle in steps of 22.5 degrees: 0 to 90 on the one side, 180
        // back to 90 on the other. With y pointing down, 90 hangs straight down.
        const Point end = corner + turn(side > 0 ? i * 22.5 : 180 - i * 22.5)({190, 0});
        stroke(cr, line({{corner.x, corner.y}, {end.x, end.y}}), 2, thread);
    }
    for (const double reach : {60.0, 110.0, 160.0})
        for (int i = 0; i < 4; i++) {
            // `n` counts threads and may be a fraction: knot(1.5, r) lies midway between the
            // second and the third.
            const auto knot = [&](double n, double r) {
                return corner + turn(side > 0 ? n * 22.5 : 180 - n * 22.5)({r, 0});
            };
            // The middle of a cross thread is pulled in to .88 of its distance, so that it sags
            // towards the corner. At a reach of 110 the ends lie at 110 and the middle at 96.8.
            const Point a = knot(i, reach), b = knot(i + .5, reach * .88), c = knot(i + 1, reach);
            stroke(cr, line({{a.x, a.y}, {b.x, b.y}, {c.x, c.y}}), 2, thread);
        }
}

// Things here stand a few units below SEAM on purpose. attic() paints the floor and the dark
// skirting afterwards, which hides their lower edges, so this has to run before the floor.
void clutter(cairo_t* cr) {
    // left: a wardrobe, trunks, a drum
    fill(cr, slab(-150, 190, 200, SEAM - 185, 8), FAR);
    fill(cr, slab(-162, 178, 224, 26, 6), NEAR);
    fill(cr, slab(-52, 214, 5, 290, 0), NEAR);
    box(cr, 66, SEAM + 6, 150, 84, NEAR);
    // Its base at SEAM - 82 sinks 2 units into the lid of the trunk below, which begins at SEAM -
    // 84, so no gap shows.
    box(cr, 88, SEAM - 82, 104, 62, FAR);
    fill(cr, slab(236, SEAM - 74, 112, 80, 10), hex(0x55308C));
    fill(cr, oval(292, SEAM - 74, 56, 15), hex(0x8E5FC4));
    // Triangles 20 wide, set 21 apart, run from x = 240 to 344 and so fit within the drum, which
    // spans 236 to 348.
    for (int i = 0; i < 5; i++)
        fill(cr, card({{240 + i * 21.0, SEAM - 60}, {250 + i * 21.0, SEAM - 6}, {260 + i * 21.0, SEAM - 60}}, 1),
             hex(0x8E5FC4, .5));
    // right: cardboard, of which the robot was made, and an old gramophone
    box(cr, 1010, SEAM + 6, 170, 120, NEAR);
    box(cr, 1040, SEAM - 118, 120, 76, FAR);
    box(cr, 1196, SEAM + 6, 130, 84, FAR);
    fill(cr, card({{1240, SEAM - 84}, {1290, SEAM - 84}, {1272, SEAM - 150}, {1258, SEAM - 150}}, 4), hex(0x55308C));
    fill(cr,
         blob({{1258, SEAM - 140},
               {1236, SEAM - 210},
               {1176, SEAM - 258},
               {1290, SEAM - 286},
               {1362, SEAM - 226},
               {1290, SEAM - 196},
               {1274, SEAM - 140}}),
         hex(0x7A4AB8));
    // The mouth of the horn reuses three corners of the horn itself. Move them in both lists, or
    // the opening slips off the rim.
    fill(cr, blob({{1176, SEAM - 258}, {1290, SEAM - 286}, {1362, SEAM - 226}, {1262, SEAM - 242}}), hex(0x4B2E8C));
}

// `flash` is the lightning: 1 at its brightest.
void attic(cairo_t* cr, double flash) {
    // Later shapes cover earlier ones, so the order below matters: wall, window, clutter, roof,
    // floor, and last the light over the whole room.
    fade(cr, slab(LEFT, -400, RIGHT - LEFT, 1000, 0), {0, 0}, {0, SEAM}, {{0, hex(0x241650)}, {1, hex(0x4B2E8C)}});
    for (double x = LEFT; x < RIGHT; x += 92) fill(cr, slab(x, -400, 3, 1000, 0), hex(0x1C1142, .5));
    window(cr, flash);
    clutter(cr);
    // The roof comes down on both sides.
    for (const double side : {-1.0, 1.0}) {
        // The right half is drawn with x counted from the middle at 640 and mirrored for side -1.
        // The corner at 1100 lands on 1740 and on -460, beyond RIGHT and LEFT. The restore keeps
        // the second side from building on the first one's transform.
        cairo_save(cr);
        cairo_translate(cr, 640, 0);
        cairo_scale(cr, side, 1);
        fill(cr, card({{200, -420}, {1100, -420}, {1100, 320}}, 0), BEAM);
        fill(cr, card({{150, -420}, {200, -420}, {1100, 320}, {1100, 362}}, 0), hex(0x33206C));
        cairo_restore(cr);
    }
    fill(cr, slab(LEFT, 18, RIGHT - LEFT, 26, 0), hex(0x33206C));
    fill(cr, slab(LEFT, 38, RIGHT - LEFT, 9, 0), BEAM);
    // Webs come after the cross beam and start at y = 46, at its lower edge, so that they hang
    // from it.
    web(cr, {262, 46}, 1);
    web(cr, {1020, 46}, -1);
    lantern(cr, 330, 176);
    lantern(cr, 968, 158);

    const Path floor = slab(LEFT, SEAM, RIGHT - LEFT, 700, 0);
    fade(cr, floor, {0, SEAM}, {0, 720}, {{0, hex(0x5C3A96)}, {.3, hex(0x47297E)}, {1, hex(0x25144F)}});
    cairo_save(cr);
    floor.trace(cr);
    cairo_clip(cr);
    // The boards fan out towards the viewer: 80 apart at the seam, 170 apart at y = 760. The one
    // for i = 5 runs from x = 1040 to 1490. Many leave the picture, and the clip to the floor
    // holds them.
    for (int i = -30; i <= 30; i++)
        stroke(cr, line({{640 + i * 80.0, SEAM}, {640 + i * 170.0, 760}}), 3, hex(0x1C1142, .5));
    glow(cr, {640, 612}, 660, .17, mix(hex(0xFFB36F, .5), hex(0xFFFFFF, .95), flash));
    cairo_restore(cr);
    fill(cr, slab(LEFT, SEAM - 5, RIGHT - LEFT, 10, 0), BEAM);
    // A pale wash over everything painted so far, window included, hence last. Its opacity is .3
    // at full flash and .144 at .48.
    if (flash > 0) fill(cr, slab(LEFT, -400, RIGHT - LEFT, 1400, 0), hex(0xC9D4FF, .3 * flash));
}

} // namespace

void draw(const std::filesystem::path& assets) {
    const std::filesystem::path images = assets / "shared/images";
    // The still picture and the atlas frames take their size and placement from this one layer, so
    // that they stay in register.
    constexpr Layer layer{"halloween_bg_low", 1900, 1250, -200, -100, 1, 1, 760};
    drawLayer(images, layer, [](cairo_t* cr) { attic(cr, 0); });
    drawMenuScene(images, "spooky", [](cairo_t* cr) { attic(cr, 0); });

    Atlas atlas;
    const auto add = [&](const char* name, double flash) {
        atlas.add(name, layer.width, layer.height, [&](cairo_t* cr) {
            toScreen(cr, layer);
            attic(cr, flash);
        });
    };
    add("halloweem bg", 0);
    // Two frames with the bolt, six of afterglow just below the threshold in window(), then one at
    // 0, which is the resting picture again, so the strike ends without a jump.
    for (const double flash : {1.0, 1.0, .48, .48, .48, .48, .48, .48, 0.0})
        add("halloweem bg lightning strike", flash);
    atlas.write(images / "halloween_bg");
}
