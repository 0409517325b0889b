#pragma once
#include "kit/Pen.hpp"

// The loudspeaker that smiles: gf's seat. 490 wide, its middle at x 0.
namespace art {

constexpr double LOUDSPEAKER_TOP = -304;

// `push` is how far the cones jump out, 0 to 1.
void loudspeaker(Pen& pen, double push);

} // namespace art
