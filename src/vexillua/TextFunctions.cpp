#include "vexillua/Callbacks.hpp"

namespace vexillua {

Callbacks textFunctions() { return {}; }

} // namespace vexillua
