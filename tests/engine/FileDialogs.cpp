/*
 * Checks how a file is asked for and written, through the desktop's own dialog or the game's
 * browser. Helper puts shell scripts in place of zenity and kdialog, and answerOf waits for their
 * result. In the FileReference cases the machine's prepared answer, or keys sent to the browser,
 * stand for the user. Events come in a later pass, so they are compared after player.pass, in
 * order of arrival.
 */
#include "SoundFolder.hpp"
#include "core/TextTools.hpp"
#include "engine/ui/FileBrowser.hpp"
#include "engine/window/FileReference.hpp"
#include "platform/FileDialog.hpp"
#include "states/Editor.hpp"

#include <thread>

using State = platform::FileDialog::State;

namespace {
// Puts a program of that name before all others.
class Helper {
public:
    // The script writes one argument per line to asked in the working directory and then runs
    // code, whose output and exit status are the answer. A test folder must be current already,
    // since bin is made there.
    Helper(const char* name, const std::string& code) {
        const std::string folder = std::filesystem::current_path() / "bin";
        files::write(folder + "/" + name, "#!/bin/sh\nprintf '%s\\n' \"$@\" > asked\n" + code);
        std::filesystem::permissions(folder + "/" + name, std::filesystem::perms::owner_all);
        setenv("PATH", (folder + ":" + path).c_str(), 1);
    }
    ~Helper() { setenv("PATH", path.c_str(), 1); }

private:
    // Set before the constructor's body changes PATH, so that the destructor can put the old value
    // back. PATH must exist, as a string can't be made from null.
    const std::string path = std::getenv("PATH");
};

// Polls up to 500 times, 10 ms apart, so a dialog that never answers fails after some five seconds
// instead of hanging the run.
State answerOf(platform::FileDialog& dialog) {
    for (int i = 0; i < 500; ++i) {
        if (const State state = dialog.look(); state != State::Open) return state;
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    return State::Open;
}

// Each argument ends in a bar, so one that was split or left out shows; with no file the result is
// empty.
std::string asked() { return replaceAll(files::read("asked").value_or(""), "\n", "|"); }

// Notes which events a file sends.
struct Events {
    // The listeners hold this, so an Events must stay where it is while its file can still send.
    explicit Events(const Ref<FileReference>& file) {
        for (const char* type : {"select", "cancel", "ioError"})
            file->addEventListener(type, [this](const Ref<Event>& event) { heard += event->type + " "; });
    }
    std::string heard;
};
} // namespace

TEST_CASE("The desktop's own dialog asks for a file") {
    const TestFolder folder;
    // The name holds leading dashes, spaces, a quote and a command; it must arrive as one
    // argument, unchanged, with the folder before it.
    const platform::FileQuestion save{.saves = true, .folder = "/f", .name = "--x $(rm) '.json"},
        open{.folder = "/f", .kind = "JSON", .extension = "json"};
    const struct {
        const char* program;
        const platform::FileQuestion& question;
        const char *code, *arguments;
        State state;
        const char* path;
    } cases[] = {
        {"zenity", save, "echo '/a b/c.json'",
         "--file-selection|--filename=/f/--x $(rm) '.json|--save|--confirm-overwrite|", State::Chosen, "/a b/c.json"},
        {"zenity", open, "exit 1", "--file-selection|--filename=/f/|--file-filter=JSON | *.json|", State::Cancelled,
         ""},
        {"kdialog", save, "echo /c", "--getsavefilename|/f/--x $(rm) '.json|", State::Chosen, "/c"},
        {"kdialog", open, "exit 254", "--getopenfilename|/f/|JSON (*.json)|", State::Broken, ""},
    };
    for (const auto& [program, question, code, arguments, state, path] : cases) {
        CAPTURE(arguments);
        const Helper helper(program, code);
        // kdialog is tried under KDE and zenity under GNOME, told apart by the program's first
        // letter.
        setenv("XDG_CURRENT_DESKTOP", program[0] == 'k' ? "KDE" : "GNOME", 1);
        const auto dialog = platform::desktopDialog(question);
        REQUIRE(dialog);
        CHECK(answerOf(*dialog) == state);
        CHECK(dialog->path == path);
        CHECK(asked() == arguments);
    }
    unsetenv("XDG_CURRENT_DESKTOP");
}

TEST_CASE("A file is written before anybody hears of it") {
    Editor player;
    const auto save = [&](const char* answer, const char* name = "x.json") {
        player.machine->answers = {answer};
        const auto file = make<FileReference>();
        Events events(file);
        file->save("text", name);
        CHECK(events.heard.empty());
        player.pass(1 / 60.0);
        file->destroy();
        return events.heard + (*file->name).value_or("-");
    };
    const std::string here = std::filesystem::current_path();
    // Of a proposed name with folders only x.json is used, and the missing folder new is made.
    CHECK(save((here + "/new/").c_str(), "../../week/x.json") == "select x.json");
    CHECK(files::read("new/x.json") == "text");
    // An empty answer means cancelled, and name stays null, which the lambda shows as a dash.
    CHECK(save("") == "cancel -");
    CHECK(save("/proc/none/x.json") == "ioError -");
}

TEST_CASE("A name that was typed without its ending gets it, and replaces no file unasked") {
    Editor player({{"there.json", "old"}});
    player.enter<states::MainMenuState>();
    const std::string here = std::filesystem::current_path();
    const auto file = make<FileReference>();
    Events events(file);
    const auto save = [&](const std::string& typed) {
        player.machine->answers = {here + "/" + typed};
        file->save("new", "proposed.json");
        player.pass(1 / 60.0);
    };
    // The .2 doesn't count as the ending, so .json is added; LOUD.JSON has it already, whatever
    // the case.
    save("v1.2");
    CHECK(files::read("v1.2.json") == "new");
    save("LOUD.JSON");
    CHECK(files::read("LOUD.JSON") == "new");
    // This becomes there.json, which exists, so no event comes before the question is answered.
    // The first ESCAPE leaves the question, the second the browser.
    save("there");
    CHECK(events.heard == "select select ");
    player.press({FlxKey::ESCAPE});
    player.press({FlxKey::ESCAPE});
    CHECK(events.heard == "select select cancel ");
    CHECK(files::read("there.json") == "old");
    save("there");
    player.press({FlxKey::ENTER});
    player.pass(1 / 60.0);
    CHECK(files::read("there.json") == "new");

    file->save("never", "x.json");
    REQUIRE(FileBrowser::current);
    FileReference::closeAll(); // the game ends, whoever still holds the file
    CHECK(!FileBrowser::current);
}

TEST_CASE("A folder is there while the desktop asks, and stays when a file came into it") {
    const TestFolder folder;
    const Helper helper("zenity", "exit 1");
    const std::string weeks = std::filesystem::current_path() / "mods/new/weeks";
    // The pass without a file comes first, since the other leaves mods behind. With nothing saved,
    // even the parents made for the dialog go again.
    for (const bool saves : {false, true}) {
        auto dialog = platform::desktopDialog({.saves = true, .folder = weeks, .name = "a.json"});
        CHECK(files::isFolder(weeks));
        if (saves) files::write(weeks + "/a.json", "{}");
        dialog = nullptr;
        CHECK(files::isFolder("mods") == saves);
    }
    CHECK(files::isFile(weeks + "/a.json"));
}

TEST_CASE("Without a desktop's dialog there is our own") {
    Editor player({{"mods/a/weeks/one.json", "1"}, {"mods/a/weeks/two.json", "2"}, {"mods/a/weeks/three.txt", ""}});
    const auto screen = player.enter<states::MainMenuState>();
    player.pass(1);
    const auto file = make<FileReference>();
    Events events(file);
    file->save("new", "one.json");
    const auto browser = FileBrowser::current;
    REQUIRE(browser);
    player.pass(1 / 60.0);

    const int chosen = states::MainMenuState::curSelected;
    player.press({FlxKey::DOWN}); // the folder "a"
    player.press({FlxKey::ENTER});
    player.press({FlxKey::DOWN});
    player.press({FlxKey::ENTER});                       // "weeks"
    CHECK(states::MainMenuState::curSelected == chosen); // the screen saw none of these
    player.press({FlxKey::ENTER});
    CHECK(events.heard.empty()); // it asks before it replaces
    player.press({FlxKey::ESCAPE});
    CHECK(FileBrowser::current == browser);
    // The first ENTER brings the question back, the second confirms it.
    player.press({FlxKey::ENTER});
    player.press({FlxKey::ENTER});
    player.pass(1 / 60.0);
    CHECK(events.heard == "select ");
    CHECK(files::read("mods/a/weeks/one.json") == "new");
    CHECK(player.now<states::MainMenuState>() == screen); // ENTER opened nothing
    CHECK(!FileBrowser::current);

    file->browse({make<FileFilter>("JSON", "json")}); // where the last file was
    player.pass(1 / 60.0);
    player.type("two.json");
    player.press({FlxKey::ENTER});
    player.pass(1 / 60.0);
    CHECK(events.heard == "select select ");
    CHECK((*file->name).value_or("") == "two.json");
    file->browse();
    player.press({FlxKey::ESCAPE});
    player.pass(1 / 60.0);
    CHECK(events.heard == "select select cancel ");
    file->destroy();
}
