#pragma once

#include "backend/MusicBeatState.hpp"

namespace states {

// The list of all songs.
class FreeplayState : public backend::MusicBeatState {};

} // namespace states
