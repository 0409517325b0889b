#include "substates/PauseSubState.hpp"

CLASS(substates::PauseSubState, "substates.PauseSubState", backend::MusicBeatSubstate) { STATICS(songName); }
