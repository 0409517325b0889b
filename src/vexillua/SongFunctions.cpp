#include "vexillua/Callbacks.hpp"

namespace vexillua {

Callbacks songFunctions() { return {}; }

} // namespace vexillua
