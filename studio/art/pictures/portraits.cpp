// The speakers of dialogues. They stand behind the speech bubble, which hides their feet.
#include "figures/Bf.hpp"
#include "figures/Dad.hpp"
#include "figures/Gf.hpp"
#include "kit/Character.hpp"
#include "kit/Json.hpp"
#include <cmath>

using namespace art;

namespace {

// Draws each speaker of a dialogue into an atlas and writes the JSON that describes its
// animations. An expression is a pose with a name, and it yields two animations: a loop in which
// talking() moves the mouth, and an idle in which listening() only stretches the body a little.
// Both change their own copy of the pose. The animation names are built once for the atlas and
// again for the JSON, and the two must agree.
struct Expression {
    std::string name;
    Pose pose;
};
struct Portrait {
    std::string name;
    Singer singer;
    const char* side;
    double size;
    int below; // how far the feet reach out of the frame
    int along; // from its usual place to one where the bubble hides the rest of it
    std::vector<Expression> expressions;
};

// The mouth runs while the text does.
Pose talking(Pose pose, int frame) {
    constexpr Mouth mouths[] = {Mouth::Ah, Mouth::Ee, Mouth::Oh, Mouth::Eh};
    constexpr double height[] = {1.015, 1, .99, 1};
    // Each mouth holds for two frames, so the eight frames of a loop run through all four once and
    // join up again; frame 5 gives Oh at .99. The mouth of the expression is replaced here and
    // shows only while idle.
    pose.mouth = mouths[frame / 2 % 4];
    pose.squash *= height[frame / 2 % 4];
    return pose;
}
Pose listening(Pose pose, int frame) {
    // The division is between integers, so there are steps and no glide: frames 0 to 7 stand at
    // 1.014, 8 to 15 at 1, 16 to 23 at 1.014 again. The last step equals the first, and the loop
    // closes without a jump.
    pose.squash *= 1 + .014 * std::abs(frame / 8 - 1);
    return pose;
}

void draw(const std::filesystem::path& assets, const Portrait& portrait) {
    constexpr int side = 600;
    const Room room{.width = side,
                    .height = side,
                    .size = portrait.size,
                    .left = portrait.side == std::string("right"),
                    .shadow = 150,
                    .below = -portrait.below};
    Atlas atlas;
    json animations = json::array();
    for (const auto& [name, pose] : portrait.expressions) {
        addFrames(atlas, name + " loop", 8, room, [&](int i) { return portrait.singer.cel(talking(pose, i)); });
        addFrames(atlas, name + " idle", 24, room, [&](int i) { return portrait.singer.cel(listening(pose, i)); });
        // Half of what shrinking to .7 takes away: 600 * .3 / 2 = 90 in both directions.
        const int back = int(side * (1 - .7) / 2); // the box shrinks portraits around their middle
        animations.push_back({{"anim", name},
                              {"loop_name", name + " loop"},
                              {"loop_offsets", {back, back}},
                              {"idle_name", name + " idle"},
                              {"idle_offsets", {back, back}}});
    }
    const std::filesystem::path folder = assets / "shared/images/dialogue";
    atlas.write(folder / portrait.name);
    writeJson(folder / (portrait.name + ".json"), {{"image", portrait.name},
                                                   {"dialogue_pos", portrait.side},
                                                   {"no_antialiasing", false},
                                                   {"scale", 1},
                                                   {"position", {portrait.along, 0}},
                                                   {"animations", animations}});
}

std::vector<Expression> bfs() {
    const Pose calm = bfPose(Dir::Idle);
    // Copies of the calm pose, so whatever is not set below stays as it is there.
    Pose happy = calm, cross = calm, worried = calm;
    happy.eyes = Eyes::Happy, happy.nod = 6, happy.perk = .4, happy.mouth = Mouth::Grin;
    happy.back = {{-96, -214}, 0, Hand::Open, 10};
    cross.brow = -.8, cross.ears = 34, cross.bend = 12, cross.mouth = Mouth::Oops,
    cross.back = {{-64, -92}, 0, Hand::Fist, 30};
    worried.brow = 1.8, worried.droop = .9, worried.pupil = .75, worried.sweat = true, worried.mouth = Mouth::Oops,
    worried.bend = -8;
    return {{"talk", calm}, {"happy", happy}, {"angry", cross}, {"worried", worried}};
}

} // namespace

void draw(const std::filesystem::path& assets) {
    draw(assets, {"bf", {bf, bfPose}, "right", 1.7, 140, 0, bfs()});
    draw(assets, {"gf", {gf, gfPose}, "right", 1.3, 190, -30, {{"talk", gfPose(Dir::Idle)}, {"sad", gfSad(4)}}});
    draw(assets, {"dad", {dad, dadPose}, "left", 1.3, 164, 140, {{"talk", dadPose(Dir::Idle)}}});
}
