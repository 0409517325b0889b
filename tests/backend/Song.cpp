/*
 * Checks how charts are found, repaired and rewritten to one form, and how a chart's stage picks
 * the asset folder. A title is formatted into a folder and a file name, the text is parsed
 * leniently, and old layouts are converted before the test sees the data. Most tests write a small
 * tree of files and compare the printed JSON or one field. Broken files and missing charts have to
 * throw, while a broken stage only costs a log line when its directory is looked up.
 */
#include "backend/Song.hpp"

#include "Content.hpp"
#include "SoundFolder.hpp"
#include "backend/Difficulty.hpp"
#include "backend/StageData.hpp"
#include "core/Json.hpp"

#include <chrono>
#include <doctest/doctest.h>

using namespace backend;

TEST_CASE("song: what a chart may look like") {
    // The number 9007199254740993 is 2^53 + 1, which a double can't hold, so it must pass through
    // as a whole number. In the third case, without "events", notes in lane -1 move there:
    // [1000,-1,"A","1","2"] becomes [1000,[["A","1","2"]]]. A null lane isn't -1 and stays.
    // Numbers given as text are converted, a null section keeps its place, and broken notes and
    // events drop out.
    const std::pair<const char*, const char*> cases[] = {
        // A new one stays as it is, unknown keys and event notes included.
        {R"({"song":{"gfVersion":"","events":[],"notes":[{"sectionNotes":[[1,-1,"x"]],"mine":9007199254740993}]},"format":2})",
         R"({"gfVersion":"","events":[],"notes":[{"sectionNotes":[[1,-1,"x"]],"mine":9007199254740993}]})"},
        {R"({"song":{"player3":"gf-car","events":[],"notes":[]}} trailing)"
         "\x01",
         R"({"player3":null,"events":[],"notes":[],"gfVersion":"gf-car"})"},
        {R"({"song":{"gfVersion":"gf","notes":[{"sectionNotes":[[1000,-1,"A","1","2"],[1500,0,0],[1600,-1,"B","",""],[1700,null,0]]}]}})",
         R"({"gfVersion":"gf","notes":[{"sectionNotes":[[1500,0,0],[1700,null,0]]}],"events":[[1000,[["A","1","2"]]],[1600,[["B","",""]]]]})"},
        // Text where a number belongs, missing and broken entries.
        {R"({"song":{"gfVersion":"gf","bpm":"150","speed":"2.5","events":"none","notes":[{"sectionBeats":"4"},null,{"sectionNotes":[["100","3","50",3],null,7,[]]}]}})",
         R"({"gfVersion":"gf","bpm":150,"speed":2.5,"events":[],"notes":[{"sectionBeats":4,"sectionNotes":[]},null,{"sectionNotes":[[100,3,50,3]]}]})"},
        {R"({"song":{"gfVersion":"gf","notes":[],"events":[[1],[2,"A"],["3",[null,["B"],"C"]]]}})",
         R"({"gfVersion":"gf","notes":[],"events":[[3,[["B"]]]]})"},
        {R"({"song":{"gfVersion":"gf"}})", R"({"gfVersion":"gf","events":[],"notes":[]})"},
    };
    for (const auto& [text, expected] : cases) {
        const Content content = {{"assets/shared/data/my-song/my-song-hard.json", text}};
        // "My Song" gives the folder my-song, and "My Song-Hard" the file in it,
        // my-song-hard.json.
        CHECK(json::print(Song::loadFromJson("My Song-Hard", "My Song").data) == expected);
    }
}

TEST_CASE("song: note types by number or name") {
    // A number is an index into the known types, and one outside them gives no type. A name is
    // taken as it is, known or not.
    const std::pair<const char*, const char*> cases[] = {
        {"[0,0,0]", ""},      {"[0,0,0,3]", "Hurt Note"},       {"[0,0,0,99]", ""}, {"[0,0,0,\"Mine\"]", "Mine"},
        {"[0,0,0,null]", ""}, {"[0,0,0,true]", "Alt Animation"}}; // of the oldest
    for (const auto& [note, type] : cases) CHECK(ChartNote(json::parse(note)).type() == type);
}

