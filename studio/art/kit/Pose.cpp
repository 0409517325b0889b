/*
 * Computes the pose for a frame from a few given poses. `blend` does the mixing, and the singing,
 * cheering, missing and keyed movements build on it and then adjust single values; `bop` scales
 * and shifts one pose instead. Frames count from 0.
 */
#include "kit/Pose.hpp"
#include <algorithm>
#include <cmath>

namespace art {

Pose blend(const Pose& a, const Pose& b, double t) {
    Pose r = t < .5 ? a : b;
    // A new number in `Pose` has to join this list, or it will jump at the middle as `look` and
    // the arms' `turn` and `bow` do.
    for (double Pose::*number :
         {&Pose::bend, &Pose::squash, &Pose::crouch, &Pose::nod, &Pose::ears, &Pose::droop, &Pose::perk, &Pose::brow,
          &Pose::step, &Pose::tap, &Pose::sit, &Pose::pupil, &Pose::lid, &Pose::fling})
        r.*number = std::lerp(a.*number, b.*number, t);
    r.shift = a.shift + (b.shift - a.shift) * t;
    r.head = a.head + (b.head - a.head) * t;
    r.front.at = a.front.at + (b.front.at - a.front.at) * t;
    r.back.at = a.back.at + (b.back.at - a.back.at) * t;
    return r;
}

Pose sing(const Pose& idle, const Pose& pose, int frame) {
    // Full speed into the pose, for the player reads the first frame; beyond it for two, then hold. What hangs loose
    // follows.
    constexpr double way[] = {.78, 1.1, 1.1, 1}, late[] = {.68, 1.12, 1.12, 1};
    frame = std::min(frame, 3);
    // A nod from 0 to 10 runs 7.8, 11, 11, 10, while ears run 6.8, 11.2, 11.2, 10.
    Pose s = blend(idle, pose, way[frame]);
    for (double Pose::*loose : {&Pose::ears, &Pose::droop, &Pose::perk, &Pose::fling})
        s.*loose = std::lerp(idle.*loose, pose.*loose, late[frame]);
    return s;
}

Pose bop(Pose pose, int frame) {
    // Slow movements keep a picture for two frames. Ears and cape follow the height.
    constexpr double height[BOP_FRAMES] = {.975, .942, .942, .97, 1, 1.022, 1.022, 1.022, 1.004, 1.004, 1, 1};
    constexpr double loose[BOP_FRAMES] = {.998, .988, .988, .94, .945, .97, 1.011, 1.011, 1.022, 1.022, 1, 1};
    const double now = height[frame % BOP_FRAMES], late = loose[frame % BOP_FRAMES] - 1;
    pose.squash *= now;
    pose.nod += (now - 1) * 90;
    pose.tap = std::max(0.0, (now - 1) * 700);
    pose.droop -= late * 2.6;
    pose.fling += late * 6;
    return pose;
}

Pose between(const std::vector<Key>& keys, int frame) {
    size_t next = 0;
    while (next < keys.size() && keys[next].frame <= frame) next++;
    if (next == 0) return keys.front().pose;
    if (next == keys.size()) return keys.back().pose;
    const Key &from = keys[next - 1], &to = keys[next];
    // Keys must be in order of frame and not empty. Between keys at 0 and 8, frame 2 gives t =
    // .25, eased to .4375.
    const double t = double(frame - from.frame) / (to.frame - from.frame);
    return blend(from.pose, to.pose, t * (2 - t));
}

Pose cheer(const Pose& idle, const Pose& down, const Pose& up, int frame) {
    constexpr double wind[] = {.35, .58, .58};
    constexpr double jump[] = {0, 0, 0, 26, 54, 54, 50, 26};
    if (frame < 3) {
        Pose pose = blend(idle, down, wind[frame]);
        // Past .5 the blend takes hands and mouth from `down`, so they are put back here.
        pose.front = idle.front, pose.back = idle.back, pose.mic = idle.mic, pose.mouth = Mouth::Smile;
        return pose;
    }
    // Frame 9 becomes 8, so the squash of the landing also lasts for two frames.
    if (frame > 8) frame = frame / 2 * 2; // waving, every picture stays for two frames
    Pose pose = sing(idle, up, frame - 3);
    if (frame < 8) pose.shift.y -= jump[frame];
    if (frame == 8) pose.squash *= .93;
    pose.back.turn += frame / 2 % 2 ? 20 : -20;
    pose.eyes = Eyes::Happy;
    return pose;
}

Pose missed(const Pose& idle, const Pose& pose) {
    Pose s = blend(idle, pose, .6);
    s.ears *= .3, s.perk = 0, s.droop = 1.5, s.fling = -1;
    s.mouth = Mouth::Oops, s.eyes = Eyes::Squeezed, s.sweat = true, s.brow = 1.4;
    return s;
}

} // namespace art
