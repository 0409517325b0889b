#include "vexillua/Callbacks.hpp"

namespace vexillua {

Callbacks flxAnimateFunctions() { return {}; }

} // namespace vexillua
