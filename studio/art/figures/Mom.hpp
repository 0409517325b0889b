#pragma once
#include "kit/Parts.hpp"

// A snowy owl, diva in a mermaid gown, bored until the music starts; her crest towers like a bonfire. 620 high.
namespace art {

void mom(Pen& pen, const Pose& pose);
void momInWinter(Pen& pen, const Pose& pose);
void momHead(Pen& pen, const Pose& pose); // its middle at (0, 0)
Pose momPose(Dir dir);

} // namespace art
