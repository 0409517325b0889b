#include "vexillua/Callbacks.hpp"

namespace vexillua {

Callbacks tweenFunctions() { return {}; }

} // namespace vexillua
