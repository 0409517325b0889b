/*
 * Turns lines of text into input, game calls and checks, and moves the game on frame by frame.
 * obey() cuts a line into its first word, which picks a row of the command table, and the rest,
 * which the row's method parses itself. Input commands deliver their events at once and mostly let
 * frames go by afterwards through pass(), where virtual time, the mixer and the application
 * advance together. Commands that read, write or call values resolve them through Path. What goes
 * wrong is thrown to the caller of obey().
 */
#include "robot/Robot.hpp"

#include "backend/CustomFadeTransition.hpp"
#include "backend/Difficulty.hpp"
#include "backend/Highscore.hpp"
#include "backend/Paths.hpp"
#include "backend/Song.hpp"
#include "core/Class.hpp"
#include "core/Files.hpp"
#include "core/Json.hpp"
#include "core/TextTools.hpp"
#include "core/Trace.hpp"
#include "core/Utf16.hpp"
#include "engine/FlxG.hpp"
#include "engine/input/FlxGamepad.hpp"
#include "engine/input/FlxKeyboard.hpp"
#include "engine/ui/FlxButton.hpp"
#include "engine/ui/FlxUICheckBox.hpp"
#include "engine/window/Application.hpp"
#include "platform/Gpu.hpp"
#include "platform/Machine.hpp"
#include "platform/Mixer.hpp"
#include "robot/Path.hpp"
#include "states/LoadingState.hpp"
#include "states/PlayState.hpp"
#include "vexillua/HScript.hpp"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <fmt/format.h>
#include <ostream>
#include <sstream>

using namespace backend;
using platform::InputEvent;
using states::PlayState;

// Both obey() and help() work from this table, so a new command needs a method and a row here. The
// rows appear in the help in this order.
const std::vector<Robot::Command> Robot::commands = {
    {"wait", "SECONDS", &Robot::wait},
    {"frames", "NUMBER", &Robot::frames},
    {"press", "KEY [SECONDS]", &Robot::press},
    {"down", "KEY", &Robot::down},
    {"up", "KEY", &Robot::up},
    {"mouse", "X Y | WORDS ON A WIDGET | state.WIDGET", &Robot::mouse},
    {"click", "[left | middle | right] [the same, or where the pointer is]", &Robot::click},
    {"drag", "[left | middle | right] X Y X Y", &Robot::drag},
    {"wheel", "TURNS", &Robot::wheel},
    {"type", "TEXT", &Robot::type},
    {"fill", "LABEL: TEXT, or state.FIELD: TEXT", &Robot::fill},
    {"pad", "BUTTON [SECONDS] | STICK X Y SECONDS | unplug", &Robot::pad},
    {"song", "NAME [DIFFICULTY]", &Robot::song},
    {"shot", "PICTURE.png", &Robot::shot},
    {"get", "PATH", &Robot::get},
    {"set", "PATH = JSON", &Robot::set},
    {"call", "PATH [JSON, …]", &Robot::call},
    {"expect", "PATH == | != | < | <= | > | >= | ~ JSON", &Robot::expect},
    {"until", "PATH == JSON within SECONDS", &Robot::until},
    {"haxe", "FILE | CODE", &Robot::haxe},
    {"answer", "FILE | FOLDER/ | cancel, for the next file dialog", &Robot::answer},
    {"log", "what the game has written since the last one", &Robot::log},
    {"stats", "milliseconds a frame, memory", &Robot::stats},
};

