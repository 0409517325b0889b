#pragma once

#include "interpreter/SScript.hpp"

namespace vexillua {

// A running script in the Haxe syntax.
class HScript : public tea::SScript {
public:
    void construct(const Value& parent = {}, const std::string& file = "");

    std::string origin; // the path it was started with
};

} // namespace vexillua
