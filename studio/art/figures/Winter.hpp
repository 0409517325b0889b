#pragma once
#include "kit/Pen.hpp"

// What everybody wears in the snow.
namespace art {

void bobbleHat(Pen& pen, Color wool); // the middle of its brim at (0, 0)
void scarf(Pen& pen, Color wool);     // round a neck at (0, 0), 120 wide
void earmuffs(Pen& pen, Color wool);  // on a head 190 wide with its middle at (0, 0)

} // namespace art
