#include "platform/Machine.hpp"

#include <SDL.h>
#include <chrono>
#include <cstdlib>
#include <fcntl.h>
#include <fmt/format.h>
#include <iostream>
#include <random>
#include <spawn.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

namespace platform {

namespace {
class RealMachine : public Machine {
public:
    void alert(const std::string& message, const std::string& title) override {
        if (SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, title.c_str(), message.c_str(), nullptr) != 0)
            std::cerr << title << ": " << message << std::endl;
    }
    std::string open(const std::string& target) override {
        const std::string safe = target.starts_with('-') ? "./" + target : target; // it is no option
        return launch({"xdg-open", safe}) ? "xdg-open " + safe : "";
    }
    std::unique_ptr<FileDialog> askForFile(const FileQuestion& question) override { return desktopDialog(question); }
    std::string clipboard() override {
        const std::unique_ptr<char, decltype(&SDL_free)> text(SDL_GetClipboardText(), SDL_free);
        return text ? text.get() : "";
    }
    void setClipboard(const std::string& text) override { SDL_SetClipboardText(text.c_str()); }
    double seconds() override {
        return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
    }
    double date() override {
        return std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count();
    }
    uint32_t randomSeed() override { return std::random_device()(); }
    std::string dataFolder() override {
        // A relative path is passed over, as an unset variable is, and the folder below HOME is
        // taken instead.
        if (const char* data = std::getenv("XDG_DATA_HOME"); data && *data == '/') return data;
        const char* home = std::getenv("HOME");
        return std::string(home && *home ? home : ".") + "/.local/share";
    }

private:
    const std::chrono::steady_clock::time_point start = std::chrono::steady_clock::now();
};

std::unique_ptr<Machine> replacement;
} // namespace

Machine& Machine::current() {
    static RealMachine real;
    return replacement ? *replacement : real;
}

// The former replacement is destroyed here, so a reference that current gave out for it must not
// be used afterwards.
void Machine::replace(std::unique_ptr<Machine> machine) { replacement = std::move(machine); }

// Asked in every frame, so the file stays open.
uint64_t Machine::memory() {
    static const int file = ::open("/proc/self/statm", O_RDONLY | O_CLOEXEC);
    char text[64] = "";
    // One byte less than the buffer holds, so that a zero always ends the text. If the file could
    // not be opened, this read fails too and the answer is 0.
    if (pread(file, text, sizeof text - 1, 0) < 0) return 0;
    char* resident = text;
    // Moves `resident` behind the first number, so that the next call reads the second. From "5000
    // 1200 300" it takes 1200, which with pages of 4096 bytes makes 4915200.
    std::strtoull(text, &resident, 10); // all, with what was never touched
    return std::strtoull(resident, nullptr, 10) * uint64_t(sysconf(_SC_PAGESIZE));
}

bool launch(const std::vector<std::string>& command) {
    std::vector<char*> arguments;
    // These pointers lead into the strings of `command`, which outlive the spawn.
    for (const std::string& part : command) arguments.push_back(const_cast<char*>(part.c_str()));
    arguments.push_back(nullptr);
    pid_t child;
    if (posix_spawnp(&child, arguments[0], nullptr, nullptr, arguments.data(), environ) != 0) return false;
    // Somebody has to collect the child's exit status, or it would stay in the process table as a
    // zombie.
    std::thread([child] { waitpid(child, nullptr, 0); }).detach();
    return true;
}

void StandInMachine::alert(const std::string& message, const std::string& title) {
    alerts.push_back(fmt::format("{}: {}", title, message));
    std::cerr << "alert: " << alerts.back() << std::endl;
}

std::string StandInMachine::open(const std::string& target) {
    opened.push_back(target);
    return "open " + target;
}

namespace {
class GivenAnswer : public FileDialog {
public:
    explicit GivenAnswer(std::string answer) { path = std::move(answer); }
    State look() override { return path.empty() ? State::Cancelled : State::Chosen; }
};
} // namespace

std::unique_ptr<FileDialog> StandInMachine::askForFile(const FileQuestion& question) {
    asked = question;
    if (answers.empty()) return nullptr;
    std::string answer = std::move(answers.front());
    answers.pop_front();
    // With "/tmp/" as the answer and "a.png" as the proposed name, "/tmp/a.png" is chosen.
    if (answer.ends_with('/')) answer += question.name;
    return std::make_unique<GivenAnswer>(answer);
}

} // namespace platform
