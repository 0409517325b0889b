#include "vexillua/Callbacks.hpp"

namespace vexillua {

Callbacks spriteFunctions() { return {}; }

} // namespace vexillua
