#include "states/StoryMenuState.hpp"

CLASS(states::StoryMenuState, "states.StoryMenuState", backend::MusicBeatState) { STATICS(weekCompleted); }
