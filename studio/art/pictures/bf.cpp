// bf on the stage.
#include "figures/Bf.hpp"
#include "kit/Character.hpp"

using namespace art;

namespace {

Cel cel(const Pose& pose, bool gloom = false) {
    return {[pose](Pen& pen) { bf(pen, pose); }, gloom};
}

} // namespace

void draw(const std::filesystem::path& assets) {
    Character character({.name = "bf",
                         .image = "BOYFRIEND",
                         .width = 560,
                         .height = 430,
                         .left = true,
                         .position = {0, 350},
                         .icon = "bf",
                         .color = 0x1FC2AE});
    const Pose idle = bfPose(Dir::Idle);
    character.add("idle", "BF idle dance", BOP_FRAMES, [&](int i) { return cel(bop(idle, i)); });
    const struct {
        const char *animation, *frames;
        Pose pose;
    } lanes[] = {{"singLEFT", "BF NOTE LEFT", bfPose(Dir::Front)},
                 {"singDOWN", "BF NOTE DOWN", bfPose(Dir::Down)},
                 {"singUP", "BF NOTE UP", bfPose(Dir::Up)},
                 {"singRIGHT", "BF NOTE RIGHT", bfPose(Dir::Back)}};
    for (const auto& [animation, frames, pose] : lanes)
        character.add(animation, frames, SING_FRAMES, [&](int i) { return cel(sing(idle, pose, i)); });
    for (const auto& [animation, frames, pose] : lanes)
        character.add(animation + std::string("miss"), frames + std::string(" MISS"), SING_FRAMES,
                      [&](int i) { return cel(sing(idle, missed(idle, pose), i), true); });
    character.write(assets);
}
