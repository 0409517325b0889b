// bf on the stage, in the story menu and beside the health bar.
#include "figures/Bf.hpp"
#include "kit/Character.hpp"

using namespace art;

namespace {

constexpr Singer singer{bf, bfPose};

void stage(const std::filesystem::path& assets) {
    Character character({.name = "bf",
                         .image = "BOYFRIEND",
                         .room = {.width = 560, .height = 430, .left = true},
                         .position = {0, 350},
                         .icon = "bf",
                         .color = 0x1FC2AE});
    const Pose idle = bfPose(Dir::Idle);
    character.add("idle", "BF idle dance", BOP_FRAMES, [&](int i) { return singer.cel(bop(idle, i)); });
    const std::string lanes[] = {"LEFT", "DOWN", "UP", "RIGHT"};
    for (int lane = 0; lane < 4; lane++) {
        const Pose pose = bfPose(towards(lane, true)), miss = missed(idle, pose);
        character.add("sing" + lanes[lane], "BF NOTE " + lanes[lane], SING_FRAMES,
                      [&](int i) { return singer.cel(sing(idle, pose, i)); });
        character.add("sing" + lanes[lane] + "miss", "BF NOTE " + lanes[lane] + " MISS", SING_FRAMES,
                      [&](int i) { return singer.cel(sing(idle, miss, i), true); });
    }
    character.add("hey", "BF HEY", CHEER_FRAMES, [](int i) { return singer.cel(bfCheer(i)); });
    character.add("hurt", "BF hit", 10, [](int i) { return singer.cel(bfHurt(i)); });
    character.add("scared", "BF idle shaking", 12, [](int i) { return singer.cel(bfScared(i)); });
    character.write(assets);
}

void menu(const std::filesystem::path& assets) {
    MenuCharacter character("bf", "Menu_BF", .68, true);
    character.addIdle("M BF Idle", BOP_FRAMES, [](int i) { return singer.cel(bop(bfPose(Dir::Idle), i)); });
    character.addConfirm("M BF Confirm", CHEER_FRAMES, [](int i) { return singer.cel(bfCheer(i)); });
    character.write(assets);
}

void icon(const std::filesystem::path& assets) {
    const Pose idle = bfPose(Dir::Idle);
    Pose calm = idle;
    calm.mouth = Mouth::Grin, calm.brow = .5;
    Pose losing = missed(idle, idle);
    losing.droop = 1.8; // so that the ears hang beside the cheeks and leave the face its size
    writeIcon(
        assets, "bf", [&](Pen& pen) { bfHead(pen, calm); }, [&](Pen& pen) { bfHead(pen, losing); });
}

} // namespace

void draw(const std::filesystem::path& assets) {
    stage(assets);
    menu(assets);
    icon(assets);
}
