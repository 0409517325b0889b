// The heron prince's face turns out to be a mask: how it cracks before the last song of week 6, and what looks out
// then.
#include "figures/Senpai.hpp"
#include "figures/Spirit.hpp"
#include "kit/Atlas.hpp"
#include "kit/Dots.hpp"
#include <algorithm>
#include <cmath>

using namespace art;

namespace {

// Paints a 45 x 45 face without soft edges and a 144-frame animation, both into the weeb folder.
// The animation takes what it shows from the frame number alone: until the burst the posed singer
// with cracks over him, from then on a flash, flying shards and at last the spirit. The cracks
// need the singer on the canvas first, since they stick to what is painted there already.
constexpr Color CHINA = hex(0xFFF1F4), SHADE = hex(0xD8B8D8), GLOW = hex(0xFF3D5E), VIOLET = hex(0x7B2FD0);

// From the front, 45 x 45.
void drawFace(const std::filesystem::path& folder) {
    const Canvas canvas(45, 45);
    cairo_set_antialias(canvas, CAIRO_ANTIALIAS_NONE);
    for (const double side : {-1.0, 1.0}) { // its ribbons
        fill(canvas,
             card({{22.5 + side * 12, 8},
                   {22.5 + side * 21, 2},
                   {22.5 + side * 18, 12},
                   {22.5 + side * 21.5, 30},
                   {22.5 + side * 15, 24}},
                  0),
             INK);
        fill(canvas,
             card({{22.5 + side * 13, 9},
                   {22.5 + side * 19, 5},
                   {22.5 + side * 17, 12},
                   {22.5 + side * 19.5, 26},
                   {22.5 + side * 15, 22}},
                  0),
             VIOLET);
    }
    // Outline, shade and china lie over one another. Shade and china both begin at y = 3, but the
    // shade reaches down to 41 and the china only to 37, so the shadow shows at the chin and not
    // at the brow.
    fill(canvas, oval(22.5, 22, 17, 20), INK);
    fill(canvas, oval(22.5, 22, 16, 19), SHADE);
    fill(canvas, oval(22.5, 20, 15, 17), CHINA);
    for (const double side : {-1.0, 1.0}) {
        fill(canvas, oval(22.5 + side * 7, 19, 5, 6), INK);
        fill(canvas, oval(22.5 + side * 7, 20, 2.6, 3.4), GLOW);
        dot(canvas, int(22 + side * 7), 18, WHITE);
        stroke(canvas, line({{22.5 + side * 3, 11, true}, {22.5 + side * 12, 9, true}}), 2, INK);
        block(canvas, 22 + side * 11 - 1, 27, 3, 2, hex(0xFF9EB4));
    }
    fill(canvas, card({{19, 23}, {26, 23}, {22.5, 37}}, 0), INK);
    fill(canvas, card({{20.5, 24}, {24.5, 24}, {22.5, 34}}, 0), hex(0xFFB02E));
    stroke(canvas, line({{28, 3, true}, {26, 8, true}, {30, 12, true}, {27, 16, true}}), 1, INK); // cracks
    stroke(canvas, line({{10, 28, true}, {14, 30, true}, {13, 34, true}, {17, 37, true}}), 1, INK);
    canvas.write(folder / "spiritFaceForward.png");
}

// Light breaks out of him along lines that grow.
void cracks(cairo_t* cr, double grown) {
    cairo_set_operator(cr, CAIRO_OPERATOR_ATOP); // only on him
    constexpr Point starts[] = {{0, -6}, {-6, 4}, {5, 10}, {-2, 20}, {4, -14}, {-4, 32}};
    for (int i = 0; i < 6; i++) {
        // Each crack has a sixth of the growth to itself: at grown = .5 the first three are at
        // their full 22 and the others still at 0. A negative value clamps to 0, so nothing shows
        // yet.
        const double reach = std::clamp(grown * 6 - i, 0.0, 1.0) * 22;
        if (reach < 2) continue;
        std::vector<Node> way = {{starts[i].x, starts[i].y, true}};
        for (int step = 1; step <= 4; step++) {
            // The points lie 24 degrees to either side of the crack's direction in turn, which
            // makes the zigzag.
            const Point at = starts[i] + turn(i * 67 + (step % 2 ? 24 : -24))({reach * step / 4, 0});
            way.push_back({at.x, at.y, true});
        }
        stroke(cr, line(way), 2, GLOW);
        stroke(cr, line(way), 1, WHITE);
    }
}

// Six seconds, as long as the sound: he trembles, he cracks, he bursts, and something violet is free.
void drawBreaking(const std::filesystem::path& folder) {
    constexpr int frames = 144, burst = 104;
    Atlas atlas;
    for (int frame = 0; frame < frames; frame++) {
        const int step = frame / 2;
        const double fear = std::min(1.0, double(frame) / burst),
                     after = std::max(0.0, double(frame - burst) / (frames - burst));
        // Rounded, so he jumps by whole pixels: nothing up to frame 21, then 1, and 2 shortly
        // before the burst.
        const double shake = std::round((step % 2 ? 1 : -1) * fear * 2.4);
        // The lambda holds the values of this pass by reference, so it must not outlive the pass.
        atlas.add("Senpai Pre Explosion", 200, 120, [&](cairo_t* cr) {
            cairo_set_antialias(cr, CAIRO_ANTIALIAS_NONE);
            cairo_translate(cr, -50, 0); // the program shows the frame 50 to the right of the screen's middle
            if (frame < burst) {
                Pose pose = senpaiPose(Dir::Idle);
                pose.nod = fear * 14;
                pose.brow = 1;
                pose.mouth = fear > .4 ? Mouth::Ah : Mouth::Oops;
                pose.squash = 1 - .04 * (step % 2) * fear;
                stand(cr, {100 + shake, 108}, [&](Pen& pen) { senpai(pen, pose); }, {.pixel = 6});
                cairo_translate(cr, 103 + shake, 40);
                // The cracks begin at fear = .3, about frame 32, and are nearly complete at frame
                // 103, the last before the burst.
                cracks(cr, (fear - .3) / .7);
                return;
            }
            // The root makes the shards start fast and slow down: 14 at first, 59 after a quarter
            // of the time, 104 at the end.
            const double radius = 14 + 90 * std::sqrt(after), light = std::min(radius, 50.0);
            if (after < .5) fill(cr, oval(100, 56, light, light), after < .2 ? WHITE : hex(0xFFD0DC));
            for (int i = 0; i < 26; i++) { // china flies off
                const Point at = Point{100, 56} + turn(i * 137)({radius * (.6 + i % 5 * .14), 0});
                // Shards start 2 to 5 wide and shrink; below 1 they are left out, since rounding
                // up would keep them as single dots.
                const double size = (2 + i % 4) * (1 - after);
                if (size >= 1)
                    block(cr, std::round(at.x), std::round(at.y + after * after * 30), std::ceil(size), std::ceil(size),
                          i % 3 ? CHINA : SHADE);
            }
            // Drawn last, so he stands before the shards. He appears at frame 119 and rises from
            // 112 to 104.
            if (after > .35)
                stand(cr, {100, std::round(116 - after * 12)}, [&](Pen& pen) { spirit(pen, spiritPose(Dir::Idle)); },
                      {.pixel = 6});
        });
    }
    atlas.write(folder / "senpaiCrazy");
}

} // namespace

void draw(const std::filesystem::path& assets) {
    drawFace(assets / "shared/images/weeb");
    drawBreaking(assets / "shared/images/weeb");
}
