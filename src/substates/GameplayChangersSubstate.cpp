#include "substates/GameplayChangersSubstate.hpp"

namespace substates {

void GameplayChangersSubstate::create() { close(); }

} // namespace substates

CLASS(substates::GameplayChangersSubstate, "substates.GameplayChangersSubstate", backend::MusicBeatSubstate) {}
