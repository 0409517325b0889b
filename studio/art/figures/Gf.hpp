#pragma once
#include "kit/Character.hpp"
#include "kit/Parts.hpp"

// The friend: a barn owl girl with big headphones, who bops to everything on a loudspeaker that smiles too.
namespace art {

void gf(Pen& pen, const Pose& pose); // on her loudspeaker, 600 high together; `fling` pushes its cones out
void gfAlone(Pen& pen, const Pose& pose); // sitting at (0, 0)
void gfInWind(Pen& pen, const Pose& pose);
void gfInWinter(Pen& pen, const Pose& pose);
void gfInBand(Pen& pen, const Pose& pose);
void gfHead(Pen& pen, const Pose& pose); // its middle at (0, 0)
Sheet gfSheet(const std::string& name, double pixel = 0); // for her character files

Pose gfPose(Dir dir);
Pose gfCheer(int frame);  // CHEER_FRAMES
Pose gfSad(int frame);    // 5
Pose gfScared(int frame); // shivers, 4 frames a turn
Pose gfWind(int frame);   // a train passes and ruffles her feathers, 4 frames a turn
Pose gfCalm(int frame);   // and they fall back, 10
// Leaning to the beat: -1 left, 1 right.
Pose gfBop(double side, double hit = 1);
// From one beat to the next: she lands on the beat and swings back through the middle.
Pose gfDance(double side, int frame);

} // namespace art
