#pragma once

#include "core/Value.hpp"

namespace vexillua {

// What both script hosts share.
class LuaUtils {
public:
    // What a hook returns to say how to go on.
    static inline const Value Function_Stop = "##VEXILLUA_FUNCTIONSTOP";
    static inline const Value Function_Continue = "##VEXILLUA_FUNCTIONCONTINUE";
    static inline const Value Function_StopLua = "##VEXILLUA_FUNCTIONSTOPLUA";
    static inline const Value Function_StopHScript = "##VEXILLUA_FUNCTIONSTOPHSCRIPT";
    static inline const Value Function_StopAll = "##VEXILLUA_FUNCTIONSTOPALL";
};

} // namespace vexillua
