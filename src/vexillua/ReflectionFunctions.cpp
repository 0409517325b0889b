#include "vexillua/Callbacks.hpp"

namespace vexillua {

Callbacks reflectionFunctions() { return {}; }

} // namespace vexillua
