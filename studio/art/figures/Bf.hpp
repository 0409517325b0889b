#pragma once
#include "kit/Parts.hpp"

// The player: a small fennec with huge ears, cheeky, never gives up. 430 high.
namespace art {

void bf(Pen& pen, const Pose& pose);
void bfInWinter(Pen& pen, const Pose& pose);
void bfHead(Pen& pen, const Pose& pose); // its middle at (0, 0)
Pose bfPose(Dir dir);
Pose bfCheer(int frame); // CHEER_FRAMES
Pose bfHurt(int frame);  // 10
Pose bfScared(int frame); // shivers, 4 frames a turn

} // namespace art
