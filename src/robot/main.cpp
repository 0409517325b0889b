/*
 * Plays a script against the game in an off-screen window and in a folder of its own. main() first
 * puts the real standard output aside for the robot, then prints a guide or lets parse() read the
 * options for play(). play() opens the script, enters the Scratch folder, installs the
 * StandInMachine and leaves the loop over the lines in Application::loop before it starts the
 * application. That order matters, because the script and the files it names are relative to the
 * folder the program was started in. Wrong options and failures before the loop end with 2, a
 * failing line with 1 from the loop.
 */
#include "Main.hpp"
#include "engine/screens/FlxGame.hpp"
#include "platform/Machine.hpp"
#include "robot/Robot.hpp"
#include "vexillua/Guide.hpp"

#include <ext/stdio_filebuf.h>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <unistd.h>

namespace fs = std::filesystem;

namespace {
// Ends with a colon because main() prints Robot::help() right after it.
constexpr const char* usage =
    R"(robot [OPTIONS] SCRIPT     plays the game line by line, - reads the lines from standard input
  --fps N       frames a second (60)
  --seed N      of all chance (1)
  --home DIR    for saves, the mods list and crash reports (a new folder, removed at the end)
  --mods DIR    the mods to play with (none)
  --size WxH    of the window (1280x720)
  --no-draw     draw only for `shot`
robot --guide              prints docs/scripting.md
robot --classes SOURCES    prints docs/classes.md, with the names of arguments from src/

One of these a line. PATH is state.FIELD, state.subState.FIELD or package.Class.FIELD:
)";

struct Choices {
    std::string script, home, mods, size = "1280x720";
    double fps = 60;
    unsigned seed = 1;
    bool draw = true;
};

Choices parse(int count, char** arguments) {
    Choices choices;
    for (int i = 1; i < count; ++i) {
        const std::string argument = arguments[i];
        // Steps past the value, so that the outer loop doesn't read it as an option.
        const auto next = [&]() -> std::string {
            if (++i == count) throw std::invalid_argument(argument + " wants a value");
            return arguments[i];
        };
        // Folders are made absolute at once, because Scratch changes the working directory before
        // they are used. A single `-` doesn't begin with `--` and so counts as the script.
        if (argument == "--fps") choices.fps = std::stod(next());
        else if (argument == "--seed") choices.seed = unsigned(std::stoul(next()));
        else if (argument == "--home") choices.home = fs::absolute(next());
        else if (argument == "--mods") choices.mods = fs::absolute(next());
        else if (argument == "--size") choices.size = next();
        else if (argument == "--no-draw") choices.draw = false;
        else if (argument.starts_with("--")) throw std::invalid_argument("unknown option " + argument);
        else choices.script = argument;
    }
    if (choices.script.empty()) throw std::invalid_argument("no script");
    return choices;
}

// The folder in which the game runs, with its content linked into it.
class Scratch {
public:
    explicit Scratch(const Choices& choices)
        : temporary(choices.home.empty())
        , path(choices.home) {
        if (temporary) {
            std::string name = (fs::temp_directory_path() / "tempovia-XXXXXX").string();
            // mkdtemp writes the name it has chosen over the X's, hence the writable buffer.
            if (!mkdtemp(name.data())) throw std::runtime_error("No folder can be made in " + name);
            path = name;
        }
        fs::create_directories(path);
        // The assets are looked for beside the program itself, wherever it was started from.
        const fs::path game = fs::read_symlink("/proc/self/exe").parent_path();
        link("assets", game / "assets");
        if (!choices.mods.empty()) link("mods", choices.mods);
        fs::current_path(path);
    }
    ~Scratch() {
        std::error_code ignored;
        // Leaves the folder before removing it. The links in it are removed without touching what
        // they point to, and errors are swallowed because a destructor must not throw.
        fs::current_path("/", ignored);
        if (temporary) fs::remove_all(path, ignored);
    }

private:
    void link(const char* name, const fs::path& target) const {
        // A folder given with --home may still have the link of an earlier run, which would make
        // the new one fail. A real folder with something in it is not removed: that throws.
        fs::remove(path / name);
        fs::create_directory_symlink(target, path / name);
    }
    bool temporary;
    fs::path path;
};

int play(const Choices& choices, std::ostream& out) {
    // Must be read before Scratch moves the working directory.
    const std::string folder = fs::current_path();
    std::ifstream file;
    if (choices.script != "-") {
        file.open(choices.script);
        if (!file) throw std::runtime_error(choices.script + " can't be read");
    }
    std::istream& script = choices.script == "-" ? std::cin : file;

    const Scratch scratch(choices);
    auto machine = std::make_unique<platform::StandInMachine>();
    machine->seed = choices.seed;
    machine->folder = fs::current_path() / "saves";
    platform::Machine::replace(std::move(machine));
    Application::offscreen = true;

    int code = 0;
    Application::loop = [&] {
        // Lives only as long as the loop, so its scripts are destroyed before the loop returns.
        Robot robot({.fps = choices.fps, .draw = choices.draw, .folder = folder}, out);
        std::string line;
        // Blank lines and comments are counted too, so that the number in a message fits the
        // script. The first failing line sets `code` and ends the loop.
        for (int number = 1; code == 0 && std::getline(script, line); ++number) try {
                robot.obey(line);
            } catch (const std::exception& error) {
                std::cerr << choices.script << ":" << number << ": " << line << ": " << error.what() << std::endl;
                code = 1;
            }
        return code;
    };
    const size_t cross = choices.size.find('x');
    std::vector<std::string> arguments = {"tempovia", "--window-width=" + choices.size.substr(0, cross),
                                          "--window-height=" + choices.size.substr(cross + 1)};
    // These point into the strings of `arguments`, which must not change or grow from here on.
    std::vector<char*> pointers;
    for (std::string& argument : arguments) pointers.push_back(argument.data());
    return ApplicationMain::run(int(pointers.size()), pointers.data());
}
} // namespace

int main(int count, char** arguments) {
    // What the game prints goes to standard error; standard output is the robot's own.
    __gnu_cxx::stdio_filebuf<char> own(dup(STDOUT_FILENO), std::ios::out);
    std::ostream out(&own);
    dup2(STDERR_FILENO, STDOUT_FILENO);
    try {
        const std::string wanted = count > 1 ? arguments[1] : "";
        if (wanted == "--guide") return out << vexillua::scriptingGuide() << std::flush, 0;
        // Without SOURCES this falls through to parse(), which refuses `--classes` as an unknown
        // option.
        if (wanted == "--classes" && count > 2) return out << vexillua::classGuide(arguments[2]) << std::flush, 0;
        return play(parse(count, arguments), out);
    } catch (const std::invalid_argument& error) {
        std::cerr << error.what() << "\n" << usage << Robot::help();
    } catch (const std::exception& error) { std::cerr << error.what() << std::endl; }
    // Reached only after an exception; wrong arguments have printed the usage as well.
    return 2;
}
