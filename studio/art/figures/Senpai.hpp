#pragma once
#include "kit/Parts.hpp"

// A heron prince, polite, in love with his own echo; he sings into a rose. Made for pixel art: big plain shapes, nothing
// under 6 units. 520 high.
namespace art {

void senpai(Pen& pen, const Pose& pose);
void senpaiHead(Pen& pen, const Pose& pose); // its middle at (0, 0)
Pose senpaiPose(Dir dir);

} // namespace art
