#pragma once
#include "kit/Parts.hpp"

// An armadillo, captain of the marching band, pompous and kind; his mace is his microphone. 530 high with the plume.
namespace art {

void tankman(Pen& pen, const Pose& pose);
void tankmanHead(Pen& pen, const Pose& pose); // its middle at (0, 0)
Pose tankmanPose(Dir dir);

} // namespace art
