/*
 * Turns a score into the JSON charts of a song: one for each difficulty, and one more when the
 * score names a part for shots. A bar becomes a section, and turns() first settles whose it is.
 * That has to come before the arrows go in, because the number of an arrow's lane depends on the
 * side its section belongs to.
 */
#include "chart.hpp"
#include "arrows.hpp"
#include <algorithm>
#include <cmath>
#include <fmt/format.h>
#include <fstream>
#include <nlohmann/json.hpp>
#include <stdexcept>

namespace {

using Json = nlohmann::ordered_json;

// Rounds up to a whole microsecond. Taking off .01 first keeps floating-point dust from adding
// one: .5 s gives ceil(499999.99) / 1000 = 500. At zero ceil gives -0, which max turns into a
// plain 0.
double milliseconds(double seconds) { return std::max(0.0, std::ceil(seconds * 1e6 - .01)) / 1000; }

// Whose turn each bar is. The camera looks ahead in rests, and changes sides every two bars of a duet.
std::vector<bool> turns(const Score& score) {
    const int bars = score.steps() / score.bar;
    std::vector<int> opponent(bars), player(bars);
    for (const Note& note : score.opponent.notes) opponent[note.at / score.bar]++;
    for (const Note& note : score.player.notes) player[note.at / score.bar]++;
    std::vector<bool> turns(bars);
    // Runs backwards, so that a rest takes the side of the bar after it. Bars with 5 and 3 notes
    // make a duet (6 > 5), those with 4 and 2 don't. `duet` counts from the duet's end and the
    // side flips at 3, 5, 7: six such bars before one of the opponent's go opponent twice, player
    // twice, opponent twice.
    for (int bar = bars, duet = 0; bar--;) {
        const bool later = bar + 1 < bars && turns[bar + 1];
        const bool both = std::min(opponent[bar], player[bar]) * 2 > std::max(opponent[bar], player[bar]);
        duet = both ? duet + 1 : 0;
        if (both) turns[bar] = later != (duet > 1 && duet % 2 == 1);
        else turns[bar] = opponent[bar] == player[bar] ? later : player[bar] > opponent[bar];
    }
    return turns;
}

Json emptySections(const Score& score) {
    Json sections = Json::array();
    for (bool player : turns(score))
        sections.push_back(
            {{"sectionNotes", Json::array()}, {"sectionBeats", score.bar / score.beat}, {"mustHitSection", player}});
    return sections;
}

Json sections(const Score& score, int difficulty) {
    Json sections = emptySections(score);
    auto add = [&](const std::vector<Arrow>& arrows, bool player) {
        for (const Arrow& arrow : arrows) {
            Json& section = sections[arrow.at / score.bar];
            // Lanes 0 to 3 belong to the section's own side, 4 to 7 to the other: the player's
            // lane 2 in a bar of the opponent is written as 6.
            const int side = section["mustHitSection"] == player ? 0 : 4;
            section["sectionNotes"].push_back({milliseconds(arrow.start), arrow.lane + side, milliseconds(arrow.hold)});
        }
    };
    const auto [opponent, player] = arrows(score, difficulty);
    add(opponent, false);
    add(player, true);
    return sections;
}

// Pico fires to both sides in turn: lane 3 is the other one.
Json shots(const Score& score) {
    Json sections = emptySections(score);
    int last = -1, lane = 0;
    // score.shots has to name one of the parts, and the notes of a chord must stand next to each
    // other in it.
    for (const Note& note : std::ranges::find(score.parts, score.shots, &Part::name)->notes) {
        if (note.at == last) continue; // another tone of the same chord
        last = note.at;
        sections[note.at / score.bar]["sectionNotes"].push_back({milliseconds(note.start), lane, 0});
        lane = 3 - lane;
    }
    return sections;
}

Json events(const Score& score) {
    Json events = Json::array();
    for (const Event& event : score.events)
        events.push_back(
            {milliseconds(event.start), Json::array({Json::array({event.name, event.value1, event.value2})})});
    return events;
}

void write(const std::filesystem::path& file, const Score& score, double speed, const Json& notes, const Json& events) {
    const Json song = {
        {"song", score.title},
        {"notes", notes},
        {"events", events},
        {"bpm", score.bpm},
        {"needsVoices", true},
        {"speed", speed},
        {"stage", score.cast.stage},
        {"player1", score.cast.player},
        {"player2", score.cast.opponent},
        {"gfVersion", score.cast.girlfriend},
    };
    std::ofstream out(file);
    out << Json{{"song", song}}.dump() << '\n';
    // Flushing first brings out errors of buffered writes; a file that didn't open fails here too.
    if (!out.flush()) throw std::runtime_error(fmt::format("{}: cannot write it", file.string()));
}

} // namespace

void writeCharts(const Score& score, const std::filesystem::path& folder) {
    std::filesystem::create_directories(folder);
    for (int level = 0; level <= hard; level++) {
        const auto name = fmt::format("{}{}.json", folder.filename().string(), difficulties[level].suffix);
        write(folder / name, score, score.speeds[level], sections(score, level), events(score));
    }
    if (!score.shots.empty()) write(folder / "picospeaker.json", score, 1, shots(score), Json::array());
}