namespace {
// The first word of a text, and what follows it.
std::pair<std::string, std::string> cut(const std::string& text, char at = ' ') {
    // Only the first separator counts, and both halves are trimmed: `a = "b=c"` cut at '=' gives
    // `a` and `"b=c"`. Without a separator the second half is empty.
    const size_t end = text.find(at);
    if (end == std::string::npos) return {std::string(trim(text)), ""};
    return {std::string(trim(text.substr(0, end))), std::string(trim(text.substr(end + 1)))};
}

std::vector<double> numbers(const std::string& text, size_t count) {
    std::istringstream in(text);
    std::vector<double> found;
    // Reading stops at the first word that is no number. Too few and too many numbers both throw:
    // `1 2` is refused where one is wanted.
    for (double number; in >> number;) found.push_back(number);
    if (found.size() != count) throw Error(fmt::format("{} numbers are wanted, not \"{}\"", count, text));
    return found;
}

double numberOr(const std::string& text, double fallback) { return text.empty() ? fallback : numbers(text, 1)[0]; }

// Objects have no JSON: they show as the name of their class.
std::string printed(const Value& value) {
    return json::print(value.kind() == Kind::Object ? Value(value.type()->name) : value);
}

// JSON can't write an object of the game, so a record such as {"ref": "state.subState"} stands for
// whatever that path leads to. Only the value itself is looked at, not records nested inside it.
Value withReferences(const Value& value) {
    if (value.kind() == Kind::Record && value.has("ref")) return Path(value.get("ref").toString()).get();
    return value;
}

// A path, a relation and a JSON value, parsed once. The path is resolved anew on each found(), so
// `until` can ask the same expectation frame after frame and notice objects that have been
// replaced meanwhile.
struct Expectation {
    std::string path, relation;
    Value wanted;

    explicit Expectation(const std::string& text) {
        std::string rest;
        std::tie(path, rest) = cut(text);
        std::tie(relation, rest) = cut(rest);
        wanted = json::parse(rest);
    }
    Value found() const {
        const Value value = Path(path).get();
        // An object compared with a text is compared by the name of its class, which is also how
        // printed() shows it.
        const bool named = value.kind() == Kind::Object && wanted.isString();
        return named ? Value(value.type()->name) : value;
    }
    bool holds() const {
        const Value value = found();
        if (relation == "==") return same(value, wanted);
        if (relation == "!=") return !same(value, wanted);
        // The remaining relations are for numbers. With anything else on either side the
        // expectation simply doesn't hold, which `expect` reports as a difference.
        if (!value.isNumber() || !wanted.isNumber()) return false;
        const double a = value.asNumber(), b = wanted.asNumber();
        if (relation == "<") return a < b;
        if (relation == "<=") return a <= b;
        if (relation == ">") return a > b;
        if (relation == ">=") return a >= b;
        // Leaves room for rounding: 0.3005 ~ 0.3 holds, since they are 0.0005 apart.
        if (relation == "~") return std::abs(a - b) <= 0.001;
        throw Error("Unknown comparison " + relation);
    }
    std::string difference() const {
        return fmt::format("{} is {}, not {} {}", path, printed(found()), relation, json::print(wanted));
    }

private:
    // Lists and records by what is in them.
    static bool same(const Value& a, const Value& b) {
        return a == b || (a.kind() == b.kind() && a.size() && json::print(a) == json::print(b));
    }
};

// The robot moves the clock and queues dialog answers itself, so it needs a StandInMachine to be
// the current machine. With any other the cast throws std::bad_cast.
platform::StandInMachine& machine() { return dynamic_cast<platform::StandInMachine&>(platform::Machine::current()); }

void deliver(const InputEvent& event) {
    Application::current->receive(event);
    platform::mixer().commit();
}

// The mouse button that a line may begin with, and what follows it.
std::pair<int, std::string> buttonAndRest(const std::string& text) {
    const auto [word, rest] = cut(text);
    const int button = word == "left" ? 0 : word == "middle" ? 1 : word == "right" ? 2 : -1;
    // Without a button word the text is left whole and the button is the left one: `10 20` gives 0
    // and `10 20`, while `right` gives 2 and nothing, which click() takes as the place where the
    // pointer is.
    return button < 0 ? std::pair(0, text) : std::pair(button, rest);
}

// 0 for a character that no key types alone.
int keyTyping(char32_t character) {
    static const std::map<int, int> codes = {
#define KEY(name, code, key) {key, code},
        FOR_EACH_KEY(KEY)
#undef KEY
    };
    // Letters are looked up in lower case, so `A` uses the key of `a` and no shift goes down; the
    // capital itself arrives with the Text event. From 128 on the character isn't looked up as
    // itself.
    const auto found = codes.find(character < 128 ? std::tolower(int(character)) : -1);
    return found == codes.end() ? 0 : found->second;
}

bool isPath(const std::string& text) { return text.starts_with("state."); }

using Place = std::pair<double, double>;
// A point a little inside the top left corner: a widget at 100, 50 is clicked at 105, 58.
Place inside(const Value& widget) { return {widget.get("x").to<double>() + 5, widget.get("y").to<double>() + 8}; }

// Where somebody clicks who reads these words: on the button or box that bears them, or on what they stand above.
std::optional<Place> placeOf(const std::string& words, const List<Value>& members) {
    for (const Value& member : members) {
        const auto shown = member.to<Ref<FlxBasic>>();
        // A hidden member is skipped together with all that it contains, so words that nobody can
        // see are never clicked.
        if (!shown || !shown->exists || !shown->visible) continue;
        const auto button = shown.as<FlxButton>();
        const auto box = shown.as<FlxUICheckBox>();
        if ((button && button->label->text == words) || (box && *box->label->text == words)) return inside(member);
        // A plain text is taken for a caption, and the click goes 25 below its top, to what it
        // stands above: a label at 100, 50 gives 105, 75.
        if (const auto label = shown.as<FlxText>(); label && label->text == words)
            return Place(label->x + 5, label->y + 25);
        // Groups are searched depth first, and the first match in the order of the members wins. A
        // member without a list of its own counts as an empty group.
        if (const auto place = placeOf(words, member.get("members").or_(List<Value>()))) return place;
    }
    return {};
}

// By two numbers, by the path of a widget or by words.
Place placeOnScreen(const std::string& text) {
    // Whatever begins with a digit is read as two numbers, so a widget whose words begin with one
    // has to be named by its path.
    if (std::isdigit(text[0])) {
        const auto place = numbers(text, 2);
        return {place[0], place[1]};
    }
    if (isPath(text)) return inside(Path(text).get());
    std::optional<Place> place;
    // Goes from the state down through its nested substates. A later find replaces an earlier one,
    // so that when the same words stand on several screens the innermost one gets the click.
    for (Ref<FlxState> screen = FlxG::state; screen; screen = *screen->subState)
        if (const auto found = placeOf(text, Value(screen).get("members").to<List<Value>>())) place = found;
    if (!place) throw Error("Nothing shows " + text);
    return *place;
}

int keyCode(const std::string& name) {
    const int code = FlxKey::fromString(name);
    if (code < 0) throw Error("No key is called " + name);
    return code;
}
} // namespace

