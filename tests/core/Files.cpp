/*
 * Covers how file names are checked and found, and how text is read and written. inside judges a
 * path without needing the file to exist, find looks it up on disk whatever its case, and read
 * gives nothing where there is no file. Every test that touches the disk keeps a TestFolder to its
 * end, because its paths are relative. The later tests pin down that a write either takes place
 * whole or leaves the old file.
 */
#include "core/Files.hpp"

#include "TestFolder.hpp"
#include "core/Error.hpp"

#include <csignal>
#include <doctest/doctest.h>
#include <filesystem>
#include <sys/wait.h>
#include <unistd.h>

namespace fs = std::filesystem;

// An accepted name comes back tidied, with forward slashes and without . or .. steps. By default
// mods and assets are allowed; the second argument names other folders. Whole folder names count,
// so modsList.txt is refused although it begins with mods.
TEST_CASE("files: names from outside stay inside their folders") {
    using Inside = std::optional<std::string>;
    CHECK(files::inside("mods/A/images\\x.png") == Inside("mods/A/images/x.png"));
    CHECK(files::inside("mods/A/../B//./x.png") == Inside("mods/B/x.png"));
    CHECK(files::inside("assets") == Inside("assets"));
    CHECK(files::inside("saves/x", {"saves"}) == Inside("saves/x"));
    for (const char* path : {"", "/etc/passwd", "mods/../../x", "mods\\..\\..\\x", "mods/..", "modsList.txt",
                             "../mods/x", "//mods/x", "~/x", "C:\\x"}) {
        CAPTURE(path);
        CHECK(!files::inside(path));
    }
    // The length is given by hand because the name holds a zero byte. C functions would stop there
    // and open mods/a, another file than the one that was checked.
    CHECK(!files::inside(std::string_view("mods/a\0.png", 11)));
}

TEST_CASE("files: a mod may be a link, but none in it leads out") {
    const TestFolder folder;
    files::write("elsewhere/A/inner/text", "x");
    files::write("elsewhere/secret", "x");
    fs::create_directory("mods");
    // A link's target is read from the folder the link lies in. Out therefore leads from
    // elsewhere/A back up to elsewhere and its secret, while same stays within the mod.
    fs::create_directory_symlink("../elsewhere/A", "mods/A");
    fs::create_directory_symlink("inner", "mods/A/same");
    fs::create_directory_symlink("../../elsewhere", "mods/A/Out");
    fs::create_symlink("../nothing", "mods/A/new");
    fs::create_symlink("../elsewhere/secret", "mods/file");
    CHECK(files::findInside("mods/A/inner/text"));
    CHECK(files::findInside("mods/A/same/text"));
    // Refused as well are other spellings of the link, a file behind it that doesn't exist yet, a
    // link to nothing, and a link to a single file directly in mods.
    for (const char* path :
         {"mods/A/Out/secret", "mods/a/out/secret", "mods/A/Out/unwritten", "mods/A/new", "mods/file"})
        CHECK_MESSAGE(!files::inside(path), path);
}

TEST_CASE("files: text comes as UTF-8") {
    using namespace std::string_literals;
    const TestFolder folder;
    // The same three characters as plain UTF-8, as UTF-8 with a byte order mark, and as UTF-16 in
    // both byte orders. The literals are broken before the a because it would be read as another
    // hex digit, and the s suffix keeps the zero bytes from ending the string.
    const std::string texts[] = {"aä😀",
                                 "\xEF\xBB\xBF"
                                 "aä😀",
                                 "\xFF\xFE"
                                 "a\0\xE4\0\x3D\xD8\0\xDE"s,
                                 "\xFE\xFF\0"
                                 "a\0\xE4\xD8\x3D\xDE\0"s};
    for (const std::string& text : texts) {
        files::write("text", text);
        CHECK(files::read("text") == texts[0]);
    }
}

