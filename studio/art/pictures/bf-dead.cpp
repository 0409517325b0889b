// bf when the song is lost: he faints, sits dizzy on the floor, and jumps up again.
#include "figures/Bf.hpp"
#include "kit/Character.hpp"
#include <cmath>

using namespace art;

namespace {

// LOOP_FRAMES also sets the pace in loop(). Keep it even, since pictures there last two frames: 24
// frames make 12 pictures.
constexpr int FALL_FRAMES = 28, LOOP_FRAMES = 24, RISE_FRAMES = 18;

// Starts from the idle pose, so that fall() can blend out of it. `mic` is 0 because the microphone
// has left his hand and falling() draws it from here on.
Pose shocked() {
    Pose s = bfPose(Dir::Idle);
    s.squash = 1.06, s.bend = -8, s.perk = 1, s.ears = 0, s.pupil = .4, s.look = {0, 0}, s.brow = 2,
    s.mouth = Mouth::Oh, s.mic = 0;
    s.back = {{-98, -190}, 0, Hand::Open, 10}, s.front = {{104, -190}, 0, Hand::Open, -10};
    return s;
}
// One number tips the whole body: the head shifts along by half of `bend`, and the nod goes
// against it. For 16 that gives 8 and -9.6. Switching the sign from key to key makes him stagger.
Pose reeling(double bend) {
    Pose s = bfPose(Dir::Idle);
    s.bend = bend, s.squash = .97, s.head = {bend * .5, 0}, s.nod = -bend * .6, s.droop = .9, s.fling = -.6,
    s.eyes = Eyes::Dizzy, s.mouth = Mouth::Oops, s.brow = 1.6, s.mic = 0;
    s.back = {{-92, -112}, 30, Hand::Open, 16}, s.front = {{94, -112}, 30, Hand::Open, -16};
    return s;
}
// `breath` swings between -1 and 1 in the loop. fall() passes -4 and then 2 to exaggerate it: the
// squash becomes .9 and then 1.05, a bump on landing before he settles at 0.
Pose sitting(double breath) {
    Pose s = reeling(-6);
    s.sit = 1, s.squash = 1 + breath * .025, s.droop = 1.55 - breath * .08, s.fling = -1.4,
    s.head = {8, 10 - breath * 2}, s.nod = -8 + breath * 3;
    s.back = {{-104, -36}, 0, Hand::Fist, 16}, s.front = {{98, -36}, 0, Hand::Fist, -16};
    return s;
}

// The microphone he lets go of: up, down and to rest beside his feet.
void falling(Pen& pen, int frame) {
    // The flight takes 12 frames, after which `t` stays at 1. The small bounce lasts from 13 to
    // 16, and from 17 on the microphone lies still.
    const double t = std::min(frame, 12) / 12.0,
                 bounce = frame > 12 && frame < 17 ? 16 * std::sin((frame - 12) / 5.0 * 3.14) : 0;
    // A throw as a parabola: 130 at the start, about 329 at its highest near t = .44, and 130 +
    // 900 - 1018 = 12 at rest.
    const double height = 130 + 900 * t - 1018 * t * t + bounce;
    // The height is negated because y points down. It starts at x = 104, like the front hand in
    // shocked(), and ends at 188, turned by 450 degrees, which is a full spin and a quarter.
    pen.in(move(104 + 84 * t, -height) * turn(-10 + 460 * t),
           [&] { microphone(pen, hex(0x4D2F73), hex(0xE4DDF2), 1.12); });
}
// Notes that circle round a dizzy head.
void circling(Pen& pen, Point head, double turns) {
    for (int i = 0; i < 3; i++) {
        // Three notes, a third of a turn apart, follow a flat ellipse, as of a ring seen from
        // slightly above.
        const double angle = (turns + i / 3.0) * 2 * 3.14159265;
        const Point at = head + Point{std::cos(angle) * 112, std::sin(angle) * 26};
        // On the lower, nearer half of the ellipse the sine is positive and the note grows to
        // 1.75; on the far half it shrinks to 1.25.
        const double size = 1.5 + .25 * std::sin(angle);
        pen.in(move(at) * scale(-size, size), [&] {
            pen.rod(line({{9, 10}, {9, -24, true}, {22, -12}}), 11, GOLD);
            pen.part(oval(0, 12, 13, 10, -20), GOLD, {}, {3, 2});
        });
    }
}

Cel fall(int frame) {
    if (frame > 2) frame = frame / 2 * 2; // once he is off his feet, every picture stays for two frames
    // The keys are in frames. `shocked` stands twice, at 2 and 5, to hold the pose before he
    // reels. The last key is 23, so the frames up to 27 rest on between() being asked for a time
    // past its end.
    const Pose pose = between({{0, bfPose(Dir::Idle)},
                               {2, shocked()},
                               {5, shocked()},
                               {8, reeling(-14)},
                               {12, reeling(16)},
                               {16, reeling(-12)},
                               {19, sitting(-4)},
                               {21, sitting(2)},
                               {23, sitting(0)}},
                              frame);
    return {[=](Pen& pen) {
        bf(pen, pose);
        // The microphone starts its own count at frame 2, where `shocked` is reached and the hand
        // is empty.
        if (frame > 1) falling(pen, frame - 2);
    }};
}
Cel loop(int frame) {
    // The halving is in whole numbers, before the conversion: frames 4 and 5 both give 2 * 2 / 24,
    // a sixth. Over the loop this makes one full turn and one breath, so the last picture leads
    // back into the first.
    const double turns = double(frame / 2) * 2 / LOOP_FRAMES; // a slow one: every picture stays for two frames
    return {[=](Pen& pen) {
        bf(pen, sitting(std::sin(turns * 2 * 3.14159265)));
        // Any count from 17 up means the microphone at rest, so 99 puts it where fall() left it.
        falling(pen, 99);
        circling(pen, {14, -262}, turns);
    }};
}
Cel rise(int frame) {
    Pose awake = sitting(0);
    awake.eyes = Eyes::Open, awake.perk = 1, awake.droop = 0, awake.mouth = Mouth::Grin, awake.look = {.6, 0},
    awake.brow = -.4, awake.squash = .92;
    // The first key lies at -1, so that frame 0 is already halfway to being awake. From frame 3
    // bfCheer() takes over with the running number, not counted from 0 again.
    const Pose pose = frame < 3 ? between({{-1, sitting(0)}, {1, awake}}, frame) : bfCheer(frame);
    return {[=](Pen& pen) {
        bf(pen, pose);
        // It lies on the floor just until the cheer begins.
        if (frame < 3) falling(pen, 99);
    }};
}

} // namespace