Robot::Robot(Options newOptions, std::ostream& out)
    : options(std::move(newOptions))
    , out(out) {}

Robot::~Robot() {
    // haxe() clears away scripts only when it runs again, so those still listed are destroyed
    // here.
    for (const auto& [script, screen] : scripts) script->destroy();
}

void Robot::obey(const std::string& line) {
    const auto [name, rest] = cut(line);
    if (name.empty() || name.starts_with('#')) return;
    const auto command = std::ranges::find(commands, name, &Command::name);
    if (command == commands.end()) throw Error("Unknown command " + name);
    (this->*command->obey)(rest);
}

std::string Robot::help() {
    std::string text;
    for (const Command& command : commands) text += fmt::format("  {:<8}{}\n", command.name, command.arguments);
    return text;
}

void Robot::pass(int frames) {
    // Each frame lasts 1 / fps of virtual time, however long it really takes. The clock and the
    // mixer move first, so that the frame already runs at its new time. The steady clock is only
    // for `stats`.
    const double elapsed = 1 / options.fps;
    for (int i = 0; i < frames; ++i) {
        const auto begin = std::chrono::steady_clock::now();
        machine().time += elapsed;
        platform::mixer().advance(elapsed);
        Application::current->frame(elapsed, options.draw);
        frameTimes.push_back(
            std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - begin).count());
    }
}

void Robot::passSeconds(double seconds) {
    // The part below a frame is kept for the next wait. At 60 fps, 0.025 s is 1.5 frames: one
    // passes and 0.5 is owed, and the same wait again makes 2.0 and passes two. The small addition
    // keeps a sum such as 5.9999999999 from losing a frame to rounding.
    owed += seconds * options.fps;
    const int whole = int(owed + 1e-6);
    owed -= whole;
    pass(whole);
}

void Robot::wait(const std::string& rest) { passSeconds(numbers(rest, 1)[0]); }

void Robot::frames(const std::string& rest) { pass(int(numbers(rest, 1)[0])); }

