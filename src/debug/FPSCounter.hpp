#pragma once

#include "engine/window/TextField.hpp"

#include <deque>

namespace debug {

// Frames of the last second and memory, in the corner above the game.
class FPSCounter : public TextField {
public:
    void construct(Or<double, 10.0> x = {}, Or<double, 10.0> y = {}, int color = 0);
    void __enterFrame(double milliseconds) override;
    double get_memoryMegas() const; // in bytes, whatever its name says

    int currentFPS = 0;
    List<double> times;
    double deltaTimeout = 0;
    Function updateText;
};

} // namespace debug
