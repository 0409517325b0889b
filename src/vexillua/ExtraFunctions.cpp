#include "vexillua/Callbacks.hpp"

namespace vexillua {

Callbacks extraFunctions() { return {}; }

} // namespace vexillua
