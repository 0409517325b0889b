/*
 * Runs zenity or kdialog as a child process and collects the path it prints through a pipe.
 * start() makes missing folders, spawns the helper and gives process, pipe and folders to a
 * HelperDialog. The game polls look(), which never waits, until it returns something other than
 * Open, and doesn't call it again after that. Destroying the dialog ends a helper that still runs.
 */
#include "platform/FileDialog.hpp"

#include "core/TextTools.hpp"

#include <cerrno>
#include <csignal>
#include <cstdlib>
#include <fcntl.h>
#include <filesystem>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

namespace platform {

namespace fs = std::filesystem;

namespace {
using Command = std::vector<std::string>;

// A name never stands at the beginning of an argument, where it could pass for an option.
Command zenity(const FileQuestion& question) {
    Command command = {"zenity", "--file-selection", "--filename=" + question.folder + "/" + question.name};
    if (question.saves) command.insert(command.end(), {"--save", "--confirm-overwrite"});
    // "JSON" and "json" become "JSON | *.json"; kdialog wants "JSON (*.json)".
    if (!question.extension.empty()) command.push_back("--file-filter=" + question.kind + " | *." + question.extension);
    return command;
}

Command kdialog(const FileQuestion& question) {
    Command command = {"kdialog", question.saves ? "--getsavefilename" : "--getopenfilename",
                       question.folder + "/" + question.name};
    if (!question.extension.empty()) command.push_back(question.kind + " (*." + question.extension + ")");
    return command;
}

// Desktops show no folder that isn't there. Those made for a dialog go again unless a file has come into them.
class Folders {
public:
    explicit Folders(const fs::path& wanted) {
        std::error_code ignored;
        // Goes upwards to the first folder that exists: for /a/b/c with only /a there, it notes
        // /a/b/c and /a/b. This must precede create_directories, after which none would be
        // missing.
        for (fs::path each = wanted; !each.empty() && !fs::exists(each, ignored); each = each.parent_path())
            made.push_back(each);
        fs::create_directories(wanted, ignored);
    }
    ~Folders() {
        std::error_code ignored;
        // fs::remove takes only empty folders, and the deepest must go first to leave its parent
        // empty. A file to be saved in such a folder has to be written while the dialog still
        // exists.
        for (const fs::path& each : made) fs::remove(each, ignored);
    }

private:
    std::vector<fs::path> made; // the deepest first
};

// A program that prints the chosen path.
class HelperDialog : public FileDialog {
public:
    HelperDialog(pid_t program, int output, std::unique_ptr<Folders> folders)
        : program(program)
        , output(output)
        , folders(std::move(folders)) {}
    ~HelperDialog() override {
        close(output);
        // look() has already collected the process, and its number may belong to another one by
        // now.
        if (program <= 0) return;
        kill(program, SIGKILL);
        // Collects the killed helper, which would otherwise stay as a zombie. The folders go only
        // after this, as members are destroyed after the body.
        waitpid(program, nullptr, 0);
    }

    State look() override {
        // Emptying the pipe at each look keeps the helper from blocking on a full one.
        read();
        int status = 0;
        const pid_t ended = waitpid(program, &status, WNOHANG);
        if (ended == 0) return State::Open;
        program = 0;
        // Catches what was printed between the first read and the end of the process.
        read();
        while (path.ends_with('\n')) path.pop_back();
        // Exit code 0 means a choice and 1 a cancelled dialog; higher codes and signals count as a
        // failed helper.
        if (ended < 0 || !WIFEXITED(status) || WEXITSTATUS(status) > 1) return State::Broken;
        return WEXITSTATUS(status) == 0 && !path.empty() ? State::Chosen : State::Cancelled;
    }

private:
    void read() {
        char buffer[4096];
        // Stops at the end of the output, or at −1 when nothing is there yet, since the pipe
        // doesn't block.
        for (ssize_t count; (count = ::read(output, buffer, sizeof buffer)) > 0;) path.append(buffer, size_t(count));
    }

    pid_t program;
    int output;
    std::unique_ptr<Folders> folders;
};

std::unique_ptr<FileDialog> start(const Command& command, const std::string& folder) {
    auto folders = std::make_unique<Folders>(folder);
    int ends[2];
    // The child doesn't inherit the pipe's own ends; the copy made by dup2 as its standard output
    // lacks the flag and survives.
    if (pipe2(ends, O_CLOEXEC)) return nullptr;
    fcntl(ends[0], F_SETFL, O_NONBLOCK);
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_adddup2(&actions, ends[1], STDOUT_FILENO);
    std::vector<char*> arguments;
    for (const std::string& part : command) arguments.push_back(const_cast<char*>(part.c_str()));
    arguments.push_back(nullptr);
    pid_t program = 0;
    const int failure = posix_spawnp(&program, arguments[0], &actions, nullptr, arguments.data(), environ);
    posix_spawn_file_actions_destroy(&actions);
    // With our copy open, reading would never reach the end of the output.
    close(ends[1]);
    if (!failure) return std::make_unique<HelperDialog>(program, ends[0], std::move(folders));
    close(ends[0]);
    return nullptr;
}
} // namespace

std::string FileQuestion::withEnding(const std::string& path) const {
    const std::string ending = fs::path(name).extension();
    // With "song.json" proposed, "/a/Song.JSON" stays and "/a/song" becomes "/a/song.json". A
    // proposed name without an ending changes nothing.
    return toLower(path).ends_with(toLower(ending)) ? path : path + ending;
}

std::unique_ptr<FileDialog> desktopDialog(const FileQuestion& question) {
    const char* desktop = std::getenv("XDG_CURRENT_DESKTOP");
    // The variable may list several desktops, separated by colons, so a part is enough.
    const bool isKde = desktop && std::string_view(desktop).find("KDE") != std::string_view::npos;
    if (auto first = start(isKde ? kdialog(question) : zenity(question), question.folder)) return first;
    // Only a helper that couldn't be started leads here; one that fails later shows up as Broken.
    return start(isKde ? zenity(question) : kdialog(question), question.folder);
}

} // namespace platform
