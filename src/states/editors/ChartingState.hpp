#pragma once

#include "states/ComingState.hpp"

namespace states::editors {

class ChartingState : public ComingState {};

} // namespace states::editors
