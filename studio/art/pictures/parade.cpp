// Week 7: the parade ground. Floats roll over the horizon, coloured smoke rises, the audience stands before the stage.
#include "figures/Tankman.hpp"
#include "kit/Atlas.hpp"
#include "kit/Notes.hpp"
#include "kit/Pen.hpp"
#include "kit/Scenery.hpp"
#include <cmath>
#include <numbers>

using namespace art;

namespace {

// Paints the scenery as separate layers, and the smoke, float, tower, bandsmen and audience as
// atlases of frames. The painters of the still layers share one set of coordinates, with the
// constants below for edges and horizon, so the same functions serve the single layers and, called
// from back to front, the menu scene. Float, tower, audience and runners loop in one beat, while
// the smoke has a longer loop and the leaping bandsmen play through once. Scattered things take
// their numbers from seeded dice, which moving pictures start afresh for each frame.
constexpr double LEFT = -700, RIGHT = 2000, CAMERA = 690, HORIZON = 486;
constexpr int BEAT = 12; // frames
// In radians, for sin and cos; the kit's turn() takes degrees.
constexpr double TURN = 2 * std::numbers::pi;

// Once a beat from 1 to -1 and back. It begins half a frame late, so that both ways share every picture.
double swing(int frame) { return std::cos((frame + .5) * TURN / BEAT); }

void sky(cairo_t* cr) {
    fade(cr, slab(LEFT, -600, RIGHT - LEFT, 1800, 0), {0, -40}, {0, 520},
         {{0, hex(0x4A2C6B)}, {.4, hex(0xB8506A)}, {.75, hex(0xF0904F)}, {1, hex(0xFFD98A)}});
    const Point sun{640, 330};
    for (int i = 0; i < 18; i++) {
        const Point left = turn(i * 20 - 5)({1500, 0}), right = turn(i * 20 + 5)({1500, 0});
        fill(cr, card({sun, sun + left, sun + right}, 0), hex(0xFFD98A, .1));
    }
    // These discs repeat the centre of the rays as plain numbers: whoever moves the sun has to
    // change both.
    fill(cr, oval(640, 330, 240, 240), hex(0xFFE2A0, .3));
    fill(cr, oval(640, 330, 204, 204), hex(0xFFE2A0));
    fill(cr, oval(628, 318, 182, 182), hex(0xFFEBBC));
}

void drawClouds(const std::filesystem::path& images) {
    const Canvas canvas(2200, 500);
    Dice dice(6);
    for (int i = 0; i < 9; i++) {
        // The height is thrown before the width. Changing the order of the throws changes all the
        // clouds, as each throw moves the dice on. The last cloud, around x = 2010, ends at 2140
        // at the widest and stays inside the 2200.
        const double x = 130 + i * 235, y = 90 + dice.below(300), width = dice.between(150, 260);
        fill(canvas, slab(x - width / 2, y, width, 36, 18), hex(0xFFD0A8, .75));
        fill(canvas, slab(x - width * .28, y - 24, width * .5, 44, 20), hex(0xFFD0A8, .75));
        fill(canvas, slab(x - width * .1, y + 22, width * .45, 24, 12), hex(0xFFD0A8, .75));
    }
    canvas.write(images / "tankClouds.png");
}

void mountains(cairo_t* cr) {
    std::vector<Node> ridge = {{LEFT, 1200, true}, {LEFT, 400, true}};
    // Smooth points, in turn a valley at 412 and a peak between 300 and 369, since a smaller y is
    // higher. The remainder makes the peaks uneven without dice: i = 2 gives 94 % 70 = 24, so 324.
    // The sharp points before and after close the shape far below.
    for (int i = 0; i < 17; i++) ridge.push_back({LEFT + 80 + i * 160.0, i % 2 ? 412.0 : 300.0 + (i * 47) % 70});
    ridge.push_back({RIGHT, 400, true});
    ridge.push_back({RIGHT, 1200, true});
    fill(cr, blob(ridge), hex(0xC8606A));
}
void buildings(cairo_t* cr) {
    town(cr, {-500, 500, 70, "gfsgdgfsgfgsgdfgsfgdgfsgfdgsgfgdsfg", hex(0xA04868), hex(0xFFD98A, .8), 15});
}

void tent(cairo_t* cr, double x, double width, Color bright) {
    const double top = 320, eaves = 412, base = 520;
    // The wall is narrower than the roof, which juts out by .08 of the width on either side, 19
    // for a tent of 240.
    fill(cr, slab(x - width * .42, eaves, width * .84, base - eaves, 0), hex(0x7A3060));
    for (int i = 0; i < 8; i++) {
        const double a = x - width * .5 + i * width / 8, b = a + width / 8;
        const Color color = i % 2 ? hex(0xF5D9B0) : bright;
        fill(cr, card({{x, top}, {a, eaves}, {b, eaves}}, 0), color);
        // The scallop is as wide as its stripe, twice width / 16, so neighbours just touch along
        // the eaves.
        fill(cr, oval((a + b) / 2, eaves, width / 16, 11), color);
    }
    fill(cr, slab(x - 2, top - 46, 4, 50, 0), hex(0x7A3060));
    fill(cr, card({{x + 2, top - 46}, {x + 40, top - 35}, {x + 2, top - 22}}, 2), bright);
}
void tents(cairo_t* cr) {
    const Color colors[] = {hex(0xC8485E), hex(0x3C8F86), hex(0xD8883C)};
    // Width and colour both repeat after three tents: 210, 240 and 270 wide.
    for (int i = 0; i < 8; i++) tent(cr, -380 + i * 290, 210 + i % 3 * 30, colors[i % 3]);
}

// The metronome tower; its pendulum swings there and back in a beat.
void tower(cairo_t* cr, double swing) {
    const double x = 330;
    fill(cr, card({{x - 130, 760}, {x - 52, 60}, {x + 52, 60}, {x + 130, 760}}, 16), hex(0x6A2A5C));
    fill(cr, card({{x - 66, 14 + 60}, {x, 20}, {x + 66, 74}}, 8), hex(0x8A3A68));
    fill(cr, card({{x - 38, 96}, {x + 38, 96}, {x + 82, 560}, {x - 82, 560}}, 10), hex(0xFFD98A));
    for (int i = 0; i < 9; i++) fill(cr, slab(x - 12, 130 + i * 40, 24, 4, 2), hex(0xC8606A));
    // Rod and weight are given relative to the pivot at (330, 540) and go through the same matrix,
    // so the weight stays on the rod. The arm is turned first and then moved; the other way round
    // it would circle the corner of the picture. A swing of 1 means 13 degrees.
    const Matrix arm = move(x, 540) * turn(swing * 13);
    fill(cr, slab(-5, -430, 10, 430, 4).by(arm), hex(0x4A1E4E));
    fill(cr, cut({{-30, -330, 6}, {30, -330, 6}, {20, -270, 6}, {-20, -270, 6}}).by(arm), hex(0xC8485E));
}

// The wall behind the field, on which the band runs along.
void rampart(cairo_t* cr) {
    const double top = 350;
    fade(cr, slab(LEFT, top, RIGHT - LEFT, 200, 0), {0, top}, {0, HORIZON}, {{0, hex(0x8E3E62)}, {1, hex(0x6A2A5C)}});
    for (int i = 0; i < 44; i++) fill(cr, slab(LEFT + i * 62, top + 16, 3, 200, 0), hex(0x5A2450, .5));
    // Eighteen cloths of 150 fill the 2700 from LEFT to RIGHT exactly.
    for (int i = 0; i < 18; i++) {
        const double x = LEFT + i * 150;
        Color cloth = mix(LANES[i % 4].main, hex(0x7A3060), .62);
        fill(cr,
             blob({{x, top + 12, true},
                   {x + 150, top + 12, true},
                   {x + 112, top + 44},
                   {x + 75, top + 54},
                   {x + 38, top + 44}}),
             cloth);
        fill(cr, oval(x, top + 18, 9, 9), hex(0xE8A04C));
    }
    // The ledge comes last and covers the upper edges of cloths and knobs.
    fill(cr, slab(LEFT, top, RIGHT - LEFT, 14, 0), hex(0xE8A04C));
}

void ground(cairo_t* cr) {
    // The wall reaches down to 550, so the field must follow it to cover its foot and form the
    // horizon.
    rampart(cr);
    const Path field = blob({{LEFT, 1400, true},
                             {LEFT, HORIZON + 26, true},
                             {100, HORIZON + 4},
                             {640, HORIZON - 6},
                             {1180, HORIZON + 4},
                             {RIGHT, HORIZON + 26, true},
                             {RIGHT, 1400, true}});
    fade(cr, field, {0, HORIZON}, {0, 720}, {{0, hex(0x9A5A6E)}, {.3, hex(0x7E4466)}, {1, hex(0x4A2450)}});
    // The chalk lines begin 10 above the horizon, higher than the field's edge; the clip keeps
    // them and the glow off the wall.
    cairo_save(cr);
    field.trace(cr);
    cairo_clip(cr);
    // The lines are 150 apart at the top and 441 apart at y = 1000, and widen from 8 to 34. Their
    // middles all point to one spot behind the wall, which makes the field look flat and deep.
    for (int i = -9; i <= 9; i++) // chalk for the marching band
        fill(cr,
             card({{640 + i * 150.0 - 4, HORIZON - 10},
                   {640 + i * 150.0 + 4, HORIZON - 10},
                   {640 + i * 441.0 + 17, 1000},
                   {640 + i * 441.0 - 17, 1000}},
                  0),
             hex(0xFFE9C8, .13));
    glow(cr, {640, 614}, 680, .17, hex(0xFFD98A, .6));
    cairo_restore(cr);
}

// Puffs that rise, grow and thin out; the last frame leads back to the first.
void drawSmoke(const std::filesystem::path& images, const char* file, const char* name, Color color, double lean) {
    constexpr int frames = 24;
    Atlas atlas;
    for (int frame = 0; frame < frames; frame++)
        atlas.add(name, 500, 700, [&](cairo_t* cr) {
            // Whole-number division on purpose: frames 4 and 5 both give 4 / 24, so there are
            // twelve different pictures.
            const double passed = double(frame / 2 * 2) / frames; // slow: every picture stays for two frames
            // Started anew in each frame, so that puff i gets the same start and sway throughout.
            // One set of dice for all the frames would make the puffs jump.
            Dice dice(11);
            // The puffs are painted opaque into a group, which is then laid down once at .42.
            // Painted translucent one by one, they would show each overlap.
            cairo_push_group(cr);
            for (int i = 0; i < 26; i++) {
                const double start = dice.between(0, 1), sway = dice.between(-1, 1);
                // The remainder sends a puff that has reached the top back to the bottom. After a
                // full round passed would be 1, which gives the same ages as 0, so the loop
                // closes.
                const double age = std::fmod(start + passed, 1);
                // The root of the sine is 0 at both ends of a puff's life, so it has no size when
                // it leaps from top to bottom. Halfway, at age .5, the radius is 63.
                const double radius = (30 + 66 * age) * std::sqrt(std::sin(age * std::numbers::pi));
                // The lean moves a puff across the middle: with .5 from 47.5 left of it to 47.5
                // right. The sway grows with age, so the column widens as it rises.
                const double x = 250 + lean * (age - .5) * 190 + sway * (18 + 64 * age), y = 610 - age * 500;
                fill(cr, oval(x, y, radius, radius * .86), color);
                fill(cr, oval(x - radius * .2, y - radius * .2, radius * .62, radius * .5), mix(color, WHITE, .3));
            }
            cairo_pop_group_to_source(cr);
            cairo_paint_with_alpha(cr, .42);
        });
    atlas.write(images / file);
}

// A drum on wheels, with a crown of flags.
void drawFloat(const std::filesystem::path& images) {
    Atlas atlas;
    for (int frame = 0; frame < BEAT; frame++)
        atlas.add("BG tank w lighting", 600, 450, [&](cairo_t* cr) {
            const Color wood = hex(0x8A3A58), red = hex(0xC8485E), cream = hex(0xF5D9B0), gold = hex(0xE8A04C),
                        dark = hex(0x5A2450);
            fill(cr, slab(50, 290, 500, 80, 20), wood);
            for (int i = 0; i < 10; i++) fill(cr, oval(75 + i * 50, 300, 25, 26), i % 2 ? cream : red);
            fill(cr, slab(50, 284, 500, 16, 8), gold);
            fill(cr, slab(170, 130, 260, 156, 14), red);
            for (int i = 0; i < 6; i++)
                stroke(cr,
                       line({{178 + i * 43.0, 144, true}, {199 + i * 43.0, 272, true}, {220 + i * 43.0, 144, true}}), 5,
                       cream);
            fill(cr, oval(300, 132, 132, 26), cream);
            fill(cr, slab(168, 268, 264, 18, 8), gold);
            for (const double x : {90.0, 510.0}) {
                fill(cr, slab(x - 4, 60, 8, 226, 0), dark);
                // The tip of the flag moves by 5 either way, once in a loop, and so meets its
                // start again.
                fill(cr, card({{x + 4, 62}, {x + 64 + std::sin(frame * TURN / BEAT) * 5, 82}, {x + 4, 108}}, 3), gold);
            }
            for (const double x : {140.0, 460.0}) {
                fill(cr, oval(x, 372, 62, 62), dark);
                fill(cr, oval(x, 372, 48, 48), gold);
                for (int spoke = 0; spoke < 4; spoke++)
                    fill(cr, slab(-48, -5, 96, 10, 0).by(move(x, 372) * turn(spoke * 45 + frame * 45.0 / BEAT)), dark);
                fill(cr, oval(x, 372, 14, 14), dark);
            }
        });
    atlas.write(images / "tankRolling");
}

// Bandsmen run along behind the rampart; covered in confetti they leap and drop behind it. The program shows one who
// comes from the left higher than the other, so they must not stand still meanwhile.
void drawBandsmen(const std::filesystem::path& images) {
    constexpr double size = .66;
    const auto bandsman = [](cairo_t* cr, Point soles, const Pose& pose) {
        stand(cr, soles, [&](Pen& pen) { tankman(pen, pose); }, {.size = size, .left = true, .weight = 1.1});
    };
    Atlas atlas;
    for (int frame = 0; frame < BEAT; frame++)
        atlas.add(
            "tankman running", 300, 470,
            [&](cairo_t* cr) {
                // Two full strides in a beat. The hop is highest when the stride is 0 and the legs
                // pass each other, and lowest when they are furthest apart.
                const double stride = std::sin(frame * TURN / BEAT * 2),
                             hop = std::abs(std::cos(frame * TURN / BEAT * 2));
                Pose pose = tankmanPose(Dir::Idle);
                pose.bend = 14;
                pose.step = stride * 44;
                pose.squash = .97 + hop * .05;
                bandsman(cr, {150, 450 - hop * 16}, pose);
            },
            60);
    for (const int kind : {1, 2})
        for (int frame = 0; frame < 16; frame++)
            atlas.add(
                "John Shot " + std::to_string(kind), 600, 580,
                [&](cairo_t* cr) {
                    // A thrown body's path: up to about 120 at t = .3, back at the starting height
                    // at t = .6, and 530 below it at the end. His soles are then at y = 1075, far
                    // beneath the frame of 580.
                    const double t = frame / 15.0, leap = 800 * t - 1330 * t * t;
                    // Frame 9 is t = .6, where the leap is back near 0: from there on he falls and
                    // bends forward.
                    Pose pose = tankmanPose(frame < 9 ? Dir::Up : Dir::Down);
                    pose.bend = frame < 9 ? 0 : 34;
                    pose.step = 46;
                    pose.eyes = Eyes::Happy;
                    bandsman(cr, {131, 545 - leap}, pose);
                    // Seeded by kind and not by frame: a scrap keeps its direction and distance
                    // through all sixteen frames, while the two kinds differ in how the scraps
                    // fly.
                    Dice dice(kind * 7);
                    for (int i = 0; i < 44; i++) {
                        // Angles from 180 to 360 throw the scraps upwards only. The root lets them
                        // shoot out fast and slow down, and the .06 spreads them a little already
                        // in the first frame. The last term pulls them down, by 260 at the end.
                        const Point at = Point{140, 345} +
                                         turn(dice.between(180, 360))({dice.between(40, 230) * std::sqrt(t + .06), 0}) +
                                         Point{0, t * t * 260};
                        const double scrap = (1 - t * .6) * dice.between(.8, 1.5);
                        constexpr Color papers[] = {GOLD, hex(0xFF5F7E), hex(0x5CC9F0), hex(0x8EDB4F), hex(0xFFF6E0)};
                        fill(cr,
                             slab(-9 * scrap, -6 * scrap, 18 * scrap, 12 * scrap, 3)
                                 .by(move(at) * turn(i * 40 + frame * 24)),
                             papers[i % 5]);
                    }
                },
                60);
    atlas.write(images / "tankmanKilled1");
}

// Backs of heads in the dark before the stage, bobbing to the beat.
void drawAudience(const std::filesystem::path& images) {
    const struct {
        const char *file, *frames;
        int heads;
        double size;
        int seed;
    } groups[] = {{"tank0", "fg", 2, 1.7, 1}, {"tank1", "fg", 2, 1.5, 6}, {"tank2", "foreground", 3, 1.25, 2},
                  {"tank3", "fg", 1, 2, 7},   {"tank4", "fg", 2, 1.5, 4}, {"tank5", "fg", 2, 1.7, 9}};
    constexpr unsigned coats[] = {0x8A3A58, 0x3C6F86, 0x7A4A94};
    for (const auto& [file, frames, heads, size, seed] : groups) {
        Atlas atlas;
        for (int frame = 0; frame < BEAT; frame++)
            atlas.add(frames, 500, 500, [&](cairo_t* cr) {
                for (int i = 0; i < heads; i++) {
                    // Neighbours bob against each other: while one is up, the next is down.
                    const double bob = swing(frame) * (i % 2 ? 1 : -1);
                    cairo_save(cr);
                    // Centres the row on x = 250 however many heads there are: two of size 1.5
                    // stand 88 to either side, and a single one right in the middle. Every second
                    // head is 16 lower.
                    cairo_translate(cr, 250 + (i - (heads - 1) / 2.0) * 128 * size * .92, 470 + i % 2 * 16);
                    cairo_scale(cr, size, size);
                    draw(cr,
                         Townsman{seed + i * 11, hex(coats[(seed + i) % 3]), hex(0x2B1238), .72, -bob, false, true});
                    cairo_restore(cr);
                }
            });
        atlas.write(images / file);
    }
}

} // namespace

