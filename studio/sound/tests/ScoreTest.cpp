/*
 * Checks the way from the text of a score to the arrows of a chart: error messages, copied
 * sections, the critic, the figures, lanes, difficulty levels and the written JSON. Most cases put
 * a short section behind the shared head and pass it through read(), which writes a real file,
 * parses it and assigns lanes to both singers. The last two cases read the songs, weeks and sample
 * mod from the source tree instead, so a change to those files can fail them too.
 */
#include "Folder.hpp"
#include "arrows.hpp"
#include "chart.hpp"
#include "critic.hpp"
#include <doctest/doctest.h>
#include <fstream>
#include <nlohmann/json.hpp>

namespace {

// At 120 beats a minute and 16 steps in 4 beats, a step lasts .125 seconds and a bar 2 seconds;
// the times expected below rest on that.
const std::string head =
    "song Two Bars; cast stage dad bf gf; bpm 120; key C major; bar 16 4; event hey Hey!\n"
    "sing opp smooth 60; sing you hero 60; part bs bass 33 36; part pn comp 0 60; m call 1-2-3-4-5-6-7-8-\n";

Score read(const std::string& text) {
    const Folder folder;
    // The unnamed stream closes at the end of this statement, so the text is on disk before
    // readScore() opens the file.
    std::ofstream(folder.path / "song.txt") << text;
    Grooves grooves;
    for (const char* groove : {"drum beat k:X...", "bass roots 1---5---", "comp odd x-x", "comp held ..-x"})
        grooves.add(split(groove));
    // The grooves are handed over apart from the song, so the cases below can name beat, roots,
    // odd and held without defining them.
    Score score = readScore(folder.path / "song.txt", grooves);
    assignLanes(score, score.opponent.notes);
    assignLanes(score, score.player.notes);
    return score;
}

std::string complaint(const std::string& text) {
    try {
        read(text);
    } catch (const std::exception& error) { return error.what(); }
    // Stands for success, and contains none of the messages that the cases look for.
    return "none";
}

} // namespace

TEST_CASE("a score that can't be played names the place and the fault") {
    const std::pair<const char*, const char*> cases[] = {
        {"opp 1-2-3-4-", "section A, row opp, bar 1: '1-2-3-4-' has 8 steps, a bar has 16"},
        {"opp | | 1-2-3-4-5-6-7-8-", "section A, row opp, bar 3: the section has 2 bars"},
        {"opp ----1-------....", "bar 1: '-' after a rest"},
        {"opp 1-2-3-4-5-6-7-G-", "'G' in '1-2-3-4-5-6-7-G-' is no note"},
        {"opp @cell", "no motif 'cell'"},
        {"opp @call+9", "the motif leaves the ladder"},
        {"ch C Xm", "row ch, bar 2: no pitch 'Xm'"},
        {"ch Cm13", "no chord 'm13'"},
        {"ch C,F,G", "'C,F,G' does not divide the bar"},
        {"ch C*3", "3 bars, the section has 2"},
        {"dr beet", "no groove 'beet'"},
        {"pn odd", "'odd' does not divide the bar"},
        {"bs walks", "no groove 'walks'"},
        {"xx roots", "no such part"},
        {"ev 1=boo", "'1=boo' is no event"},
        {"vol loud", "'loud' is no number"},
    };
    for (const auto& [row, expected] : cases) {
        CAPTURE(row);
        // A row that starts with 'c' is itself the chord row under test; the others get a plain
        // one, so that a missing chord can't be what is complained about.
        const std::string found = complaint(head + "== A 2\n" + row + (row[0] == 'c' ? "\n" : "\nch C\n"));
        CHECK_MESSAGE(found.find(expected) != found.npos, found);
    }
    CHECK(complaint("bpm 120; tempo 3\n").find("song.txt:1: what is 'tempo'?") != std::string::npos);
    CHECK(complaint(head + "== A = B\n").find("no section 'B'") != std::string::npos);
}

TEST_CASE("a copied section keeps the rows that nobody replaces, transposed") {
    const Score score =
        read(head + "== A 1\nch C; opp 1-------5-------\n== B = A +2\nopp 3---------------\n== C = A\n");
    // Two notes from A, one from B's own row and two from C, which copies A again. B's row is
    // transposed as well: its 3 is e, 64, and two semitones up make 66.
    REQUIRE(score.opponent.notes.size() == 5);
    CHECK(score.opponent.notes[2].key == 66); // e, a tone higher
    CHECK(score.chords[16].root == 2);
    // C is the third bar, and 2 * 16 = 32.
    CHECK(score.opponent.notes[3].at == 32);
}