void Robot::hold(InputEvent downEvent, InputEvent upEvent, double seconds) {
    deliver(downEvent);
    // At least one frame is wanted between the two events when no time is given; otherwise the
    // game would get down and up without a frame in which the key is held.
    if (seconds > 0) passSeconds(seconds);
    else pass(1);
    deliver(upEvent);
    pass(1);
}

void Robot::press(const std::string& rest) {
    const auto [name, time] = cut(rest);
    const int code = keyCode(name);
    hold({.kind = InputEvent::Kind::KeyDown, .code = code}, {.kind = InputEvent::Kind::KeyUp, .code = code},
         numberOr(time, 0));
}

// No frame passes here, and the key stays down until `up`. That is how keys are combined, as
// fill() does with CONTROL and A.
void Robot::down(const std::string& rest) { deliver({.kind = InputEvent::Kind::KeyDown, .code = keyCode(rest)}); }

void Robot::up(const std::string& rest) { deliver({.kind = InputEvent::Kind::KeyUp, .code = keyCode(rest)}); }

InputEvent Robot::pointer(InputEvent::Kind kind, int button) const {
    // The pointer is remembered in the game's coordinates, while events carry those of the window,
    // so it is converted anew for every event.
    const auto [x, y] = Application::current->toWindow(pointerX, pointerY);
    return {.kind = kind, .code = button, .x = x, .y = y};
}

void Robot::moveTo(double x, double y) {
    // The fields must be set before the event is made, since pointer() reads them.
    pointerX = x;
    pointerY = y;
    deliver(pointer(InputEvent::Kind::PointerMove));
}

void Robot::mouse(const std::string& rest) {
    const auto [x, y] = placeOnScreen(rest);
    moveTo(x, y);
}

void Robot::click(const std::string& rest) {
    const auto [button, place] = buttonAndRest(rest);
    if (!place.empty()) mouse(place);
    hold(pointer(InputEvent::Kind::PointerDown, button), pointer(InputEvent::Kind::PointerUp, button), 0);
}

void Robot::drag(const std::string& rest) {
    const auto [button, places] = buttonAndRest(rest);
    const auto way = numbers(places, 4);
    // The pointer makes its way in eight steps with a frame after each, so that the game sees it
    // move and not jump. From 0 to 80 it stops at 10, 20 and so on up to 80; the start was already
    // delivered before the button went down.
    constexpr int steps = 8;
    moveTo(way[0], way[1]);
    deliver(pointer(InputEvent::Kind::PointerDown, button));
    pass(1);
    for (int i = 1; i <= steps; ++i) {
        moveTo(std::lerp(way[0], way[2], double(i) / steps), std::lerp(way[1], way[3], double(i) / steps));
        pass(1);
    }
    deliver(pointer(InputEvent::Kind::PointerUp, button));
    pass(1);
}

void Robot::wheel(const std::string& rest) {
    deliver({.kind = InputEvent::Kind::Wheel, .y = numbers(rest, 1)[0]});
    pass(1);
}

// As hands do: each character's key goes down, the text arrives, and the key comes up a frame later.
void Robot::type(const std::string& rest) {
    for (std::string_view left = rest; !left.empty();) {
        // take() moves `left` past one character, so what `left` has lost since `before` is that
        // character's own bytes.
        const std::string_view before = left;
        const int code = keyTyping(Utf16::take(left));
        const std::string character(before.substr(0, before.size() - left.size()));
        if (code) deliver({.kind = InputEvent::Kind::KeyDown, .code = code});
        deliver({.kind = InputEvent::Kind::Text, .text = character});
        pass(1);
        if (code) deliver({.kind = InputEvent::Kind::KeyUp, .code = code});
    }
    // The last key came up after its frame, so one more is needed for the game to notice.
    pass(1);
}

void Robot::fill(const std::string& rest) {
    const auto [label, text] = cut(rest, ':');
    // cut() has removed the colon, but on the screen it belongs to the label, so it is put back
    // before the words are searched: `Name: Bob` looks for `Name:`. A path is used as it is.
    // CONTROL and A then select the old text, which the typing replaces.
    click(isPath(label) ? label : label + ":");
    down("CONTROL");
    press("A");
    up("CONTROL");
    type(text);
}

