#pragma once

#include "core/Class.hpp"

namespace vexillua {

class BriskoLua;

// The Lua world of one script. It ends when its script and the last call into it have let go of it.
class LuaState : public Object {
public:
    Weak<BriskoLua> script;
};

} // namespace vexillua