TEST_CASE("files: found without regard to case") {
    const TestFolder folder;
    files::write("mods/My Mod/Images/BG.png", "x");
    files::write("mods/My Mod/Images/Ünder.png", "x");
    using Found = std::optional<std::string>;
    CHECK(files::find("mods/My Mod/Images/BG.png") == Found("mods/My Mod/Images/BG.png"));
    CHECK(files::find("MODS/my mod/images/bg.PNG") == Found("mods/My Mod/Images/BG.png"));
    CHECK(files::find("mods/my mod/images/ünder.png") == Found("mods/My Mod/Images/Ünder.png"));
    // A full path and a slash at the end work too, but /mods further below means the root of the
    // disk and isn't found.
    CHECK(files::find((fs::current_path() / "mods/my mod/images/").string()));
    CHECK(!files::find("mods/my mod/images/other.png"));
    CHECK(!files::find("mods/none/images/bg.png"));
    CHECK(!files::find(""));

    // The folder has been searched before this file appears, so an answer from memory would be
    // wrong here, and wrong again once the file is removed.
    files::write("mods/My Mod/Images/other.png", "x");
    CHECK(files::find("mods/my mod/images/OTHER.png"));
    fs::remove("mods/My Mod/Images/other.png");
    CHECK(!files::find("mods/my mod/images/OTHER.png"));
    CHECK(!files::find("/mods/My Mod/Images/BG.png"));
    CHECK(files::list("mods/My Mod/Images") == std::vector<std::string>{"BG.png", "Ünder.png"});
}

TEST_CASE("files: a folder or a missing file reads as nothing") {
    const TestFolder folder;
    CHECK(!files::read("."));
    CHECK(!files::read("none"));
    CHECK(files::list("none").empty());
    files::write("empty", "");
    // An empty file gives an empty text, which callers can tell from no file at all.
    CHECK(files::read("empty") == std::optional<std::string>(""));
}

TEST_CASE("files: a write that fails leaves the old file and nothing else") {
    const TestFolder folder;
    files::write("save", "old");
    fs::create_directory("folder");
    CHECK_THROWS_WITH_AS(files::write("folder", "new"), doctest::Contains("folder"), Error);
    // save is a file and /dev/full a device, so neither can hold anything below it.
    CHECK_THROWS_AS(files::write("save/below", "new"), Error);
    CHECK_THROWS_AS(files::write("/dev/full/x", "new"), Error);
    CHECK(files::read("save") == std::optional<std::string>("old"));
    // The exact list also shows that no partly written file stays behind.
    CHECK(files::list(".") == std::vector<std::string>{"folder", "save"});
}

TEST_CASE("files: a link stays one, whether what it leads to is there or not") {
    const TestFolder folder;
    // link leads to elsewhere/second and that to elsewhere/file, which the first round must create
    // and the second replace. Putting a new file in place of link itself would break the chain.
    fs::create_symlink("elsewhere/second", "link");
    fs::create_directory("elsewhere");
    fs::create_symlink("file", "elsewhere/second");
    for (const char* text : {"first", "again"}) {
        files::write("link", text);
        CHECK(fs::is_symlink("link"));
        CHECK(files::read("elsewhere/file") == std::optional<std::string>(text));
    }
    // A link to itself has no end to write to, so a plain file takes its place.
    fs::create_symlink("loop", "loop");
    files::write("loop", "x");
    CHECK(files::isFile("loop"));
}

TEST_CASE("files: a process killed while it writes leaves the old text or the new one") {
    const TestFolder folder;
    // One letter fills the whole text, so a mixture of two rounds, or a text cut short, differs
    // from 200,000 times its first letter.
    const auto textOf = [](int round) { return std::string(200'000, char('a' + round % 26)); };
    files::write("save", textOf(0));
    // Each round lets the writer live a little longer, from 1 to 14.3 milliseconds, so that it is
    // killed at different points. The counter hides the function of the same name, hence ::kill.
    for (int kill = 0; kill < 20; ++kill) {
        const pid_t writer = fork();
        if (!writer)
            for (int round = 0;; ++round) files::write("save", textOf(round));
        usleep(useconds_t(1000 + kill * 700));
        ::kill(writer, SIGKILL);
        // Without waiting, the child might still be writing while the file is read, and it would
        // stay behind as a zombie.
        waitpid(writer, nullptr, 0);
        const std::string text = files::read("save").value();
        CHECK(text == std::string(200'000, text[0]));
    }
    // Killed writers may leave .part files; the next write to the same name removes them.
    files::write("save", "the next one tidies up");
    CHECK(files::list(".").size() == 1);
    // Carries the number of this process, which is alive, so tidy must take it for a write under
    // way and leave it.
    files::write("save." + std::to_string(getpid()) + ".part", "being written");
    files::tidy("save");
    CHECK(files::list(".").size() == 2);
}
