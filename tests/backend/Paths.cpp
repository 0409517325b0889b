/*
 * Checks how names become paths and in which order the folders are asked. A mod lookup tries the
 * current mod, then the global ones in their order, then mods/ itself. Without a mod's file, the
 * level's folder and the shared assets follow, and a path comes back even when no file exists. The
 * current mod, the global mods and the level are static, so the tests set those they need. The
 * last tests cover names that climb out of the folders and names whose case differs from the disk.
 */
#include "backend/Paths.hpp"

#include "Content.hpp"

#include <doctest/doctest.h>

using namespace backend;

TEST_CASE("paths: song names become keys") {
    // Only the first colon turns into a dash, and only one of the dropped marks goes: "Wow!!"
    // gives "wow!", and that gives "wow". So formatting a key again may change it. Blanks become
    // one dash each, and lower case goes beyond ASCII.
    const std::pair<const char*, const char*> cases[] = {
        {"My Song", "my-song"},        {"A:B:C", "a-b:c"}, {"Wow!!", "wow!"}, {"wow!", "wow"},
        {"Don't Stop.", "dont-stop."}, {"A  B", "a--b"},   {"ÜBER", "über"},  {"", ""},
    };
    for (const auto& [name, key] : cases) CHECK(Paths::formatToSongPath(name) == key);
}

TEST_CASE("paths: who has a file first") {
    const Content content = {
        {"mods/A/images/p.png", ""},
        {"mods/B/images/p.png", ""},
        {"mods/C/images/p.png", ""},
        {"mods/C/images/c.png", ""},
        {"mods/lib/x.txt", ""},
        {"mods/images/root.png", ""},
        {"assets/week2/images/bg.png", ""},
        {"assets/shared/images/bg.png", ""},
    };
    Mods::globalMods = {"B", "C"};
    CHECK(Paths::modsImages("p") == "mods/B/images/p.png");
    // The current mod goes ahead of the global ones. It has no c.png, so that name falls through
    // to C.
    Mods::currentModDirectory = "A";
    CHECK(Paths::modsImages("p") == "mods/A/images/p.png");
    CHECK(Paths::modsImages("c") == "mods/C/images/c.png");
    // Nobody has this one, and the answer is the path in mods/ itself.
    CHECK(Paths::modsImages("none") == "mods/images/none.png");

    CHECK(Paths::getPath("images/bg.png") == "assets/shared/images/bg.png");
    // The level's name is lowered to find assets/week2. Its copy of bg.png then wins over the
    // shared one and carries the "week_assets:" prefix.
    Paths::setCurrentLevel("Week2");
    CHECK(Paths::getPath("images/bg.png", "IMAGE") == "week_assets:assets/week2/images/bg.png");
    CHECK(Paths::getPath("images/none.png", "IMAGE") == "assets/shared/images/none.png");
    // A named library isn't checked for the file: "shared" gives a bare path, another one a
    // prefixed path. With the last argument true, mods are asked first, and the library is a
    // folder inside them.
    CHECK(Paths::getPath("x.txt", "TEXT", "shared") == "assets/shared/x.txt");
    CHECK(Paths::getPath("x.txt", "TEXT", "songs") == "songs:assets/songs/x.txt");
    CHECK(Paths::getPath("x.txt", "TEXT", "lib", true) == "mods/lib/x.txt");

    CHECK(Paths::fileExists("images/root.png", "IMAGE"));
    // The third argument leaves out mods: root.png lies only there, while bg.png is among the
    // game's own assets.
    CHECK(!Paths::fileExists("images/root.png", "IMAGE", true));
    CHECK(Paths::fileExists("images/bg.png", "IMAGE", true));
    CHECK(Paths::video("none") == "assets/videos/none.mp4");
}

TEST_CASE("paths: texts come from mods, the shared assets, then the level") {
    const Content content = {
        {"mods/data/a.txt", "mod"},
        {"assets/shared/data/a.txt", "shared"},
        {"assets/week2/data/a.txt", "level"},
        {"assets/week2/data/b.txt", "level"},
        {"mods/data/c.txt/x", ""},
        {"assets/shared/data/c.txt", "shared"},
    };
    Paths::setCurrentLevel("week2");
    CHECK(Paths::getTextFromFile("data/a.txt").value() == "mod");
    // True skips the mods, so the shared text answers, still ahead of the level's.
    CHECK(Paths::getTextFromFile("data/a.txt", true).value() == "shared");
    CHECK(Paths::getTextFromFile("data/b.txt").value() == "level");
    CHECK(Paths::getTextFromFile("data/c.txt").value() == "shared"); // a folder is no text
    CHECK(!Paths::getTextFromFile("data/none.txt"));
}

TEST_CASE("paths: names that try to leave the game's folders reach nothing outside") {
    const Content content = {{"secret.txt", "secret"}, {"mods/A/x.txt", ""}, {"assets/shared/x.txt", ""}};
    Mods::currentModDirectory = "A";
    // A mod list can hold any text, so a folder name that climbs is tried along with the file
    // names.
    Mods::globalMods = {"../.."};
    // Joined without a check, "assets/shared/../../secret.txt" would be the secret itself.
    // Backslashes and a leading slash are other ways to write such a climb.
    for (const char* name :
         {"../../secret.txt", "../../../secret.txt", "..\\..\\secret.txt", "/../../secret.txt", "secret.txt"}) {
        CAPTURE(name);
        CHECK(!Paths::getTextFromFile(name));
        CHECK(!Paths::fileExists(name, "TEXT"));
        // The functions that build a path may answer with anything, as long as it stays inside.
        for (const std::string& path : {Paths::modFolders(name), Paths::getSharedPath(name),
                                        Paths::getPath(name, "TEXT", "", true), Paths::font(name), Paths::mods(name)})
            CHECK_MESSAGE(files::inside(path), path);
    }
    Mods::currentModDirectory = "../..";
    CHECK(!Paths::getTextFromFile("secret.txt"));
}

TEST_CASE("paths: mods made where case doesn't count") {
    const Content content = {{"mods/A/Images/Sub/BG.PNG", ""}, {"assets/shared/images/x.png", ""}};
    Mods::currentModDirectory = "A";
    // The answer has the spelling found on the disk, not the one asked for, because a file system
    // that minds case opens nothing else.
    CHECK(Paths::modsImages("sub\\bg") == "mods/A/Images/Sub/BG.PNG");
    CHECK(Paths::getPath("images/X.png") == "assets/shared/images/x.png");
    CHECK(Paths::fileExists("IMAGES/X.png", "IMAGE", true));
}
