#pragma once
#include "kit/Parts.hpp"

// The heron prince's cracked porcelain mask, free of the game and furious about it. It floats on ribbons. 420 high.
namespace art {

void spirit(Pen& pen, const Pose& pose);
void spiritHead(Pen& pen, const Pose& pose); // its middle at (0, 0)
Pose spiritPose(Dir dir);

} // namespace art
