#include "vexillua/Callbacks.hpp"

namespace vexillua {

Callbacks cameraFunctions() { return {}; }

} // namespace vexillua
