#pragma once
#include "kit/Character.hpp"

// The loudspeaker that smiles: gf's seat. 490 wide, its middle at x 0.
namespace art {

constexpr double LOUDSPEAKER_TOP = -304;

// `push` is how far the cones jump out, 0 to 1.
void loudspeaker(Pen& pen, double push);

// For the character files of those who sit or stand on it, drawn at that size.
Sheet onLoudspeaker(const std::string& name, double size, const std::string& icon, unsigned color, double pixel = 0);
// So their heads stay below the receptors.
constexpr double SITTING = .74, STANDING = .69;

} // namespace art
