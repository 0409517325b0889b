#pragma once

#include "core/Class.hpp"

namespace vexillua {

class BriskoLua {
public:
    static void luaTrace(const std::string& /*text*/, bool /*ignoreCheck*/ = false, bool /*deprecated*/ = false,
                         Or<int, -1> /*color*/ = {}) {}
};

} // namespace vexillua
