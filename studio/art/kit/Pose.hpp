#pragma once
#include "kit/Shape.hpp"

namespace art {

enum class Mouth { Smile, Grin, Ah, Ee, Oh, Eh, Oops };
enum class Hand { Fist, Open, Point, Grip };
enum class Eyes { Open, Happy, Squeezed, Dizzy };
// The lanes as the figure sees them: front is where it looks.
enum class Dir { Idle, Front, Down, Up, Back };

struct Arm {
    Point at;
    double turn = 0;
    Hand hand = Hand::Fist;
    double bow = 0;
};

// All that a figure's drawing can be told. Angles are degrees.
struct Pose {
    double bend = 0;   // the spine leans, + to the front
    double squash = 1; // height
    double crouch = 0; // how far the hips sink
    Point shift{};     // of the whole figure: a jump, a shiver
    double nod = 0;    // head, + turns the nose up
    Point head{};      // shift of the head
    Point look{.4, 0}; // pupils, -1 to 1
    Mouth mouth = Mouth::Smile;
    Arm front, back;
    int mic = 1;         // the hand with the microphone: 1 front, -1 back, 0 none
    double ears = 0;     // they stream to the back
    double droop = 0;    // 1: ears lie flat, beyond: they hang
    double perk = 0;     // 1: ears stand close together
    double brow = 0;     // + raised, - stern
    double step = 0;     // the front foot slides
    double tap = 0;      // the front toes lift
    double sit = 0;      // 1: on the floor, legs stretched out
    double lid = 0;      // 1: eyes closed
    double fling = 0;    // cape, tail, wings: -1 to 1
    bool turned = false; // the head looks over the shoulder
    Eyes eyes = Eyes::Open;
    double pupil = 1;   // small ones look frightened
    bool sweat = false; // a drop on the temple
};

// Part of the way from a to b; beyond 1 it overshoots. What can't be halved (hands, mouth) changes in the middle.
Pose blend(const Pose& a, const Pose& b, double t);

// Through key poses: fast away from each, softly into the next.
struct Key {
    int frame;
    Pose pose;
};
Pose between(const std::vector<Key>& keys, int frame);

// The movements that all figures share, frame by frame at 24 a second.
constexpr int SING_FRAMES = 8, BOP_FRAMES = 12, CHEER_FRAMES = 16;
Pose sing(const Pose& idle, const Pose& pose, int frame);
Pose bop(Pose idle, int frame);
// Winds up towards the floor, jumps into the upward pose and waves.
Pose cheer(const Pose& idle, const Pose& down, const Pose& up, int frame);
// The face of a miss on the way into the lane's pose; draw it with gloom.
Pose missed(const Pose& idle, const Pose& pose);

} // namespace art
