#include "Main.hpp"
#include "core/Files.hpp"
#include "platform/Machine.hpp"

#include <csignal>
#include <cstdlib>
#include <filesystem>
#include <unistd.h>

namespace {
// Pictures take hundreds of megabytes, which the system hands out much faster in large pages. The C library only asks
// for those when it is told to before the program starts, so the program starts anew.
void useLargePages(const std::string& program, char** arguments) {
    constexpr const char *name = "GLIBC_TUNABLES", *wish = "glibc.malloc.hugetlb=1";
    const char* const given = std::getenv(name);
    if (!given) {
        setenv(name, wish, 1);
        execv(program.c_str(), arguments);
    }
    if (!given || given == std::string(wish)) unsetenv(name); // it isn't for helper programs
}
} // namespace

int main(int count, char** arguments) {
    std::error_code ignored;
    const auto program = std::filesystem::read_symlink("/proc/self/exe", ignored);
    useLargePages(program, arguments);
    std::signal(SIGHUP, [](int) { std::raise(SIGTERM); }); // which the window takes as a wish to close it
    // The game lies beside its program, wherever it was started from.
    const auto folder = program.parent_path();
    if (files::isFolder(folder / "assets")) std::filesystem::current_path(folder, ignored);
    if (!files::isFolder("assets")) { // an archive's window starts the program without the rest
        platform::Machine::current().alert(
            "The folder \"assets\" is missing. Please unpack the whole game and start it from there.", "Tempovia");
        return 1;
    }
    return ApplicationMain::run(count, arguments);
}
