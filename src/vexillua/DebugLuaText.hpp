#pragma once

#include "engine/text/FlxText.hpp"

namespace vexillua {

// A line of the log that scripts write onto the screen. It fades in its last second.
class DebugLuaText : public FlxText {
public:
    void construct();
    void update(double elapsed) override;

    double disableTime = 6;
};

} // namespace vexillua
