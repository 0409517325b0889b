// gf and bf dance on the title.
#include "figures/Bf.hpp"
#include "figures/Gf.hpp"
#include "kit/Character.hpp"

using namespace art;

namespace {

constexpr Singer singer{bf, bfPose};
constexpr double LEFT = 70; // gf makes room for him
constexpr int BEAT = 15;    // frames a side; the music takes 12, the others wait

Cel dance(double side, int frame) {
    const int step = std::min(frame, BOP_FRAMES - 1);
    Pose friendly = bop(bfPose(Dir::Idle), step);
    friendly.bend += side * 5;
    return {[=](Pen& pen) {
        pen.in(move(-LEFT, 0), [&] { gf(pen, gfDance(side, step)); });
        if (!pen.contour) stand(pen.cr, {226 - LEFT, 34}, singer.cel(friendly).figure, {.left = true});
    }};
}

} // namespace

void draw(const std::filesystem::path& assets) {
    const Room room{.width = 660, .height = 670, .shadow = 310, .below = 40};
    Atlas atlas;
    // The program plays 30, 0 … 14 to the left and 15 … 29 to the right.
    addFrames(atlas, "gfDance", BEAT, room, [](int i) { return dance(-1, i + 1); });
    addFrames(atlas, "gfDance", BEAT, room, [](int i) { return dance(1, i); });
    addFrames(atlas, "gfDance", 1, room, [](int) { return dance(-1, 0); });
    atlas.write(assets / "shared/images/gfDanceTitle");
}
