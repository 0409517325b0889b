#include "vexillua/Callbacks.hpp"

namespace vexillua {

Callbacks deprecatedFunctions() { return {}; }

} // namespace vexillua
