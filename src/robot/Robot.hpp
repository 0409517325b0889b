#pragma once

#include "core/Value.hpp"
#include "platform/Input.hpp"

#include <iosfwd>
#include <vector>

class FlxState;
namespace vexillua {
class HScript;
}

// Plays the game line by line, in virtual time. What it prints goes to `out`.
class Robot {
public:
    struct Options {
        double fps = 60;
        bool draw = true;
        std::string folder; // of the paths in its lines
    };
    Robot(Options options, std::ostream& out);
    ~Robot();

    // Throws when the line is wrong, when an expectation doesn't hold and when the game does.
    void obey(const std::string& line);
    static std::string help(); // all lines that there are

private:
    struct Command {
        std::string name, arguments;
        void (Robot::*obey)(const std::string& rest);
    };
    static const std::vector<Command> commands;

    void wait(const std::string& rest);
    void frames(const std::string& rest);
    void press(const std::string& rest);
    void down(const std::string& rest);
    void up(const std::string& rest);
    void mouse(const std::string& rest);
    void click(const std::string& rest);
    void drag(const std::string& rest);
    void wheel(const std::string& rest);
    void type(const std::string& rest);
    void fill(const std::string& rest); // replaces what the field holds
    void pad(const std::string& rest);
    void song(const std::string& rest);
    void shot(const std::string& rest);
    void get(const std::string& rest);
    void set(const std::string& rest);
    void call(const std::string& rest);
    void expect(const std::string& rest);
    void until(const std::string& rest);
    void haxe(const std::string& rest);
    void answer(const std::string& rest);
    void log(const std::string& rest);
    void stats(const std::string& rest);

    void pass(int frames);
    void passSeconds(double seconds);
    // Down and up again. Without a time it is down for one frame, and one frame follows.
    void hold(platform::InputEvent down, platform::InputEvent up, double seconds);
    void moveTo(double x, double y);
    // What the pointer does where it is.
    platform::InputEvent pointer(platform::InputEvent::Kind kind, int button = 0) const;
    std::string pathOf(const std::string& name) const;

    Options options;
    std::ostream& out;
    double owed = 0; // time below a frame that `wait` has left over
    double pointerX = 0, pointerY = 0;
    bool padAdded = false;
    std::vector<double> frameTimes;                                        // real ms, since the last `stats`
    std::vector<std::pair<Ref<vexillua::HScript>, Ref<FlxState>>> scripts; // and the screens they were run on
};