void Robot::pad(const std::string& rest) {
    const auto [name, how] = cut(rest);
    if (name == "unplug") {
        padAdded = false;
        deliver({.kind = InputEvent::Kind::PadRemoved});
        return pass(1);
    }
    const int code = FlxGamepadInputID::fromString(name);
    if (code < 0) throw Error("No button is called " + name);
    // The pad is plugged in by the first line that uses it, with a frame in which the game can
    // notice it before any button arrives. `unplug` clears the flag, so the next use plugs it in
    // again.
    if (!std::exchange(padAdded, true)) {
        deliver({.kind = InputEvent::Kind::PadAdded, .text = "XINPUT"});
        pass(1);
    }
    // A stick needs all three numbers, X, Y and SECONDS, whereas the time of a button may be left
    // out.
    if (code == FlxGamepadInputID::LEFT_ANALOG_STICK || code == FlxGamepadInputID::RIGHT_ANALOG_STICK) {
        const auto stick = numbers(how, 3);
        return hold({.kind = InputEvent::Kind::PadAxis, .code = code, .x = stick[0], .y = stick[1]},
                    {.kind = InputEvent::Kind::PadAxis, .code = code}, stick[2]);
    }
    hold({.kind = InputEvent::Kind::PadDown, .code = code}, {.kind = InputEvent::Kind::PadUp, .code = code},
         numberOr(how, 0));
}

namespace {
// Expects `wanted` in lower case already and gives -1 when the current list doesn't have it.
int difficultyCalled(const std::string& wanted) {
    for (size_t i = 0; i < Difficulty::list.size(); ++i)
        if (toLower(Difficulty::list[i]) == wanted) return int(i);
    return -1;
}

// `song` must already be in the form that formatToSongPath gives, since only the week's side is
// converted here.
bool holds(const WeekData& week, const std::string& song) {
    for (const List<Value>& one : week.songs)
        if (Paths::formatToSongPath(one[0].toString()) == song) return true;
    return false;
}

// The week that holds a song says which mod is on and which difficulties there are. Several may hold it.
bool chooseWeekOf(const std::string& song, const std::string& difficulty, bool storyMode) {
    PlayState::isStoryMode = storyMode;
    WeekData::reloadWeekFiles(storyMode);
    for (size_t i = 0; i < WeekData::weeksList.size(); ++i) {
        const auto week = WeekData::weeksLoaded.get(WeekData::weeksList[i]);
        if (!holds(*week, song)) continue;
        // The week's difficulties have to be loaded before they can be searched. A week that holds
        // the song but lacks the difficulty is passed over, though what it has set stays in place
        // until another week replaces it.
        PlayState::storyWeek = int(i);
        WeekData::setDirectoryFromWeek(week);
        Difficulty::loadFromWeek(week);
        if (difficultyCalled(difficulty) >= 0) return true;
    }
    return false;
}
} // namespace

void Robot::song(const std::string& rest) {
    constexpr double longest = 10;
    // One allowance of frames for both loops, 600 at 60 fps. If a fade takes 50 of them, 550 are
    // left for the song to load.
    int left = int(longest * options.fps);
    do { // the game may be on its way to another screen, which chooses a mod of its own
        pass(1);
    } while (--left > 0 && (*FlxG::state->subState).as<CustomFadeTransition>());

    const auto [name, difficulty] = cut(rest);
    const std::string song = Paths::formatToSongPath(name);
    const std::string wanted = toLower(difficulty.empty() ? Difficulty::defaultDifficulty : difficulty);
    // When no week holds the song, this list is the one in which the difficulty is looked up.
    Difficulty::resetList();
    if (!chooseWeekOf(song, wanted, false)) chooseWeekOf(song, wanted, true); // hidden from freeplay
    // The search may have left story mode on, but the song is played on its own.
    PlayState::isStoryMode = false;
    const int index = PlayState::storyDifficulty = difficultyCalled(wanted);
    if (index < 0) throw Error("There is no difficulty " + wanted);

    PlayState::SONG = Song::loadChart(name, index);
    const auto screen = make<PlayState>();
    states::LoadingState::loadAndSwitchState(screen);
    // Loading may take several frames and show other screens, so it waits for this very screen and
    // not for any PlayState.
    for (; *FlxG::state != screen; --left) {
        if (left <= 0) throw Error("The song doesn't start");
        pass(1);
    }
}

