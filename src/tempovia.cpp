#include "Main.hpp"
#include "core/Files.hpp"

#include <csignal>
#include <filesystem>

namespace {
// The game lies beside its program, wherever it was started from.
void findGame() {
    std::error_code ignored;
    const auto program = std::filesystem::read_symlink("/proc/self/exe", ignored).parent_path();
    if (files::isFolder((program / "assets").string())) std::filesystem::current_path(program, ignored);
}
} // namespace

int main(int count, char** arguments) {
    std::signal(SIGHUP, [](int) { std::raise(SIGTERM); }); // which the window takes as a wish to close it
    findGame();
    return ApplicationMain::run(count, arguments);
}
