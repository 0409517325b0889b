#pragma once

struct lua_State;

namespace vexillua {

// search(text, pattern, from, anchored, plain): the first and the last place that match, then the captures; nil when
// there is no match. It finds what Lua's own functions find, but can be stopped: on some patterns they go on for years.
int searchPattern(lua_State* lua);

} // namespace vexillua
