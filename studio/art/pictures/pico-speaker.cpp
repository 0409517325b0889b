// pico on gf's loudspeaker, shooting confetti to both sides of the sky.
#include "figures/Loudspeaker.hpp"
#include "figures/Pico.hpp"
#include "kit/Character.hpp"
#include <utility>

using namespace art;

namespace {

// Two ways to shoot: from the hip, and high above the head.
Pose aiming(bool high) {
    Pose s = picoPose(high ? Dir::Up : Dir::Idle);
    s.mouth = Mouth::Grin, s.look = {.8, -.8}, s.brow = -.4;
    if (high) s.front.turn = -64, s.squash = 1.04;
    else s.front = {{122, -168}, -42, Hand::Grip, -18}, s.step = 40, s.bend = 8;
    return s;
}

Cel shoot(bool left, bool high, int frame) {
    if (frame == 4) frame = 3; // where the papers fly farthest, a picture is largest: it stays for two
    const Pose aim = aiming(high);
    Pose recoil = aim;
    recoil.bend -= 20, recoil.squash *= .92, recoil.eyes = Eyes::Happy, recoil.fling = 1, recoil.ears = -20;
    recoil.front.at = recoil.front.at + Point{-26, 12};
    Pose pose = between({{0, recoil}, {5, aim}}, frame);
    if (frame > 4) pose.squash *= frame < 7 ? .99 : 1.01; // the last three frames go on until the next shot
    const double shot = frame < 5 ? (frame + 1) / 5.0 : 0, push = frame < 3 ? 1 - frame * .3 : 0;
    if (left) pose.bend = -pose.bend; // bending happens after mirroring
    return {[=](Pen& pen) {
        loudspeaker(pen, push);
        pen.in(move(0, LOUDSPEAKER_TOP) * scale(left ? -1 : 1, 1), [&] { picoShooting(pen, pose, shot); });
    }};
}

} // namespace

void draw(const std::filesystem::path& assets) {
    Sheet sheet = onLoudspeaker("pico-speaker", STANDING, "pico", 0xF2633D);
    sheet.room.reach = 440;
    sheet.position = std::exchange(sheet.shift, {}); // the scene before the song stands where he does
    Character character(sheet);
    for (int i = 0; i < 4; i++)
        character.add("shoot" + std::to_string(i + 1), 8, [&](int frame) { return shoot(i < 2, i % 2, frame); });
    character.write(assets);
}