TEST_CASE("the critic hears what an ear would") {
    // In the second case 1 is key 60 and A, the tenth degree, is 76: a leap of 16. In the third
    // the opponent still holds c when the player enters on d at step 8.
    const std::pair<const char*, const char*> cases[] = {
        {"opp 4---------------; you | 1---------------", "the opponent rubs against C"},
        {"opp 1---A-----------; you | 1---------------", "leaps 16 semitones"},
        {"opp 1-------1-------; you ........2-------", "the voices sing a second"},
        {"you 1---------------; opp | 1---------------", "the player sings first"},
    };
    for (const auto& [rows, expected] : cases) {
        CAPTURE(rows);
        // All complaints are joined into one text, so a case may raise others besides the one it
        // is about.
        const std::string found = join(complaints(read(head + "== A 2\nch C\n" + rows + "\n")), 0);
        CHECK_MESSAGE(found.find(expected) != found.npos, found);
    }
}

TEST_CASE("the figures tell how many arrows a second each section asks for") {
    const std::string text =
        figures(read(head + "== A 1\nch C; opp 1-2-3-4-5-6-7-8-\n== B 2\nch C; opp 1-------5-------\n"));
    // A has 8 notes in a bar of 2 seconds, 4.0 a second. B's row has 2 notes in its bar, 1.0 a
    // second, though the section is two bars long.
    CHECK_MESSAGE(text.find("2.5 a second: A 4.0 B 1.0") != text.npos, text);
}

TEST_CASE("charts give each side its lanes, holds in whole steps, and the events") {
    const Folder folder;
    const auto charts = folder.path / "two-bars";
    writeCharts(
        read(head + "== A 2\nch C; ev 2.8=hey:bf:0.6\nopp 1-1-2-3-5-------\nyou ............5--- | 8-----------....\n"),
        charts);
    std::ifstream in(charts / "two-bars-hard.json");
    const auto song = nlohmann::json::parse(in)["song"];
    CHECK(song["player2"] == "dad");
    // 2.8 is bar 2, eight steps in: 2000 + 8 * 125 = 3000 milliseconds.
    CHECK(song["events"] == nlohmann::json::parse(R"([[3000.0, [["Hey!", "bf", "0.6"]]]])"));
    const auto &first = song["notes"][0], &second = song["notes"][1];
    CHECK(first["mustHitSection"] == false);
    CHECK(second["mustHitSection"] == true);
    // Five notes of the opponent, a second arrow on the highest of them, and the player's one note
    // at step 12.
    REQUIRE(first["sectionNotes"].size() == 7);
    CHECK(first["sectionNotes"][4][1] < 4);
    CHECK(first["sectionNotes"][5][0] == first["sectionNotes"][4][0]); // the summit is for both hands
    // Lanes 0 and 1 belong to one hand, 2 and 3 to the other, so halving the lane tells the hands
    // apart.
    CHECK(first["sectionNotes"][5][1].get<int>() / 2 != first["sectionNotes"][4][1].get<int>() / 2);
    CHECK(first["sectionNotes"][6][1] >= 4); // the player, in the opponent's bar
    CHECK(second["sectionNotes"][0][0] == 2000);
    // Lanes below 4 belong to whoever owns the section, so the player's notes are below 4 here and
    // at 4 or more in the opponent's bar.
    CHECK(second["sectionNotes"][0][1] < 4);
    // The note is 12 steps long and its hold 11: it ends a step early.
    CHECK(second["sectionNotes"][0][2] == 11 * 125);
}

TEST_CASE("easier charts leave out the lighter notes and keep their distance") {
    const Score score = read(head + "effort 5 9\n== A 1\nch C; you 1234567876543212\n");
    const auto easy = arrows(score, 0).player, all = arrows(score, hard).player;
    CHECK(all.size() == 16);
    REQUIRE(easy.size() == 4);
    // With a limit of 5 just the notes on the four beats stay: steps 0, 4, 8 and 12.
    for (int beat = 0; beat < 4; beat++) CHECK(easy[beat].at == beat * 4);
    const Score harder = read(head + "effort 9 12\n== A 1\nch C; you 1234567876543212\n");
    const auto more = arrows(harder, 0).player;
    CHECK(more.size() > easy.size());
    // The first number after "effort" is the limit for the easiest level, and raising it from 5 to
    // 9 has to let more notes in without passing it.
    CHECK(effort(more) <= 9);
    const Score landing = read(head + "== A 1\nch C; you 1---3---5-------\n");
    // The long note that ends the phrase, at step 8, has to survive even on the easiest level.
    CHECK(arrows(landing, 0).player.back().at == 8);
}