TEST_CASE("song: which file it is, and what goes wrong") {
    const Content content = {{"mods/data/a/a.json", R"({"song":{"song":"mod","notes":[]}})"},
                             {"assets/shared/data/a/a.json", R"({"song":{"song":"game","notes":[]}})"},
                             {"assets/shared/data/wow!/wow.json", R"({"song":{"song":"wow","notes":[]}})"},
                             {"assets/shared/data/empty/empty.json", " "},
                             {"assets/shared/data/broken/broken.json", "{\"song\": {]}"},
                             {"assets/shared/data/other/other.json", "{\"sing\": {}}"}};
    CHECK(Song::loadFromJson("A").song() == "mod");
    // Neither a mod nor the shared assets have this chart, so it is the level's folder that
    // supplies it.
    files::write("assets/week2/data/b/b.json", R"({"song":{"song":"level","notes":[]}})");
    Paths::setCurrentLevel("week2");
    CHECK(Song::loadFromJson("B").song() == "level");
    // The two names are formatted separately. The folder comes from "Wow!!" and is "wow!"; the
    // file comes from "wow!", already formatted once, and is "wow".
    CHECK(Song::loadFromJson(Paths::formatToSongPath("Wow!!"), "Wow!!").song() == "wow");
    // A blank file, bad JSON and an object without "song" all end in the same kind of error.
    for (const char* name : {"empty", "broken", "other"}) CHECK_THROWS_AS(Song::loadFromJson(name), Error);
    CHECK_THROWS_WITH_AS(Song::loadFromJson("None-Hard", "None"), "[file_contents,assets/data/none/none-hard.json]",
                         Error);
    // Formatting drops one dot of "../../x", which leaves "./../x" for both folder and file in the
    // message.
    CHECK_THROWS_WITH_AS(Song::loadFromJson("../../x"), "[file_contents,assets/data/./../x/./../x.json]", Error);
}

TEST_CASE("song: one with several marks in its name has one chart and one music, whatever its folders are called") {
    const std::string title = "Don't Stop!", hard = R"({"song":{"song":"hard","notes":[]}})";
    // These are the title with all its marks, formatted once and formatted twice. Any of them may
    // be what a mod calls its folders.
    for (const std::string name : {"don't-stop!", "dont-stop!", "dont-stop"}) {
        CAPTURE(name);
        const Content content;
        const std::string data = "mods/data/" + name + "/", music = "mods/songs/" + name;
        files::write(data + name + "-hard.json", hard);
        files::write(data + "events.json", R"({"song":{"events":[[1,[["A","",""]]]]}})");
        std::filesystem::create_directories(music);
        SoundFolder::write(music + "/Inst.ogg", 100);
        // The calls below use indexes, so the list has to be the usual one, where 2 is hard.
        Difficulty::resetList();
        CHECK(Song::loadChart(title, 2).song() == "hard");
        CHECK(Song::loadFromJson("events", title).events().size() == 1);
        CHECK(Paths::songFolder(title) == name);
        // There is no chart for this difficulty, and the hard one must not step in for it.
        CHECK_THROWS_AS(Song::loadChart(title, 1), Error);
        CHECK(Paths::inst(title));
    }
    // Now both spellings exist as two different songs. The title and its key must both lead to
    // "dont-stop!" and not go on to the shorter name.
    const Content content = {{"mods/data/dont-stop!/dont-stop!.json", R"({"song":{"song":"own","notes":[]}})"},
                             {"mods/data/dont-stop/dont-stop.json", R"({"song":{"song":"other","notes":[]}})"}};
    for (const std::string& name : {title, Paths::formatToSongPath(title)})
        CHECK(Song::loadFromJson(name, name).song() == "own");
}

TEST_CASE("song: the chart's stage chooses the asset folder") {
    Content content = {
        {"assets/shared/stages/philly.json", R"({"directory": "week3", "defaultZoom": "x", "boyfriend": [1]})"},
        {"assets/shared/stages/bare.json", "{defaultZoom: 1.2}"},
        {"assets/shared/stages/broken.json", "{"},
        {"mods/stages/school.json", R"({"directory": "mine"})"},
        {"assets/shared/stages/school.json", R"({"directory": "week6"})"}};
    // Runs the lookup for a bare chart and returns the static result as a Value, so that null and
    // "" can be told apart.
    const auto directoryFor = [](const char* chart) {
        StageData::loadDirectory(json::parse(chart).to<ChartSong>());
        return Value(StageData::forceNextDirectory);
    };
    // Without a stage, the song's name decides: "Philly Nice" leads to philly.json and its week3.
    CHECK(directoryFor(R"({"song": "Philly Nice"})") == Value("week3"));
    CHECK(directoryFor(R"({"stage": "school"})") == Value("mine"));
    // An empty stage name gives "", whereas a stage file without a directory gives null.
    CHECK(directoryFor(R"({"stage": "", "song": "Philly"})") == Value(""));
    CHECK(directoryFor(R"({"stage": "bare"})").isNull());
    CHECK(content.log().empty());
    // The same broken file is logged and answered with "" here, but throws when it is asked for
    // directly.
    CHECK(directoryFor(R"({"stage": "broken"})") == Value(""));
    CHECK(content.log().size() == 1);
    CHECK_THROWS_AS(StageData::getStageFile("broken"), Error);

    // Reading fills in no defaults: the data still has the one key from the file.
    CHECK(StageData::getStageFile("bare").data->entries.size() == 1);
    const StageFileData philly = StageData::getStageFile("philly");
    // The defaults come from the accessors. The text "x" is no zoom, and [1] is no full position,
    // so neither is used.
    CHECK(philly.defaultZoom() == 0.9);
    CHECK(philly.boyfriend()[0] == 770);
    CHECK(!StageData::getStageFile("none"));
}
