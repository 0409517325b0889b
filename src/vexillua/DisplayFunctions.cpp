#include "vexillua/Callbacks.hpp"

namespace vexillua {

Callbacks displayFunctions() { return {}; }

} // namespace vexillua
