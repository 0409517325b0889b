#pragma once

#include "backend/MusicBeatState.hpp"

namespace states::editors {

class ChartingState : public backend::MusicBeatState {};

} // namespace states::editors
