#include "states/FreeplayState.hpp"

CLASS(states::FreeplayState, "states.FreeplayState", backend::MusicBeatState) {}
