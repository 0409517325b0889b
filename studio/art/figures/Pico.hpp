#pragma once
#include "kit/Parts.hpp"

// A raccoon courier, quick and cool, with a headset and a confetti cannon whose bell always points to the sky. 390 high.
namespace art {

void pico(Pen& pen, const Pose& pose);
void picoShooting(Pen& pen, const Pose& pose, double shot); // `shot` is 0 to 1 while the paper flies
void picoHead(Pen& pen, const Pose& pose); // its middle at (0, 0)
// The grip is at (0, 0), the bell opens to the right, paper flies out of it: further and further after a shot.
void confettiCannon(Pen& pen, double shot);

Pose picoPose(Dir dir);

} // namespace art
