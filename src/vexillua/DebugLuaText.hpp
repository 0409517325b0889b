#pragma once

#include "engine/text/FlxText.hpp"

namespace vexillua {

// A line of the log that scripts write onto the screen: light letters on a plate. It fades in its last second.
class DebugLuaText : public FlxText {
public:
    void construct();
    void update(double elapsed) override;

    void show(const std::string& newMessage, int color);
    // Whether it says the same already, and now how often.
    bool repeats(const std::string& other);

    double disableTime = 6;

protected:
    void drawOn(FlxCamera& camera) override;

private:
    void write(const std::string& line);
    std::string message;
    int count = 1;
};

} // namespace vexillua
