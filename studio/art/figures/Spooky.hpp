#pragma once
#include "kit/Parts.hpp"

// Bat twins in home-made costumes: a cardboard robot with a colander, a bed-sheet ghost. With their outer wings spread
// they make one big bat. 360 high.
namespace art {

void spooky(Pen& pen, const Pose& pose);
void spookyHead(Pen& pen, const Pose& pose); // both heads, the middle between them at (0, 0)
Pose spookyPose(Dir dir);
Pose spookyScared(int frame); // they shiver, 4 frames a turn

} // namespace art
