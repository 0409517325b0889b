#include "states/editors/ChartingState.hpp"

CLASS(states::editors::ChartingState, "states.editors.ChartingState", states::ComingState) {}
