#pragma once

#include "engine/objects/FlxBackdrop.hpp"

namespace options {

// Faint squares that wander behind a page.
class MovingGrid : public FlxBackdrop {
public:
    void construct();
};

} // namespace options
