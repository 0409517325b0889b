#include "vexillua/Callbacks.hpp"

namespace vexillua {

Callbacks scriptFunctions() { return {}; }

} // namespace vexillua
