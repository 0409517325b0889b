// bf on the stage, in the story menu and beside the health bar.
#include "figures/Bf.hpp"
#include "kit/Character.hpp"

using namespace art;

namespace {

// Pairs the function that draws him with the one that supplies his poses. winter() swaps the first
// and keeps the second.
constexpr Singer singer{bf, bfPose};

// With pictures held for two frames, these 14 show seven different ones, the last made for frame
// 12.
constexpr int CATCH_FRAMES = 14;
// The microphone flies to him from the loudspeaker.
Cel caught(int frame) {
    // The frame in which the microphone arrives. It has to be even, as odd ones are rounded away
    // above.
    constexpr int there = 6;
    frame = frame / 2 * 2; // every picture stays for two frames
    Pose reach = bfPose(Dir::Up);
    // The hand is empty and open while he waits, and the microphone in the air is drawn separately
    // below.
    reach.mic = 0, reach.shift = {0, -30}, reach.mouth = Mouth::Grin;
    reach.front = {{112, -246}, 0, Hand::Open, -10}, reach.back = bfPose(Dir::Idle).back;
    Pose proud = bfPose(Dir::Idle);
    proud.eyes = Eyes::Happy, proud.mouth = Mouth::Grin, proud.nod = 8;
    // This has to happen before the poses are blended, because both keys of the waiting phase copy
    // `reach`. From frame 6 on the hand is closed around its own microphone.
    if (frame >= there) reach.mic = 1, reach.front.hand = Hand::Grip;
    const Pose pose = between({{0, reach}, {there, reach}, {9, proud}}, frame);
    return {[=](Pen& pen) {
        bf(pen, pose);
        // The share of the flight still to go: 1, 2/3 and 1/3 in frames 0, 2 and 4, and 0 on
        // arrival. It comes from (258, -420) to (128, -290), with one and a half turns unwinding
        // to none. At 0 it is no longer drawn, or there would be two.
        const double left = 1 - frame / double(there);
        if (left > 0)
            pen.in(move(128 + 130 * left, -290 - 190 * left + 60 * left * left) * turn(540 * left),
                   [&] { microphone(pen, hex(0x4D2F73), hex(0xE4DDF2), 1.12); });
    }};
}

// What he does in every guise.
void sing(Character& character, const Singer& singer = ::singer) {
    // The blends below start from this pose, so the animations join up with one another.
    const Pose idle = bfPose(Dir::Idle);
    character.add("idle", "BF idle dance", BOP_FRAMES, [&](int i) { return singer.cel(bop(idle, i)); });
    // The order has to be that of the lanes as towards() numbers them, since the same index picks
    // both the name and the pose.
    const std::string lanes[] = {"LEFT", "DOWN", "UP", "RIGHT"};
    for (int lane = 0; lane < 4; lane++) {
        // The miss is derived from the pose of its lane, so a change to a singing pose carries
        // over to its miss.
        const Pose pose = bfPose(towards(lane, true)), miss = missed(idle, pose);
        // `art::` is needed because this function bears the same name as the one that makes the
        // pose for a frame.
        character.add("sing" + lanes[lane], "BF NOTE " + lanes[lane], SING_FRAMES,
                      [&](int i) { return singer.cel(art::sing(idle, pose, i)); });
        character.add("sing" + lanes[lane] + "miss", "BF NOTE " + lanes[lane] + " MISS", SING_FRAMES,
                      [&](int i) { return singer.cel(art::sing(idle, miss, i), true); });
    }
    character.add("hey", "BF HEY", CHEER_FRAMES, [&](int i) { return singer.cel(bfCheer(i)); });
}

// The full set: what sing() adds for every guise, and three moves that the winter and pixel sheets
// don't get. Those three use the constant `singer` directly.
void stage(const std::filesystem::path& assets) {
    Character character({.name = "bf",
                         .image = "BOYFRIEND",
                         .room = {.width = 560, .height = 430, .left = true},
                         .position = {0, 350},
                         .icon = "bf",
                         .color = 0x1FC2AE});
    sing(character);
    character.add("hurt", "BF hit", 10, [](int i) { return singer.cel(bfHurt(i)); });
    character.add("scared", "BF idle shaking", 12, [](int i) { return singer.cel(bfScared(i)); });
    character.add("bfCatch", "BF catches", CATCH_FRAMES, caught);
    character.write(assets);
}

void winter(const std::filesystem::path& assets) {
    Character character({.name = "bf-christmas",
                         .image = "bf-christmas",
                         .room = {.width = 560, .height = 430, .left = true},
                         .position = {0, 350},
                         .icon = "bf",
                         .color = 0x1FC2AE});
    // Other clothes, same poses: the timing and the moves are those of the stage.
    sing(character, {bfInWinter, bfPose});
    character.write(assets);
}

void pixels(const std::filesystem::path& assets) {
    Character character({.name = "bf-pixel",
                         .image = "bf-pixel",
                         .room = {.width = 94, .height = 72, .left = true, .shadow = 18, .pixel = 6},
                         .position = {0, 348},
                         .icon = "bf-pixel",
                         .color = 0x1FC2AE});
    sing(character);
    character.write(assets);
}

void menu(const std::filesystem::path& assets) {
    MenuCharacter character("bf", "Menu_BF", .68, true);
    // The same bop and cheer as on the stage, under the names of the menu's own atlas.
    character.addIdle("M BF Idle", BOP_FRAMES, [](int i) { return singer.cel(bop(bfPose(Dir::Idle), i)); });
    character.addConfirm("M BF Confirm", CHEER_FRAMES, [](int i) { return singer.cel(bfCheer(i)); });
    character.write(assets);
}

void icon(const std::filesystem::path& assets) {
    const Pose idle = bfPose(Dir::Idle);
    Pose calm = idle;
    calm.mouth = Mouth::Grin, calm.brow = .5;
    // Idle stands in for the sung pose too, so this is a miss that leans towards no lane.
    Pose losing = missed(idle, idle);
    losing.droop = 1.8; // so that the ears hang beside the cheeks and leave the face its size
    writeIcon(
        assets, "bf", [&](Pen& pen) { bfHead(pen, calm); }, [&](Pen& pen) { bfHead(pen, losing); });

    const Canvas window(128, 128); // what the desktop shows for the game
    // The calm face again, so that the window and the health bar show the same head.
    stand(window, {66, 86}, [&](Pen& pen) { bfHead(pen, calm); }, {.size = .42, .weight = 1.4});
    window.write(assets / "icon.png");
}

} // namespace

// Each of these builds and writes its own pictures and hands nothing on to the next, so their
// order is free.
void draw(const std::filesystem::path& assets) {
    stage(assets);
    winter(assets);
    pixels(assets);
    menu(assets);
    icon(assets);
}
