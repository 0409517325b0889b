#include "vexillua/Callbacks.hpp"

namespace vexillua {

Callbacks shaderFunctions() { return {}; }

} // namespace vexillua
