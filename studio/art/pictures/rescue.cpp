// Before the last song of week 7: the band surrounds gf on her loudspeaker, and pico drops in.
#include "figures/Gf.hpp"
#include "figures/Loudspeaker.hpp"
#include "figures/Pico.hpp"
#include "figures/Tankman.hpp"
#include "kit/Character.hpp"
#include "kit/Puppet.hpp"
#include <cmath>

using namespace art;

namespace {

// Builds the scene as a puppet: figures are drawn once as pieces, and each frame only lists which
// pieces stand where. Scene makes the pieces used throughout as members, while its methods draw
// those that only they need. write() runs the four animations in the order of the story and stores
// the puppet at the end. SOLES and SEAT, derived from the place of the loudspeaker, are the points
// from which all figures are placed; each constant here uses those above it, so their order
// matters.
constexpr double SIZE = STANDING;
// Where the loudspeaker stands, seen from the place at which the program puts the scene.
const Sheet PLACE = onLoudspeaker("", SIZE, "", 0);
const Point SOLES{150.0 - PLACE.shift[0], 244.0 - PLACE.shift[1]};
const Point SEAT = SOLES + Point{0, LOUDSPEAKER_TOP* SIZE};

class Scene {
public:
    void write(const std::filesystem::path& folder) {
        dance();
        threaten();
        rescue();
        end();
        puppet.write(folder);
    }

private:
    using Parts = std::vector<Puppet::Part>;

    size_t draw(const Figure& figure, double size = SIZE, int reach = 720) {
        // What comes back is a number for the piece, which can be placed in as many frames as
        // needed. The weight is the inverse of the size, so the two multiply to 1: a bandsman at
        // .62 gets about 1.61.
        return puppet.piece([&](cairo_t* cr) { stand(cr, {}, figure, {.size = size, .weight = 1 / size}); }, reach);
    }
    // A bandsman with his cannon beside him, the bell to the sky.
    size_t bandsman(const Pose& pose, double tilt, double shot = 0) {
        return draw(
            [&](Pen& pen) {
                pen.in(move(150, -70) * turn(tilt), [&] { confettiCannon(pen, shot); });
                tankman(pen, pose);
            },
            .62);
    }
    // The band on both sides and the loudspeaker between them.
    Parts set(size_t left, size_t right, size_t box) const {
        // The right one is mirrored, so the same piece can serve on both sides.
        return {{left, move(SOLES + Point{-350, -26})},
                {right, move(SOLES + Point{350, -26}) * scale(-1, 1)},
                {box, move(SOLES)}};
    }
    void show(const char* symbol, Parts parts, Puppet::Part player, int frames = 1) {
        // The list came in by value, so adding the player leaves the caller's own list alone.
        parts.push_back(player);
        puppet.show(symbol, parts, frames);
    }

    void dance() {
        for (int i = 0; i < 2 * BOP_FRAMES; i++) {
            Pose pose = gfDance(i < BOP_FRAMES ? -1 : 1, i % BOP_FRAMES);
            pose.sweat = true, pose.brow = .6;
            // For the first four frames of each bop the box is loud, the left man low and the
            // right one high; then the two swap.
            const bool beat = i % BOP_FRAMES < 4;
            show("GF Dancing at Gunpoint", set(beat ? low : high, beat ? high : low, beat ? loud : quiet),
                 {draw([&](Pen& pen) { gfAlone(pen, pose); }), move(SEAT)});
        }
    }

    // They aim, each stroke a little closer; she hides behind her wings.
    void threaten() {
        const size_t aim = bandsman(blend(tankmanPose(Dir::Idle), tankmanPose(Dir::Front), .8), -58);
        const size_t ready = bandsman(tankmanPose(Dir::Down), -50);
        const size_t shiver[] = {draw([](Pen& pen) { gfAlone(pen, gfScared(0)); }),
                                 draw([](Pen& pen) { gfAlone(pen, gfScared(2)); })};
        // 28 steps of two frames: the first 12 aim, the other 16 are ready, and gf changes between
        // her two shivers at every step.
        for (int i = 0; i < 28; i++) {
            const size_t band = i < 12 ? aim : ready;
            show("GF Time to Die sequence", set(band, band, quiet), {shiver[i % 2], move(SEAT)}, 2);
        }
    }

