#include "substates/ResetScoreSubState.hpp"

namespace substates {

void ResetScoreSubState::construct(const std::string&, int, const std::string&, Or<int, -1>) {}

void ResetScoreSubState::create() { close(); }

} // namespace substates

CLASS(substates::ResetScoreSubState, "substates.ResetScoreSubState", backend::MusicBeatSubstate) {}
