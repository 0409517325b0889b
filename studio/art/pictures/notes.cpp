// Notes, their trails, the receptors and the burst over a receptor that was hit.
#include "kit/Notes.hpp"
#include "kit/Atlas.hpp"

using namespace art;

namespace {

// Builds the atlas of notes, trails and receptors lane by lane, and two atlases of bursts. The
// painters draw around the origin, except for the trail, and the code that adds the frames moves
// the origin to the middle first. Bursts are put together from small shapes: a painter places them
// with a matrix, and spark gives them outline, body and core. FLIGHT and BULK, read by frame
// number, give the different bursts the same timing.
constexpr int CELL = 160;
// These three lists and DIRECTIONS are read with the same lane number, so their order must agree:
// lane 2 is green, up and arrowUP.
constexpr const char* colors[] = {"purple", "blue", "green", "red"};
constexpr const char* directions[] = {"left", "down", "up", "right"};
constexpr const char* arrows[] = {"arrowLEFT", "arrowDOWN", "arrowUP", "arrowRIGHT"};

// A trail that ends at `end`, round; longer than its frame it runs right through.
void trail(cairo_t* cr, double end) {
    const struct {
        double width;
        Color color;
    } layers[] = {{60, CHANNELS.outline}, {46, CHANNELS.main}, {13, CHANNELS.highlight}};
    // Widest first, so that 7 of outline and then the main colour stay visible on both sides. The
    // line starts at -100, far above the frame, which keeps its upper end out of sight. Ending at
    // 34, its round cap of radius 30 touches the bottom of the 64 high frame.
    for (const auto& [width, color] : layers) stroke(cr, line({{30, -100}, {30, end}}), width, color);
}

void hollow(cairo_t* cr, double degrees, Color ring, Color inside, Color around) {
    const Path shape = arrow(degrees);
    // Half of this stroke falls inside the arrow. The clipped paint below replaces that half, so
    // only the outer one remains.
    stroke(cr, shape, NOTE_OUTLINE * 2, around);
    cairo_save(cr);
    shape.trace(cr);
    cairo_clip(cr);
    // With SOURCE the translucent colour replaces what lies there; with OVER the stroke beneath
    // would shine through.
    cairo_set_operator(cr, CAIRO_OPERATOR_SOURCE);
    inside.a = .8;
    setColor(cr, inside);
    cairo_paint(cr);
    cairo_set_operator(cr, CAIRO_OPERATOR_OVER);
    // Still clipped, so of the 25 only the inner 12.5 show.
    stroke(cr, shape, 25, ring);
    cairo_restore(cr);
    stroke(cr, chevron(degrees), 10, ring);
}

// The arrow lights up and rays fly off; the last frame stays for as long as a trail is held.
void confirm(cairo_t* cr, double degrees, int frame) {
    constexpr double sizes[] = {1.18, 1.13, 1.08, 1.08};
    constexpr double start[] = {86, 94, 104, 0}, length[] = {26, 22, 10, 0};
    // The last frame has length 0, which ends the loop at once: no rays while the trail is held.
    for (int i = 0; i < 12 && length[frame]; i++) {
        const Point ray = turn(i * 30 + 15)({1, 0});
        // Every second ray is shorter: in frame 0 the rays run from 86 to 112 or to 101.6.
        const double reach = start[frame] + length[frame] * (i % 2 ? .6 : 1);
        stroke(cr, line({{ray.x * start[frame], ray.y * start[frame]}, {ray.x * reach, ray.y * reach}}), 10,
               i % 2 ? CHANNELS.highlight : CHANNELS.main);
    }
    // Scaled only after the rays, so that the sizes act on the arrow alone. The last two are
    // equal, and the arrow does not jump when the hold begins.
    cairo_scale(cr, sizes[frame], sizes[frame]);
    const Path shape = arrow(degrees);
    stroke(cr, shape, 30, CHANNELS.highlight);
    stroke(cr, shape, 15, CHANNELS.outline);
    fill(cr, shape, CHANNELS.highlight);
    fill(cr, arrow(degrees, .62), CHANNELS.main);
}

void drawNotes(const std::filesystem::path& images) {
    Atlas atlas;
    const auto centred = [&](const std::string& name, int size, const std::function<void(cairo_t*)>& paint) {
        atlas.add(name, size, size, [&](cairo_t* cr) {
            cairo_translate(cr, size / 2.0, size / 2.0);
            paint(cr);
        });
    };
    for (int lane = 0; lane < 4; lane++) {
        const double way = DIRECTIONS[lane];
        const std::string color = colors[lane], direction = directions[lane];
        centred(color, CELL, [&](cairo_t* cr) { note(cr, way, CHANNELS); });
        atlas.addTile(color + " hold piece", 60, 44, [](cairo_t* cr) { trail(cr, 100); });
        atlas.addTile(color + " hold end", 60, 64, [](cairo_t* cr) { trail(cr, 34); });
        centred(arrows[lane], CELL, [&](cairo_t* cr) { hollow(cr, way, hex(0xCFC3E6), hex(0x3A2457), INK); });
        // Three frames under one name: the pressed receptor shrinks to .84 and comes back a
        // little, to .9.
        for (const double size : {.84, .88, .9})
            centred(direction + " press", CELL, [&](cairo_t* cr) {
                cairo_scale(cr, size, size);
                hollow(cr, way, CHANNELS.main, CHANNELS.outline, CHANNELS.outline);
            });
        for (int frame = 0; frame < 4; frame++)
            centred(direction + " confirm", 250, [&](cairo_t* cr) { confirm(cr, way, frame); });
    }
    atlas.write(images / "noteSkins/NOTE_assets");
}

// A part of a burst: outlined, with a light core.
void spark(cairo_t* cr, const Path& shape, const Path& core) {
    stroke(cr, shape, 11, CHANNELS.outline);
    fill(cr, shape, CHANNELS.main);
    fill(cr, core, CHANNELS.highlight);
}
Path drop(double size) {
    // The point lies towards negative x. Placed by a turn and then a move outwards, it trails back
    // to the middle while the round end leads.
    return blob({{-34 * size, 0, true}, {-4 * size, -14 * size}, {15 * size, 0}, {-4 * size, 14 * size}});
}
Path star(double size) {
    std::vector<Corner> corners;
    for (int i = 0; i < 10; i++) {
        // Ten corners, 36 degrees apart and alternately 24 and 12 out, beginning with a tip
        // straight up.
        const Point at = turn(i * 36 - 90)({size * (i % 2 ? 12 : 24), 0});
        corners.push_back({at.x, at.y, size * 3});
    }
    return cut(corners);
}
// A ring that widens and wears thin.
void ring(cairo_t* cr, double radius, double width) {
    // Callers let the width run below zero to end the ring: 24 - 8 * frame gives 24, 16, 8 and
    // then 0. Without this check the outline, 11 wider, would stay.
    if (width <= 0) return;
    const Path circle = oval(0, 0, radius, radius);
    stroke(cr, circle, width + 11, CHANNELS.outline);
    stroke(cr, circle, width, CHANNELS.main);
    stroke(cr, oval(0, -width * .12, radius, radius), width * .35, CHANNELS.highlight);
}

constexpr int BURST_FRAMES = 8;
constexpr double FLIGHT[BURST_FRAMES] = {.42, .66, .80, .89, .95, .98, 1, 1.02}; // fast out of the arrow, then it hangs
constexpr double BULK[BURST_FRAMES] = {.8, 1.15, 1.1, 1, .86, .66, .42, .2};

void drops(cairo_t* cr, int frame) {
    ring(cr, 60 + 60 * FLIGHT[frame], 24 - 8 * frame);
    for (int i = 0; i < 10; i++) {
        const double size = BULK[frame] * (i % 2 ? .75 : 1.15), reach = (i % 2 ? 118 : 146) * FLIGHT[frame];
        const Matrix place = turn(i * 36 + 18) * move(reach, 0);
        spark(cr, drop(size).by(place), drop(size * .45).by(place));
    }
}
void stars(cairo_t* cr, int frame) {
    ring(cr, 52 + 60 * FLIGHT[frame], 26 - 8 * frame);
    for (int i = 0; i < 12; i++) {
        const double reach = (i % 2 ? 112 : 140) * FLIGHT[frame];
        // The last turn takes back the first, so the stars do not lean outwards but all stand
        // alike and spin together by 14 degrees a frame.
        const Matrix place = turn(i * 30) * move(reach, 0) * turn(frame * 14 - i * 30);
        const double size = BULK[frame];
        if (i % 2) spark(cr, oval(0, 0, 9 * size, 9 * size).by(place), oval(-1, -2, 4 * size, 4 * size).by(place));
        else spark(cr, star(size).by(place), star(size * .45).by(place));
    }
}

// For notes that hurt: lightning instead of paper.
void lightning(cairo_t* cr, int frame, int count, double twist) {
    for (int i = 0; i < count; i++) {
        // Worked out from the numbers of bolt and frame, so it jumps about but comes out the same
        // in each run: 0, .08, .16 or .24, added to the length only.
        const double flicker = (i * 5 + frame * 3) % 4 * .08, size = BULK[frame] * (i % 2 ? .8 : 1.1);
        const Matrix place = turn(i * 360.0 / count + twist + frame % 2 * 7) * move(104 * FLIGHT[frame], 0) *
                             scale(size + flicker, size);
        // Thickness changes only the heights, so the core is as long as the bolt but .4 as thick.
        const auto bolt = [&](double thick) {
            return cut({{-46, -4 * thick, 1},
                        {-2, -17 * thick, 1},
                        {0, -4 * thick, 1},
                        {42, -12 * thick, 1},
                        {4, 15 * thick, 1},
                        {0, 3 * thick, 1},
                        {-46, 4 * thick, 1}})
                .by(place);
        };
        spark(cr, bolt(1), bolt(.4));
    }
}
void bolts(cairo_t* cr, int frame) { lightning(cr, frame, 8, 0); }
void forks(cairo_t* cr, int frame) {
    ring(cr, 50 + 50 * FLIGHT[frame], 18 - 7 * frame);
    lightning(cr, frame, 11, 16);
}

using Burst = void (*)(cairo_t*, int frame);
void drawBursts(const std::filesystem::path& file, Burst first, Burst second) {
    Atlas atlas;
    for (const std::string color : colors)
        for (const auto& [name, paint] : {std::pair(" 1", first), std::pair(" 2", second)})
            for (int frame = 0; frame < BURST_FRAMES; frame++)
                atlas.add("note splash " + color + name, 345, 356, [&](cairo_t* cr) {
                    cairo_translate(cr, 172.5, 178);
                    cairo_scale(cr, .9, .9);
                    paint(cr, frame);
                });
    atlas.write(file);
}

} // namespace

void draw(const std::filesystem::path& assets) {
    drawNotes(assets / "shared/images");
    const std::filesystem::path splashes = assets / "shared/images/noteSplashes";
    drawBursts(splashes / "noteSplashes", drops, stars);
    drawBursts(splashes / "noteSplashes-electric", bolts, forks);
}
