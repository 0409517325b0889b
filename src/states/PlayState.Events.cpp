#include "states/PlayState.hpp"

namespace states {

void PlayState::triggerEvent(const std::string& /*name*/, const Value& /*value1*/, const Value& /*value2*/,
                             const Maybe<double>& /*time*/) {}

} // namespace states
