#pragma once
#include "kit/Pen.hpp"
#include "kit/Pose.hpp"

// What all figures have: eyes, mouths, beaks, hands, microphones.
namespace art {

// Draws a body as its pose bends, squashes and shifts it, standing where the pen is; see `spine`.
void bent(Pen& pen, const Pose& pose, double neck, const Draw& draw);

struct Eye {
    double x, y, rx, ry;
    Color iris = INK;
    double pupil = .62;
    Color lid = hex(0xF2B872);
};
// `slant` lowers the upper lid towards the nose: a stern look.
void eye(Pen& pen, const Eye& eye, const Pose& pose, double slant = 0);
void brow(Pen& pen, Point at, double width, double lift, double slant, Color color = INK);
void sweat(Pen& pen, Point at);

// A muzzle's mouth, centred on (0, 0), about 50 wide.
void mouth(Pen& pen, Mouth mouth, double size = 1);
double openness(Mouth mouth); // 0 to 1
// An owl's: the upper half stays, the lower one drops.
void beak(Pen& pen, Mouth mouth, Color color, double size = 1);

// Hands and wing tips: the wrist is at (0, 0), the fingers point to the right.
void hand(Pen& pen, Hand hand, Color color, double size = 1);
void plume(Pen& pen, Color color, double size = 1, bool grip = false);
// Closes a sleeve at the wrist; `along` is the direction of the forearm.
void cuff(Pen& pen, Point wrist, Point along, double half, Color color);
// Held in a fist at (0, 0): the stem runs down, the head stands up.
void microphone(Pen& pen, Color body, Color head, double size = 1);

// Where the head sits: `at` is its middle when the figure stands at ease.
Matrix neck(const Pose& pose, Point at);
// The direction of a forearm, and the place of the hand at its end; a holding hand ignores the arm's turn.
Point forearm(Point shoulder, const Arm& arm);
Matrix wrist(const Arm& arm, Point along, double side, bool holds);

// Nodes of a shape at `size` times their place.
std::vector<Node> sized(std::vector<Node> nodes, double size);

} // namespace art
