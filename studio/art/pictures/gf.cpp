// gf on the stage, in the story menu and beside the health bar.
#include "figures/Gf.hpp"
#include "kit/Character.hpp"

using namespace art;

namespace {

// Produces gf's stage sheet, her menu character and her pair of icons. The first two turn poses
// into cels through this one Singer, while the icons hand two adjusted poses straight to gfHead.
constexpr Singer singer{gf, gfPose};

void stage(const std::filesystem::path& assets) {
    Character character(gfSheet("gf"));
    // pose is a plain function pointer, so a lambda passed here must not capture anything.
    const auto add = [&](const char* name, int count, Pose (*pose)(int), bool loop = false) {
        character.add(
            name, count, [&](int i) { return singer.cel(pose(i)); }, loop);
    };
    add("danceLeft", BOP_FRAMES, [](int i) { return gfDance(-1, i); });
    add("danceRight", BOP_FRAMES, [](int i) { return gfDance(1, i); });
    character.addLanes(singer);
    add("cheer", CHEER_FRAMES, gfCheer);
    add("sad", 5, gfSad);
    add("scared", 12, gfScared);
    add("hairBlow", 4, gfWind, true);
    add("hairFall", 10, gfCalm);
    character.write(assets);
}

void menu(const std::filesystem::path& assets) {
    MenuCharacter character("gf", "Menu_GF", .57, false, 150);
    character.addIdle("M GF Idle", 2 * BOP_FRAMES,
                      [](int i) { return singer.cel(gfDance(i < BOP_FRAMES ? -1 : 1, i)); });
    character.write(assets);
}

void icon(const std::filesystem::path& assets) {
    // The losing face is the last of the 5 sad frames, index 4, with sweat added.
    Pose calm = gfPose(Dir::Idle), losing = gfSad(4);
    calm.mouth = Mouth::Grin;
    losing.sweat = true;
    writeIcon(
        assets, "gf", [&](Pen& pen) { gfHead(pen, calm); }, [&](Pen& pen) { gfHead(pen, losing); });
}

} // namespace

void draw(const std::filesystem::path& assets) {
    stage(assets);
    menu(assets);
    icon(assets);
}
