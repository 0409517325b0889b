// Week 5: the shopping arcade in winter, full of people; and the same after the lights went out.
#include "kit/Atlas.hpp"
#include "kit/Pen.hpp"
#include "kit/Scenery.hpp"
#include <cmath>
#include <numbers>

using namespace art;

namespace {

// Paints the layers of one stage, lit and dark, and its moving figures. draw starts everything: it
// gives drawLayer the place of a picture together with the function that paints it, while
// drawCrowds and drawSanta fill and write atlases of their own. The scene functions work in the
// stage's coordinates, with the middle at 640 and the floor at SEAM, so that separate layers line
// up. Inside each function the order of calls runs from back to front. tree and snow serve both
// states by way of their arguments.
constexpr double LEFT = -700, RIGHT = 2000, CAMERA = 690;
constexpr double GALLERY = 262; // where the upper crowd stands
// AIR is what the crowd sinks into; STONE is also the tone that dimmed shops are mixed towards.
constexpr Color AIR = hex(0x43245F), STONE = hex(0x4E2A6C), TRIM = hex(0xB06A4E), DARK = hex(0x2C164E);

void garland(cairo_t* cr, Point from, Point to, double sag) {
    // The rope hangs as a parabola: 4t(1 - t) is 0 at both ends and 1 in the middle, so the lowest
    // point lies exactly `sag` below the straight line.
    const auto at = [&](double t) { return from + (to - from) * t + Point{0, sag * 4 * t * (1 - t)}; };
    std::vector<Node> cord;
    for (int i = 0; i <= 6; i++) cord.push_back({at(i / 6.0).x, at(i / 6.0).y});
    stroke(cr, line(cord), 13, hex(0x2F7D5B));
    constexpr Color lamps[] = {hex(0xFFE27A), hex(0xFF6F7E), hex(0x7BD8EA)};
    // The lamps leave out both ends, because neighbouring garlands share them and would hang two
    // lamps on one spot.
    for (int i = 1; i < 9; i++) {
        const Point p = at(i / 9.0);
        glow(cr, p, 22, 1, hex(0xFFE27A, .35));
        fill(cr, oval(p.x, p.y + 4, 7, 7), lamps[i % 3]);
    }
}

// `dim` leaves it in the dark behind the notes.
void shop(cairo_t* cr, double x, double top, double width, double height, Color awning, double dim = 0) {
    // 0 keeps a colour and 1 turns it into STONE. The light and the awning pass through here; the
    // frame and the goods keep their tones.
    const auto in = [&](Color color) { return mix(color, STONE, dim); };
    fill(cr, slab(x, top, width, height, 8), DARK);
    fade(cr, slab(x + 10, top + 16, width - 20, height - 16, 6), {0, top}, {0, top + height},
         {{0, in(hex(0xFFE2A0))}, {1, in(hex(0xF59A6E))}});
    for (int i = 0; i < 3; i++)
        fill(cr, slab(x + 24 + i * (width - 40) / 3, top + height - 54, (width - 90) / 3, 54, 8), hex(0xA8446E, .6));
    // The number of strips is rounded down and their width stretched to fill the shop: 236 gives 9
    // strips of about 26.2. The extra 1 in width overlaps the next strip, so that no gap shows
    // between them.
    const int strips = int(width / 26);
    for (int i = 0; i < strips; i++)
        fill(cr, slab(x + i * width / strips, top - 4, width / strips + 1, 36, 9), in(i % 2 ? hex(0xFFE9C8) : awning));
}

void walls(cairo_t* cr) {
    fade(cr, slab(LEFT, -900, RIGHT - LEFT, 2200, 0), {0, -200}, {0, SEAM},
         {{0, hex(0x1E1444)}, {.5, hex(0x4A2874)}, {1, hex(0x8E3F78)}});
    // the great window under the roof, with the snowy town behind
    const Path pane = cut({{300, 250, 0}, {300, -60, 200}, {980, -60, 200}, {980, 250, 0}});
    // The frame is a larger shape behind the pane, and what stands out around it is the border: 20
    // at the sides, 22 above, 12 below.
    fill(cr, cut({{280, 262, 0}, {280, -82, 210}, {1000, -82, 210}, {1000, 262, 0}}), DARK);
    // The clip keeps the glow, the moon, the town and the snowflakes inside the pane. It has to be
    // lifted again before the bars and shops, which reach beyond it.
    cairo_save(cr);
    pane.trace(cr);
    cairo_clip(cr);
    fade(cr, pane, {0, -60}, {0, 250}, {{0, hex(0x16265E)}, {1, hex(0x5A86BC)}});
    glow(cr, {640, 150}, 260, 1, hex(0xCFE0F4, .5));
    fill(cr, oval(640, 150, 120, 120), hex(0xDCE4EE));
    // The town's base at 262 lies below the pane's edge at 250, so the clip cuts off its foot.
    town(cr, {290, 262, 48, "gfsgdgfsgfmgsfgdgfg", hex(0x33508E), hex(0xFFD98A), 6});
    Dice dice(3);
    for (int i = 0; i < 70; i++)
        fill(cr, oval(dice.between(300, 980), dice.between(-60, 250), 3, 3), hex(0xFFFFFF, .8));
    cairo_restore(cr);
    for (const double x : {466.0, 636.0, 806.0}) fill(cr, slab(x, -82, 9, 344, 0), DARK);
    // Counted from the middle outwards, three to each side. The nearest on the right spans 1030 to
    // 1250 and so stays clear of the window's frame, which ends at 1000.
    for (const double side : {-1.0, 1.0})
        for (int i = 0; i < 3; i++)
            shop(cr, 640 + side * (500 + i * 270) - 110, 96, 220, 170, i % 2 ? hex(0x3CCFB8) : hex(0xE8456B), .7);
}

// A staircase that rolls from the gallery to the ground. Its rail comes out of the gallery's and ends in the snow.
void escalator(cairo_t* cr, double side) {
    // From here x counts outwards from the middle of the stage, and a side of -1 mirrors the
    // drawing: 330 lands at 970 or at 310. Without the restore at the end, the second staircase
    // would be placed relative to the first.
    cairo_save(cr);
    cairo_translate(cr, 640, 0);
    cairo_scale(cr, side, 1);
    // The top, 226, runs through the middle of the gallery's rail, which lies between 222 and 231.
    const double top = GALLERY - 36, foot = SEAM - 70;
    // The upper edge from 330 to 770 has the same points as the rail stroked below; move them
    // together. The foot reaches 40 below SEAM, where the snow covers it.
    fill(cr,
         blob({{330, top, true},
               {380, top + 26},
               {610, foot - 20},
               {660, foot},
               {744, foot},
               {770, foot + 26},
               {770, SEAM + 40, true},
               {560, SEAM + 40, true},
               {330, GALLERY + 60, true}}),
         DARK);
    for (int i = 0; i < 9; i++) // lamps along the steps
        fill(cr, oval(372 + i * 29, GALLERY + 44 + i * 25, 5, 5), hex(0xFFC27E, .8));
    // The rail starts 80 before the staircase, on top of the gallery's rail and in the same
    // colour, which hides the join.
    stroke(cr,
           line({{250, top},
                 {330, top},
                 {380, top + 26},
                 {610, foot - 20},
                 {660, foot},
                 {744, foot},
                 {770, foot + 26},
                 {770, SEAM + 40}}),
           11, TRIM);
    fill(cr, slab(318, top - 12, 24, 118, 8), STONE); // a lamp where they part
    glow(cr, {330, top - 24}, 60, 1, hex(0xFFC27E, .5));
    fill(cr, oval(330, top - 24, 15, 15), hex(0xFFD9A0));
    cairo_restore(cr);
}

// The gallery's rail with the ground floor below.
void gallery(cairo_t* cr) {
    fill(cr, slab(LEFT, GALLERY, RIGHT - LEFT, 30, 0), STONE);
    fill(cr, slab(LEFT, GALLERY + 26, RIGHT - LEFT, 8, 0), TRIM);
    for (double x = LEFT; x < RIGHT; x += 34) fill(cr, slab(x, GALLERY - 34, 6, 36, 0), STONE);
    fill(cr, slab(LEFT, GALLERY - 40, RIGHT - LEFT, 9, 0), TRIM);
    // Begins right under the trim, which ends at GALLERY + 34. Above the rail little is painted,
    // so that the walls stay visible behind it.
    fade(cr, slab(LEFT, GALLERY + 34, RIGHT - LEFT, 1000, 0), {0, GALLERY}, {0, SEAM},
         {{0, hex(0x32194F)}, {1, hex(0x6E3270)}});
    // Nearer than the shops upstairs, hence .35 of dimming instead of .7. They stand 310 apart and
    // are 236 wide, which leaves 74 of wall between them.
    for (int i = 0; i < 8; i++)
        shop(cr, -560 + i * 310, GALLERY + 76, 236, 180, i % 2 ? hex(0xE8456B) : hex(0x3CCFB8), .35);
    // After the shops, since the staircases pass in front of them.
    for (const double side : {-1.0, 1.0}) escalator(cr, side);
    // Each span ends where the next begins: eight of 300, from -660 to 1740.
    for (int i = -2; i < 6; i++) garland(cr, {i * 300.0 - 60, GALLERY + 20}, {i * 300.0 + 240, GALLERY + 20}, 26);
}

// Both trees share trunk and tiers and differ there in colour alone. The evil one then gets a face
// and returns before the balls and the star.
void tree(cairo_t* cr, bool evil) {
    const Color leaves = evil ? hex(0x1E3358) : hex(0x2F8A62), light = evil ? hex(0x2C4A74) : hex(0x4FB06A);
    fill(cr, slab(614, 470, 52, 80, 8), evil ? hex(0x2A1B46) : hex(0x7A4452));
    // From the lowest and widest tier upwards, so that each overlaps the one beneath. Tier 3 goes
    // from 336 to 506 with a half width of 230, tier 0 from 60 to 230 with 86.
    for (int tier = 3; tier >= 0; tier--) {
        const double top = 60 + tier * 92, half = 86 + tier * 48, base = top + 170;
        fill(cr,
             blob({{640, top, true},
                   {640 + half * .5, base - 50},
                   {640 + half, base - 6, true},
                   {640 + half * .5, base + 10},
                   {640, base - 4},
                   {640 - half * .5, base + 10},
                   {640 - half, base - 6, true},
                   {640 - half * .5, base - 50}}),
             leaves);
        // The lighter patch lies on the left half only, as if lit from there.
        fill(cr,
             blob({{640, top + 12, true},
                   {640 - half * .3, base - 50},
                   {640 - half * .8, base - 14, true},
                   {640 - half * .2, base - 30}}),
             light);
    }
    if (evil) {
        for (const auto& [x, y] : {std::pair{590.0, 268.0}, {690.0, 268.0}}) { // the tree looks back
            fill(cr, oval(x, y, 25, 19), hex(0xFFE27A));
            // The pupils move a tenth of the way to the middle: 590 becomes 595 and 690 becomes
            // 685.
            fill(cr, oval(x + (640 - x) * .1, y + 2, 8, 15), INK);
        }
        fill(cr, blob({{560, 344, true}, {640, 372}, {720, 344, true}, {700, 394}, {640, 412}, {580, 394}}), INK);
        // Eight teeth, 17 apart and pointing down, span 574 to 707 and so stay within the mouth,
        // which goes from 560 to 720.
        for (int i = 0; i < 8; i++)
            fill(cr, cut({{574.0 + i * 17, 352, 2}, {588.0 + i * 17, 354, 2}, {581.0 + i * 17, 376, 2}}),
                 hex(0xFFF6E0));
        return;
    }
    Dice dice(14);
    constexpr Color balls[] = {GOLD, hex(0xFF5F7E), hex(0x7BD8EA), hex(0xE3CCFF)};
    for (int i = 0; i < 34; i++) {
        // The spread grows with the way down, which keeps the balls on the tree: at t = .12 they
        // hang at 138 within 30 of the trunk's middle, at t = 1 at 490 within 162. One more roll
        // in this loop would shift all the balls after it.
        const double t = dice.between(.12, 1), y = 90 + t * 400, x = 640 + dice.between(-1, 1) * (12 + t * 150);
        fill(cr, oval(x, y, 9, 9), balls[i % 4]);
        fill(cr, oval(x - 3, y - 3, 3, 3), WHITE);
    }
    std::vector<Corner> star;
    // Ten corners, 36 degrees apart, alternate between radius 38 and 17. The -90 turns the first
    // tip straight up, to (640, 20).
    for (int i = 0; i < 10; i++) {
        const Point p = turn(i * 36 - 90)({i % 2 ? 17.0 : 38.0, 0});
        star.push_back({640 + p.x, 58 + p.y, 4});
    }
    glow(cr, {640, 58}, 90, 1, hex(0xFFE27A, .5));
    fill(cr, cut(star), GOLD);
}

void snow(cairo_t* cr, Color top, Color bottom, Color track) {
    std::vector<Node> edge = {{LEFT, 1200, true}, {LEFT, 500, true}};
    // Remainders make the edge uneven without dice: the first heights are 495, 514 and 491. The
    // nodes stay between 486 and 517, above SEAM, so the snow covers the foot of the wall.
    for (int i = 1; i < 18; i++) edge.push_back({LEFT + i * 150.0, 496 + (i * 53) % 22 - (i % 2) * 10.0});
    edge.push_back({RIGHT, 500, true});
    edge.push_back({RIGHT, 1200, true});
    const Path ground = blob(edge);
    fade(cr, ground, {0, 490}, {0, 730}, {{0, top}, {1, bottom}});
    // Flat marks, 127 apart; the remainders scatter them between 560 and 709 and vary their half
    // width among 46, 62 and 78.
    for (int i = 0; i < 22; i++) fill(cr, oval(LEFT + i * 127, 560 + (i * 71) % 150, 46 + i % 3 * 16, 6), track);
    glow(cr, {640, 616}, 640, .17, hex(0xFFE9C8, .7));
}

constexpr unsigned coats[] = {0xE8456B, 0x3CCFB8, 0xFFC93C, 0x5B6FD0, 0xF2633D, 0x9A72C7, 0x4FB06A};

// Against the light of the shops, so that they stay behind the singers and the notes.
void crowd(cairo_t* cr, double base, double size, double step, double stretch, bool cheers, int seed) {
    // Row 0 stands behind: it is drawn first, higher by 46 times the size, and with more haze. The
    // front row is shifted by half a step and fills its gaps.
    for (int row = 0; row < 2; row++)
        for (int i = 0; i < int(2200 / step); i++) {
            // The step of 11 shares no factor with 7, 3 or 2. Coats therefore go through all seven
            // colours before one returns, every third person keeps the arms down, and neighbours
            // stretch in opposite directions.
            const int kind = i * 11 + row * 3 + seed; // neighbours differ in everything
            const double x = -250 + i * step + row * step / 2;
            // Each person gets a fresh transform; otherwise the shifts and scales would add up
            // along the row.
            cairo_save(cr);
            cairo_translate(cr, x, base - (1 - row) * 46 * size);
            cairo_scale(cr, size, size);
            draw(cr, Townsman{kind, hex(coats[kind % 7]), AIR, row ? .74 : .86, stretch * (kind % 2 ? 1 : -1),
                              cheers && kind % 3 != 0});
            cairo_restore(cr);
        }
}

void drawCrowds(const std::filesystem::path& folder) {
    // One beat in eight frames, as the stretch of a Townsman: squashed, up on tiptoe, then
    // settling. Half the crowd gets it with the sign reversed.
    constexpr double bob[] = {-1, -.6, .1, .9, .9, .6, .1, .1};
    Atlas below, above;
    const auto add = [](Atlas& atlas, const char* name, const Layer& layer, double base, double size, double step,
                        double stretch, bool cheers) {
        atlas.add(name, layer.width, layer.height, [&](cairo_t* cr) {
            toScreen(cr, layer);
            // The layer's width doubles as the seed. It is the same for all frames of one crowd,
            // so nobody changes coat or face between frames, and it differs between the two
            // crowds.
            crowd(cr, base, size, step, stretch, cheers, layer.width);
        });
    };
    constexpr Layer front{"", 2040, 600, -300, 140, .9, 1, CAMERA}, back{"", 2000, 500, -240, -90, .33, .85, CAMERA};
    for (const double stretch : bob) add(below, "Bottom Level Boppers Idle", front, 500, .72, 112, stretch, false);
    // Cheering uses the same layer, base and step as the idle frames, so everybody stays in place
    // when the animation changes.
    for (const double stretch : {-1.0, .6, .9, .9})
        add(below, "Bottom Level Boppers HEY", front, 500, .72, 112, stretch, true);
    // Smaller and closer together than below: at .46 a person is about 106 high, against 166 at
    // .72. The base lies 20 under the upper edge of the gallery's floor.
    for (const double stretch : bob) add(above, "Upper Crowd Bob", back, GALLERY + 20, .46, 74, stretch, false);
    below.write(folder / "bottomBop");
    above.write(folder / "upperBop");
}

// An old bear in a red coat, who is afraid of crowds. The program puts his picture far out of sight, so he stands at
// its right edge, where the camera finds him beside the opponent.
void drawSanta(const std::filesystem::path& folder) {
    Atlas atlas;
    // Twelve frames that loop. Even ones stand 2.5 to the left and odd ones 2.5 to the right,
    // while the squash goes from .96 at frame 0 to 1.04 at frame 6 and back.
    for (int frame = 0; frame < 12; frame++) {
        const double shiver = std::sin(frame * std::numbers::pi) + (frame % 2 ? 2.5 : -2.5),
                     squash = 1 - .04 * std::cos(frame / 12.0 * 2 * std::numbers::pi);
        atlas.add(
            "santa idle in fear", 1010, 600,
            [&](cairo_t* cr) {
                stand(
                    cr, {775 + shiver, 580},
                    [&](Pen& pen) {
                        // Inside this function y is 0 at the soles and negative upwards. Later
                        // parts cover earlier ones: the head hides the inner halves of the ears,
                        // and the hands come last, in front of coat and beard.
                        pen.bend = spine(0, squash, 330);
                        const Color red = hex(0xD8344F), fur = hex(0xB08060);
                        for (const double side : {-1.0, 1.0})
                            pen.part(slab(side * 56 - 38, -60, 76, 60, 20), hex(0x4D2F73));
                        pen.part(blob({{-90, -330}, {90, -330}, {150, -160}, {120, -40}, {-120, -40}, {-150, -160}}),
                                 red, [&] { pen.patch(slab(-170, -96, 340, 40, 10), WHITE); });
                        pen.part(slab(-140, -196, 280, 34, 12), hex(0x4D2F73));
                        pen.part(slab(-24, -202, 48, 46, 8), GOLD);
                        for (const double side : {-1.0, 1.0}) pen.part(oval(side * 66, -424, 27, 27), fur);
                        pen.part(oval(0, -366, 92, 84), fur);
                        for (const double side : {-1.0, 1.0})
                            pen.part(oval(side * 30, -386, 19, 25), WHITE), pen.patch(oval(side * 28, -384, 6, 8), INK);
                        pen.part(blob({{-70, -350}, {0, -366}, {70, -350}, {56, -272}, {0, -250}, {-56, -272}}), WHITE);
                        pen.part(oval(0, -352, 18, 13), INK);
                        pen.stroke(line({{-22, -322}, {-10, -330}, {2, -320}, {14, -330}, {24, -322}}), 6);
                        pen.part(blob({{-82, -420, true},
                                       {-50, -500},
                                       {50, -540},
                                       {110, -480},
                                       {60, -470},
                                       {82, -420, true}}),
                                 red);
                        pen.part(oval(112, -474, 22, 22), WHITE);
                        pen.part(slab(-92, -438, 184, 36, 17), WHITE);
                        for (const double side : {-1.0, 1.0}) { // hands before the chest
                            // The bow is measured to the left of the way, and the two arms run in
                            // mirrored directions, so its sign has to change with the side to bend
                            // them alike.
                            pen.part(limb({side * 96, -300}, {side * 34, -250}, side * -34, 58, 54, 46), red);
                            pen.part(oval(side * 26, -246, 27, 24), hex(0x2F8A62));
                        }
                    },
                    {.size = .74, .weight = 1.1});
            },
            20);
    }
    atlas.write(folder / "santa");
}

void evilWalls(cairo_t* cr) {
    fade(cr, slab(LEFT, -1200, RIGHT - LEFT, 2600, 0), {0, -500}, {0, SEAM},
         {{0, hex(0x0F1436)}, {.6, hex(0x1F2A5E)}, {1, hex(0x2F4A80)}});
    // Nine dark arches, 200 wide and 300 apart. The radius of 90 stays under half the width, which
    // leaves 20 of flat top.
    for (int i = 0; i < 9; i++)
        fill(cr,
             cut({{-620 + i * 300.0, 470, 0},
                  {-620 + i * 300.0, 150, 90},
                  {-420 + i * 300.0, 150, 90},
                  {-420 + i * 300.0, 470, 0}}),
             hex(0x151B48));
    fill(cr, slab(LEFT, 96, RIGHT - LEFT, 24, 0), hex(0x151B48));
    Dice dice(21);
    for (int i = 0; i < 30; i++) { // something sits in the dark and listens
        const double x = dice.between(LEFT, RIGHT), y = dice.between(190, 430), size = dice.between(3, 7);
        // The eyes of a pair sit two sizes to either side of x, which leaves a gap as wide as one
        // eye.
        for (const double side : {-1.0, 1.0})
            fill(cr, oval(x + side * size * 2, y, size, size * .8), hex(0xFFE27A, .75));
    }
    // the lamps that come on first
    for (int i = 0; i < 7; i++) {
        // The lamps hang at -230 and -290 in turn. The cord starts at -1200 and has the height
        // 1200 + y, so it ends in the lamp's middle, and the lamp is painted over it.
        const double x = -260 + i * 300.0, y = -230 - (i % 2) * 60;
        fill(cr, slab(x - 3, -1200, 6, 1200 + y, 0), hex(0x0F1436));
        glow(cr, {x, y}, 170, 1, hex(0x7BD8EA, .4));
        fill(cr, oval(x, y, 36, 36), hex(0xC9F2F5));
    }
    // the ceiling is lost in the dark: the scene before the song looks beyond the picture's upper edge
    cairo_identity_matrix(cr);
    fade(cr, slab(0, 0, 2250, 130, 0), {0, 0}, {0, 130}, {{0, hex(0x000000)}, {1, hex(0x000000, 0)}});
}

} // namespace