    void rescue() {
        const char* symbol = "Pico Saves them sequence";
        const size_t ready = bandsman(tankmanPose(Dir::Down), -50);
        Pose flying = gfPose(Dir::Up), gliding = gfPose(Dir::Down);
        flying.eyes = gliding.eyes = Eyes::Happy, flying.mouth = gliding.mouth = Mouth::Ah;
        const size_t wings[] = {draw([&](Pen& pen) { gfAlone(pen, flying); }),
                                draw([&](Pen& pen) { gfAlone(pen, gliding); })};
        Pose leap = picoPose(Dir::Up);
        leap.mouth = Mouth::Grin, leap.bend = -10;
        const size_t falling = draw([&](Pen& pen) { pico(pen, leap); });
        for (int i = 0; i < 14; i++) { // she flies off as he comes down
            Parts parts = set(ready, ready, quiet);
            // Her wings change every three frames. She rises with the square of i, slowly at first
            // and 777 up at i = 13, while pico falls evenly by 62 a frame, from 806 above the seat
            // to exactly on it in the last frame.
            parts.push_back({wings[i / 3 % 2], move(SEAT + Point{i * 16.0, -i * i * 4.6})});
            show(symbol, parts, {falling, move(SEAT + Point{0, -(13 - i) * 62.0})});
        }
        const size_t landed = draw([](Pen& pen) { pico(pen, picoPose(Dir::Down)); });
        show(symbol, set(high, high, loud), {landed, move(SEAT)}, 5);
        // Left has to come first: when shooting to the right, shoot() shows the left bandsman as
        // already buried.
        for (const bool left : {true, false}) shoot(symbol, left);
        show(symbol, set(buried, buried, quiet), {proud, move(SEAT)}, 8);
    }
    // One salvo, and the bandsman on that side bows out.
    void shoot(const char* symbol, bool left) {
        for (int i = 0; i < 9; i++) {
            Pose pose = picoPose(Dir::Idle);
            pose.front = {{122, -168}, -42, Hand::Grip, -18}, pose.step = 40, pose.mouth = Mouth::Grin;
            pose.bend = left ? 14 - i : i - 14; // bending happens after mirroring
            if (i < 3) pose.eyes = Eyes::Happy;
            // Grows by a fifth per step, is full at i = 4 and stays there. The bandsman is buried
            // from i = 2 on, while the papers still fly.
            const double shot = std::min(1.0, (i + 1) / 5.0);
            const size_t player = draw([&](Pen& pen) { picoShooting(pen, pose, shot); }, SIZE);
            const size_t hit = i < 2 ? high : buried;
            show(symbol, left ? set(hit, high, i < 3 ? loud : quiet) : set(buried, hit, i < 3 ? loud : quiet),
                 {player, move(SEAT) * scale(left ? -1 : 1, 1)}, 2);
        }
    }

    void end() {
        for (int i = 0; i < BOP_FRAMES; i++) {
            const Pose pose = bop(picoPose(Dir::Idle), i);
            show("Pico Dual Wield on Speaker idle", set(buried, buried, i < 3 ? loud : quiet),
                 {draw([&](Pen& pen) { pico(pen, pose); }), move(SEAT)}, 2);
        }
    }

    // Must stay the first member: the pieces below are drawn into it while the Scene is being
    // constructed, and members are initialised in the order of their declaration.
    Puppet puppet;
    const size_t quiet = draw([](Pen& pen) { loudspeaker(pen, 0); });
    const size_t loud = draw([](Pen& pen) { loudspeaker(pen, 1); });
    const size_t low = bandsman(bop(tankmanPose(Dir::Idle), 1), -76);
    const size_t high = bandsman(bop(tankmanPose(Dir::Idle), 6), -72);
    // Under a heap of paper, and taking it well.
    const size_t buried = draw(
        [](Pen& pen) {
            Pose pose = tankmanPose(Dir::Down);
            pose.eyes = Eyes::Happy, pose.mouth = Mouth::Grin;
            tankman(pen, pose);
            // A copy, so the thinner lines apply to the papers and not to the pen that was handed
            // in.
            Pen thin = pen;
            thin.outer = thin.inner = 4;
            constexpr unsigned colors[] = {0xFF5F7E, 0xFFF6E0, 0x8EDB4F, 0xFFC93C, 0x5CC9F0};
            for (int i = 0; i < 60; i++) {
                // Multiplying and taking the remainder scatters the papers without chance, so each
                // run draws the same heap. x lies between -170 and 169, and heap falls from 1 in
                // the middle to about .1 at the edges, which makes a mound. Paper 1 has x = -33,
                // heap = .966 and y = -71 * .966, about -69.
                const double x = -170 + i * 137 % 340, heap = 1 - x * x / 32000, y = -(i * 71 % 100) * heap;
                thin.part(slab(-13, -8, 26, 16, 3).by(move(x, y) * turn(i * 47)), hex(colors[i % 5]), {}, FLAT);
            }
        },
        .62);
    const size_t proud = draw([](Pen& pen) { pico(pen, picoPose(Dir::Idle)); });
};

} // namespace

void draw(const std::filesystem::path& assets) { Scene().write(assets / "shared/images/cutscenes/picoAppears"); }
