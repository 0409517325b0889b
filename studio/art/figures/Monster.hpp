#pragma once
#include "kit/Parts.hpp"

// A lantern-fish of the night, which only wants to sing along: its lamp is its microphone, its teeth are piano keys.
// 470 high.
namespace art {

void monster(Pen& pen, const Pose& pose);
void monsterHead(Pen& pen, const Pose& pose); // all of it but fins and feet, its middle at (0, 0)
Pose monsterPose(Dir dir);

} // namespace art
