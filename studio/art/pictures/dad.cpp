// dad on the stage, in the story menu and beside the health bar.
#include "figures/Dad.hpp"
#include "kit/Character.hpp"

using namespace art;

namespace {

constexpr Singer singer{dad, dadPose};

void stage(const std::filesystem::path& assets) {
    Character character({.name = "dad",
                         .image = "dad",
                         .room = {.width = 400, .height = 534, .size = .92},
                         .position = {0, 246},
                         .icon = "dad",
                         .color = 0x5A55C9});
    character.addIdle(singer);
    character.addLanes(singer);
    character.write(assets);
}

void menu(const std::filesystem::path& assets) {
    MenuCharacter character("dad", "Menu_Dad", .6);
    character.addIdle("M Dad Idle", BOP_FRAMES, [](int i) { return singer.cel(bop(dadPose(Dir::Idle), i)); });
    character.write(assets);
}

void icon(const std::filesystem::path& assets) {
    const Pose calm = dadPose(Dir::Idle), losing = missed(calm, calm);
    writeIcon(
        assets, "dad", [&](Pen& pen) { dadHead(pen, calm); }, [&](Pen& pen) { dadHead(pen, losing); });
}

} // namespace

void draw(const std::filesystem::path& assets) {
    stage(assets);
    menu(assets);
    icon(assets);
}
