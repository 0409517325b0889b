#pragma once

#include "interpreter/SScript.hpp"
#include "vexillua/Callbacks.hpp"

namespace vexillua {

// A running script in the Haxe syntax.
class HScript : public tea::SScript {
public:
    void construct(const Value& parent = {}, const std::string& file = "");

    static Callbacks implement(); // by which Lua scripts run such code

    std::string origin; // the path it was started with
};

} // namespace vexillua
