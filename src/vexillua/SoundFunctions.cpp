#include "vexillua/Callbacks.hpp"

namespace vexillua {

Callbacks soundFunctions() { return {}; }

} // namespace vexillua
