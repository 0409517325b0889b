/*
 * Checks how the list of mods is matched with the folders under mods/, and which mod then supplies
 * packs and files. updateModList() rewrites modsList.txt, parseList() splits it into enabled and
 * disabled, and loadTopMod() makes the first enabled one current. The tests work on real files,
 * and the state in Mods is static, so they set what they depend on or clear updatedOnState to have
 * the list looked up again.
 */
#include "backend/Mods.hpp"

#include "Player.hpp"
#include "core/Json.hpp"

#include <doctest/doctest.h>
#include <filesystem>
#include <unistd.h>

using namespace backend;
namespace fs = std::filesystem;

TEST_CASE("mods: the list follows the folders") {
    const Content content = {{"modsList.txt", "A|1\r\nB|0\n\nA|0\ngone|1\n..|1\nData|true"},
                             {"modsList.txt.99999999.part", "A|"}, // of a game that was killed while it wrote
                             {"mods/A/x", ""},
                             {"mods/B/x", ""},
                             {"mods/c/x", ""},
                             {"mods/D/x", ""},
                             {"mods/Data/x", ""},
                             {"mods/Scripts/x", ""},
                             {"mods/file", ""}};
    // Lines keep their order: A and B stay, the second A goes, and so do "gone" and "..", which
    // are no folders in mods/. "Data|true" stays but counts as off, because it isn't 1. New
    // folders are appended as on, c before D whatever their case. Scripts, which no line names,
    // isn't added, nor is the plain file.
    Mods::updateModList();
    CHECK(files::read("modsList.txt").value() == "A|1\nB|0\nData|0\nc|1\nD|1");
    // The half-written part file has been cleared away as well.
    CHECK(files::list(".") == std::vector<std::string>{"mods", "modsList.txt"});
    CHECK(json::print(Mods::parseList()) ==
          R"({"enabled":["A","c","D"],"disabled":["B","Data"],"all":["A","B","Data","c","D"]})");
    Mods::loadTopMod();
    CHECK(Mods::currentModDirectory == "A");

    fs::remove_all("mods");
    CHECK(Mods::parseList()->get("all").size() == 5); // once a screen is enough
    // Allows a new look at the folders. With none left, the list and the current mod both become
    // empty.
    Mods::updatedOnState = false;
    Mods::loadTopMod();
    CHECK(Mods::currentModDirectory == "");
    CHECK(files::read("modsList.txt").value() == "");
}

TEST_CASE("mods: folders with names that no line can hold are no mods") {
    Content content = {{"mods/a|1/x", ""}, {"mods/ blank/x", ""}, {"mods/two\nlines/x", ""}, {"mods/good/x", ""}};
    Mods::updateModList();
    // The second run must not repeat the complaints: three bad names, three log lines. A bar, a
    // leading blank and a line break would each not survive being written as "name|1" and read
    // again.
    Mods::updateModList();
    CHECK(files::read("modsList.txt").value() == "good|1");
    CHECK(content.log().size() == 3);
}

TEST_CASE("mods: a list that can't be written lies in the save") {
    Player content = {{"mods/A/x", ""}, {"mods/B/x", ""}};
    content.openSave();
    // A folder in the list's place makes writing fail for everybody.
    fs::create_directory("modsList.txt"); // no permission would stop root
    Mods::loadTopMod();
    CHECK(Mods::currentModDirectory == "A");
    CHECK(Mods::updatedOnState);
    Mods::saveList("B|1\nA|1");
    // Called for its side effect: it ends the frame, after which the save is on the disk. The
    // fresh FlxSave below then knows only what was stored there.
    content.saved();
    FlxG::save = make<FlxSave>(); // the game starts anew
    content.openSave();
    Mods::updateModList();
    Mods::loadTopMod();
    CHECK(Mods::currentModDirectory == "B");
    CHECK(content.log().size() == 1);

    fs::remove("modsList.txt");
    // With the way free again, the order kept in the save goes back into the file. After that the
    // file decides, even when its order is changed by hand.
    Mods::updateModList();
    CHECK(files::read("modsList.txt").value() == "B|1\nA|1");
    files::write("modsList.txt", "A|1\nB|1"); // from now on it holds again
    Mods::loadTopMod();
    CHECK(Mods::currentModDirectory == "A");
}

TEST_CASE("mods: packs say which apply everywhere") {
    Content content = {{"mods/A/pack.json", "{runsGlobally: true, // yes\n name: 'A'}"},
                       {"mods/B/pack.json", "{\"runsGlobally\": tru"},
                       {"mods/C/pack.json", "[1]"},
                       {"mods/D/pack.json", ""},
                       {"mods/E/pack.json", "{\"runsGlobally\": false}"},
                       {"mods/F/pack.json", "{\"runsGlobally\": true}"}};
    // The pack of A is read despite its comment, bare keys and single quotes. Four of the other
    // five don't count, but only one of them leaves a log line.
    CHECK(json::print(Value(Mods::pushGlobalMods())) == R"(["A","F"])");
    CHECK(content.log().size() == 1);
    Mods::currentModDirectory = "A";
    CHECK(Mods::getPack()->get("name") == Value("A"));
    CHECK(!Mods::getPack("none"));
}

TEST_CASE("mods: one file from every folder") {
    const Content content = {{"assets/shared/data/l.txt", "one\n\ntwo"},
                             {"mods/A/data/l.txt", "two\nthree"},
                             {"mods/B/data/l.txt", "four"},
                             {"mods/data/l.txt", "three"}};
    Mods::globalMods = {"A"};
    Mods::currentModDirectory = "A";
    // The order is the game's file, the global mods, and mods/ itself last. A is both global and
    // current but appears once.
    CHECK(json::print(Value(Mods::directoriesWithFile("assets/shared/", "data/l.txt"))) ==
          R"(["assets/shared/data/l.txt","mods/A/data/l.txt","mods/data/l.txt"])");
    CHECK(json::print(Value(Mods::directoriesWithFile("assets/shared/", "data/l.txt", false))) ==
          R"(["assets/shared/data/l.txt"])");
    Mods::currentModDirectory = "B";
    // Later files add only lines that are new: "one" and "two" from the game, "three" from A,
    // "four" from B. Blank lines drop out.
    CHECK(json::print(Value(Mods::mergeAllTextsNamed("data/l.txt", "shared"))) == R"(["one","two","three","four"])");
    // With repeats allowed it is 2 lines from the game, 2 from A, 1 from B and 1 from mods/, which
    // makes 6.
    CHECK(Mods::mergeAllTextsNamed("data/l.txt", "", true).size() == 6);
}
