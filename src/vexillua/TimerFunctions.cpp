#include "vexillua/Callbacks.hpp"

namespace vexillua {

Callbacks timerFunctions() { return {}; }

} // namespace vexillua
