#pragma once
#include "kit/Parts.hpp"

// The opponent of the first week: an eagle owl, crooner of the old school, in a cape. 580 high.
namespace art {

void dad(Pen& pen, const Pose& pose);
void dadInWinter(Pen& pen, const Pose& pose);
void dadHead(Pen& pen, const Pose& pose); // its middle at (0, 0)
Pose dadPose(Dir dir);

} // namespace art