TEST_CASE("a bar that returns keeps its arrows, whoever sings it and however few there may be") {
    // The singers take turns with the same bar: the opponent has bars 1 and 3, the player 2 and 4.
    const std::string bar = "1-2-3-4-5---6-7-", tune = "opp " + bar + " | | " + bar + "\nyou | " + bar + " | | " + bar;
    for (int most = 4; most < 14; most++) {
        CAPTURE(most);
        const Score score = read(head + "effort " + std::to_string(most) + " 20\n== A 4\nch C\n" + tune + '\n');
        std::vector<std::vector<int>> bars(4);
        const Chart chart = arrows(score, 0);
        for (const auto* side : {&chart.opponent, &chart.player})
            for (const Arrow& arrow : *side) bars[arrow.at / 16].push_back(arrow.at % 16);
        // Without this, four empty bars would count as equal.
        CHECK(!bars[0].empty());
        for (const auto& steps : bars) CHECK(steps == bars[0]);
    }
}

TEST_CASE("lanes follow the tune around a note that keeps coming back") {
    const Score score = read(head + "== A 1\nch C; you 8-5-A-5-8-5-A-5-\n");
    const auto& notes = score.player.notes;
    // Odd notes are the returning 5 and have to keep their lane; even ones alternate between 8 and
    // A and have to change it.
    for (size_t i = 2; i < notes.size(); i++) CHECK((notes[i].lane == notes[i - 2].lane) == (i % 2 == 1));
}

TEST_CASE("a slurred note is a tap beside its hold, on hard only") {
    const Score score = read(head + "== A 2\nch C; you 5-------~8---~5--- | 3---------------\n");
    // The slurred notes are part of the first hold here, which leaves that hold and the note of
    // the second bar.
    CHECK(arrows(score, 1).player.size() == 2);
    const auto list = arrows(score, hard).player;
    REQUIRE(list.size() == 4);
    for (int tap : {1, 2}) {
        // The taps are at steps 8 and 12, where the slurred 8 and 5 begin, and the first note's
        // hold still lasts under them.
        CHECK(list[tap].at == 4 + tap * 4);
        CHECK(list[tap].start < list[0].start + list[0].hold);
        CHECK(list[tap].lane != list[0].lane);
    }
    CHECK(list[1].lane > list[2].lane); // as the tune does
}

TEST_CASE("from week to week every song is harder than the one before, and none lets the player wait for long") {
    const std::filesystem::path sources = SOURCES, weeks = sources / "assets/shared/weeks";
    const Grooves grooves = readGrooves(sources / "studio/sound/grooves.txt");
    std::ifstream order(weeks / "weekList.txt");
    // One value for each level, carried over from song to song and from week to week.
    double before[3] = {}, paceBefore[3] = {};
    for (std::string week; std::getline(order, week);) {
        std::ifstream in(weeks / (week + ".json"));
        const auto songs = nlohmann::json::parse(in)["songs"];
        for (const auto& song : songs) {
            std::string key = song[0];
            // A song's file is named after its title: "Two Bars" would be two-bars.txt.
            for (char& c : key) c = c == ' ' ? '-' : char(std::tolower(c));
            CAPTURE(key);
            Score score = readScore(sources / "studio/sound/songs" / (key + ".txt"), grooves);
            assignLanes(score, score.player.notes);
            for (int level = 0; level <= hard; level++) {
                CAPTURE(level);
                const auto list = arrows(score, level).player;
                const double now = effort(list);
                // The step up has to be more than .2, so two songs of nearly equal effort fail.
                CHECK(now > before[level] + .2);
                before[level] = now;
                CHECK(pace(score, list) > paceBefore[level]);
                paceBefore[level] = pace(score, list);
                CHECK(list[0].start < (key == "tutorial" ? 12 : 9)); // its intro explains the keys
                for (size_t i = 1; i < list.size(); i++) CHECK(list[i].start - list[i - 1].start < 10);
            }
        }
    }
    // If the list of weeks were empty or unreadable, the loop would check nothing and this would
    // fail.
    CHECK(before[hard] > 0);
}

TEST_CASE("the sample mod's arrows lie on the notes of the song that they are made for") {
    const std::filesystem::path sources = SOURCES;
    const Score score =
        readScore(sources / "studio/sound/songs/soundcheck.txt", readGrooves(sources / "studio/sound/grooves.txt"));
    std::ifstream in(sources / "mods/sample/data/soundcheck/soundcheck-sample.json");
    const auto chart = nlohmann::json::parse(in)["song"];
    for (const auto& section : chart["notes"])
        for (const auto& arrow : section["sectionNotes"]) {
            // Below 4 is the section's owner: lane 5 in a section that isn't the player's is
            // therefore the player's arrow.
            const bool player = (arrow[1] < 4) == section["mustHitSection"].get<bool>();
            const auto& sung = player ? score.player.notes : score.opponent.notes;
            const double start = arrow[0].get<double>() / 1000;
            CAPTURE(start);
            // Within a millisecond. It goes one way only: a note without an arrow is fine.
            CHECK(std::ranges::any_of(sung, [&](const Note& note) { return std::fabs(note.start - start) < .001; }));
        }
}
