#pragma once
#include "kit/Parts.hpp"

// The player: a small fennec with huge ears, cheeky, never gives up. 430 high.
namespace art {

void bf(Pen& pen, const Pose& pose);
void bfHead(Pen& pen, const Pose& pose); // its middle at (0, 0)
Pose bfPose(Dir dir);

} // namespace art