void draw(const std::filesystem::path& assets) {
    const std::filesystem::path images = assets / "shared/images";
    // The names and numbers belong to the layer; the painter only gets the canvas and draws in the
    // shared coordinates. That is why the menu scene below can use the same painters.
    drawLayer(images, {"tankSky", 1850, 1250, -400, -400, 0, 1, CAMERA}, sky);
    drawClouds(images);
    drawLayer(images, {"tankMountains", 1700, 950, -300, -20, .2, 1.2, CAMERA}, mountains);
    drawLayer(images, {"tankBuildings", 1750, 1000, -200, 0, .3, 1.1, CAMERA}, buildings);
    drawLayer(images, {"tankRuins", 1750, 1000, -200, 0, .35, 1.1, CAMERA}, tents);
    drawLayer(images, {"tankGround", 1900, 1250, -420, -150, 1, 1.15, CAMERA}, ground);
    drawSmoke(images, "smokeLeft", "SmokeBlurLeft", hex(0xFF86AE), .5);
    drawSmoke(images, "smokeRight", "SmokeRight", hex(0xFFC93C), -.5);
    drawFloat(images);
    drawAudience(images);
    drawBandsmen(images);
    drawMenuScene(images, "tank", [](cairo_t* cr) { sky(cr), mountains(cr), buildings(cr), tents(cr), ground(cr); });

    Atlas atlas;
    for (int frame = 0; frame < BEAT; frame++)
        atlas.add("watchtower gradient color", 450, 800, [&](cairo_t* cr) {
            // Brings the tower, which stands at x = 330, to 225, the middle of the 450 wide frame.
            cairo_translate(cr, -105, 0);
            tower(cr, swing(frame));
        });
    atlas.write(images / "tankWatchtower");
}