// Its functions live as long as the screen it was run on: timers and hooks may still call them.
void Robot::haxe(const std::string& rest) {
    std::erase_if(scripts, [](const auto& script) {
        const bool over = script.second != *FlxG::state;
        if (over) script.first->destroy();
        return over;
    });
    const auto script = make<vexillua::HScript>();
    // Listed before it runs, so that a script that throws is still destroyed later.
    scripts.emplace_back(script, *FlxG::state);
    // The text is tried as the name of a file first; if nothing can be read there, it is the code
    // itself.
    const std::string code = files::read(pathOf(rest)).value_or(rest);
    const auto begin = std::chrono::steady_clock::now();
    script->doString(code);
    const std::chrono::duration<double> seconds = std::chrono::steady_clock::now() - begin;
    if (const auto error = script->parsingException) throw Error(error->message);
    // The value, a tab, and the real seconds that the script took, not virtual ones.
    out << printed(script->returnValue) << '\t' << fmt::format("{:.6f}", seconds.count()) << std::endl;
}

void Robot::answer(const std::string& rest) { machine().answers.push_back(rest == "cancel" ? "" : pathOf(rest)); }

std::string Robot::pathOf(const std::string& name) const {
    // Relative names belong to the folder from the options and not to the working directory, which
    // main.cpp moves to the folder of the game.
    return name.starts_with('/') ? name : options.folder + "/" + name;
}

void Robot::shot(const std::string& rest) {
    // Draws once more by itself, so a picture can be taken even when the frames aren't drawn. No
    // time passes.
    Application::current->draw();
    platform::Gpu::current()->read().savePng(pathOf(rest));
}

void Robot::get(const std::string& rest) { out << printed(Path(rest).get()) << std::endl; }

void Robot::set(const std::string& rest) {
    const auto [path, text] = cut(rest, '=');
    Path(path).set(withReferences(json::parse(text)));
}

void Robot::call(const std::string& rest) {
    const auto [path, text] = cut(rest);
    std::vector<Value> arguments;
    // The arguments come as one JSON list, such as [1, {"ref": "state"}], and references are
    // resolved for each. Without a list the call has no arguments.
    if (!text.empty())
        for (const Value& argument : json::parse(text).to<List<Value>>()) arguments.push_back(withReferences(argument));
    out << printed(Path(path).call(arguments)) << std::endl;
}

void Robot::expect(const std::string& rest) {
    const Expectation expectation(rest);
    if (!expectation.holds()) throw Error(expectation.difference());
}

void Robot::until(const std::string& rest) {
    // The last ` within ` counts, so the wanted text may contain the word too. Its length with
    // both spaces is the 8 below.
    const size_t within = rest.rfind(" within ");
    if (within == std::string::npos) throw Error("until … within SECONDS");
    const Expectation expectation(rest.substr(0, within));
    const double seconds = numbers(rest.substr(within + 8), 1)[0];
    const auto holds = [&] {
        try {
            return expectation.holds();
        } catch (const Error&) { return false; } // what it asks for isn't there yet
    };
    // Checks before the first frame, so what holds already costs no time. 0.5 s at 60 fps allows
    // 30 frames. At the end difference() resolves the path outside the try, so one that still
    // leads nowhere reports its own error.
    for (int left = int(seconds * options.fps); !holds(); --left) {
        if (left <= 0) throw Error(expectation.difference());
        pass(1);
    }
}

void Robot::log(const std::string&) {
    for (const std::string& line : takeLog()) out << line << '\n';
    out << std::flush;
}

void Robot::stats(const std::string&) {
    // Takes the times away, so the next `stats` covers only the frames after this one.
    std::vector<double> times = std::exchange(frameTimes, {});
    std::ranges::sort(times);
    // The share is turned into an index, rounded down: of 11 sorted times the median is index 5,
    // and 99 % is 9.9, so index 9. Without frames both are 0.
    const auto at = [&](double share) { return times.empty() ? 0 : times[size_t(share * double(times.size() - 1))]; };
    out << fmt::format("median {:.3f} ms, 99 % {:.3f} ms, memory {:.1f} MB", at(0.5), at(0.99),
                       double(platform::Machine::memory()) / 1e6)
        << std::endl;
}