void draw(const std::filesystem::path& assets) {
    const Color floor = hex(0x3A2457);
    const Sheet large{.name = "bf-dead",
                      .image = "bf-dead",
                      .room = {.width = 560, .height = 430, .left = true, .shadow = 190, .floor = floor},
                      .position = {0, 350},
                      .icon = "bf",
                      .color = 0x1FC2AE};
    // A room of 94 by 72 at 6 screen pixels each comes to 564 by 432, close to the large one, and
    // the shadow of 32 to 192 against 190. Change both sheets together.
    const Sheet small{.name = "bf-pixel-dead",
                      .image = "bf-pixel-dead",
                      .room = {.width = 94, .height = 72, .left = true, .shadow = 32, .floor = floor, .pixel = 6},
                      .position = {0, 348},
                      .camera = {235, 180}, // to its middle: by itself the view is at that of the picture's own size
                      .icon = "bf-pixel",
                      .color = 0x1FC2AE};
    // Both sheets get the same three animations from the same functions; what differs is in the
    // sheet.
    for (const Sheet& sheet : {large, small}) {
        Character character(sheet);
        character.add("firstDeath", FALL_FRAMES, fall);
        character.add("deathLoop", LOOP_FRAMES, loop, true);
        character.add("deathConfirm", RISE_FRAMES, rise);
        character.write(assets);
    }
}