void draw(const std::filesystem::path& assets) {
    const std::filesystem::path images = assets / "shared/images", folder = images / "christmas";
    // The farther a layer, the slower it scrolls: .2 for the walls, .3 for the gallery, .4 for the
    // tree, 1 for the snow. Place, scroll and enlargement describe how the program shows the
    // picture, so they have to agree with it.
    drawLayer(images, {"christmas/bgWalls", 3300, 1800, -1000, -500, .2, .8, CAMERA}, walls);
    drawLayer(images, {"christmas/bgEscalator", 2900, 1700, -1100, -600, .3, .9, CAMERA}, gallery);
    // Scene is a plain function pointer, so these lambdas cannot capture anything, and the colours
    // and the choice of tree are written inside them.
    drawLayer(images, {"christmas/christmasTree", 600, 1000, 370, -250, .4, 1, CAMERA},
              [](cairo_t* cr) { tree(cr, false); });
    drawLayer(images, {"christmas/fgSnow", 2600, 600, -600, 700, 1, 1, CAMERA},
              [](cairo_t* cr) { snow(cr, hex(0xCBD0F4), hex(0x7F7FC4), hex(0x9A9AD8, .4)); });
    drawCrowds(folder);
    drawSanta(folder);
    drawLayer(images, {"christmas/evilBG", 2250, 1900, -400, -500, .2, .8, CAMERA}, evilWalls);
    drawLayer(images, {"christmas/evilTree", 900, 1100, 300, -300, .2, 1, CAMERA}, [](cairo_t* cr) {
        // Read from the last call to the first: the tree's foot at (640, 520) goes to the origin,
        // is enlarged there and then set down at 810. The foot keeps its height while the top
        // rises from 60 to -101.
        cairo_translate(cr, 810, 520); // beside gf, so that it can look at the singers
        cairo_scale(cr, 1.35, 1.35);
        cairo_translate(cr, -640, -520);
        tree(cr, true);
    });
    drawLayer(images, {"christmas/evilSnow", 1900, 480, -200, 700, 1, 1, CAMERA},
              [](cairo_t* cr) { snow(cr, hex(0x6F8CC8), hex(0x2A3568), hex(0x2A3568, .4)); });
    // All layers go into one picture here, so their order matters: the snow comes last and covers
    // the feet of the tree and the staircases. This works because each of the four leaves cairo's
    // transform as it found it.
    drawMenuScene(images, "mall", [](cairo_t* cr) {
        walls(cr), gallery(cr), tree(cr, false), snow(cr, hex(0xCBD0F4), hex(0x7F7FC4), hex(0x9A9AD8, .4));
    });
}
