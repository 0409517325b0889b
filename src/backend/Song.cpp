/*
 * Turns chart files into charts the game can use. The text is read, cut behind its last brace,
 * parsed and then mended in place by onLoadJson, which turns numeric text into numbers, drops
 * entries of the wrong shape and moves old events out of the notes. loadChart builds a file name
 * and goes through loadFromJson to loadFile, which also picks the asset folder of the stage and
 * notes where the chart lies. Those notes are the shared list homes, which fileOf searches later.
 */
#include "backend/Song.hpp"

#include "backend/Difficulty.hpp"
#include "backend/Paths.hpp"
#include "backend/StageData.hpp"
#include "core/Files.hpp"
#include "core/Json.hpp"
#include "core/TextTools.hpp"

#include <cmath>

namespace backend {

namespace {
constexpr std::string_view missingFile = "[file_contents,assets/data/";

// The first key from songKeys that has a file wins. When none has one, the error starts with
// missingFile and ends in a bracket, the form that explain takes apart.
std::string findChart(const std::string& name, const std::string& folder) {
    for (const std::string& key : Paths::songKeys(name))
        if (const auto file = Paths::songFile(folder, key + ".json")) return *file;
    throw Error(std::string(missingFile) + Paths::formatToSongPath(folder) + "/" + Paths::formatToSongPath(name) +
                ".json]");
}

ChartSong readChart(const std::string& file) {
    const auto text = files::read(file);
    if (!text) throw Error("Can't read " + file);
    // Without a brace rfind gives npos, and adding 1 wraps round to 0, so the parser gets an empty
    // text.
    const size_t end = text->rfind('}') + 1; // some files go on behind it
    const ChartSong chart(Song::parseJSONshit(text->substr(0, end)).to<Ref<Record>>());
    if (!chart) throw Error("No chart: " + file);
    Song::onLoadJson(chart);
    return chart;
}

// Where the charts in use lie, and under which title.
struct Home {
    // Weak, so that this list doesn't keep a chart alive. setFile clears out the dead ones.
    Weak<Record> chart;
    std::string file, title;
};
std::vector<Home> homes;

// Numbers may stand there as text.
void mendNumber(Value& value) {
    if (!value.isString()) return;
    const double number = parseFloat(value.asString());
    // Text that is no number gives NaN and stays as it was, while "150" becomes 150.
    if (!std::isnan(number)) value = number;
}

// Writes back just the fields that held text, so an absent field isn't created here.
void mendNumbers(const Fields& record, std::initializer_list<const char*> names) {
    for (const char* name : names) {
        Value value = record.get<Value>(name);
        if (!value.isString()) continue;
        mendNumber(value);
        record.set(name, value);
    }
}

bool isEventNote(const Value& lane) { return lane.isNumber() && lane.asNumber() < 0; }

bool isNoList(const Value& value) { return value.kind() != Kind::List; }

// Leaves a list of the chart with entries that are lists themselves, each with a number in front.
std::vector<Value>& mendEntries(const Fields& record, const char* name) {
    // The new list goes into the record itself, because the reference returned below points into
    // the list that the record holds.
    if (isNoList(record.get<Value>(name))) record.set(name, List<Value>());
    std::vector<Value>& entries = record.get<List<Value>>(name).data->items;
    std::erase_if(entries, [](const Value& entry) { return entry.size() == 0 || isNoList(entry); });
    // Needs the erasing before it: an empty entry would have no first item to mend.
    for (const Value& entry : entries) mendNumber(entry.to<Ref<ListData>>()->items[0]);
    return entries;
}

// The actions of an event are lists, too.
void mendEvents(const ChartSong& chart) {
    std::vector<Value>& events = mendEntries(chart, "events");
    std::erase_if(events, [](const Value& event) { return isNoList(event.at(1)); });
    for (const Value& event : events) std::erase_if(event.at(1).to<Ref<ListData>>()->items, isNoList);
}

void mendSection(const ChartSection& section) {
    mendNumbers(section, {"sectionBeats", "bpm"});
    for (const Value& entry : mendEntries(section, "sectionNotes")) {
        std::vector<Value>& note = entry.to<Ref<ListData>>()->items;
        // The lane comes first, since isEventNote takes numbers only: a lane of "-1" must be -1
        // before the next line asks. The third item of an event is its name and stays text, even
        // if it looks like a number.
        if (note.size() > 1) mendNumber(note[1]);
        if (note.size() > 2 && !isEventNote(note[1])) mendNumber(note[2]);
    }
}

// A chart without a list of events may hold them among the notes, on a lane below 0: [time, lane, name, value 1, value
// 2].
void moveEvents(const ChartSection& section, const List<Value>& events) {
    // The entry [5000, -1, "Hey!", "BF", "1"] leaves the notes and becomes the event [5000,
    // [["Hey!", "BF", "1"]]].
    std::erase_if(section.sectionNotes().data->items, [&](const Value& entry) {
        if (!isEventNote(entry.at(1))) return false;
        const List<Value> action = {entry.at(2), entry.at(3), entry.at(4)};
        events.push(List<Value>{entry.at(0), List<List<Value>>{action}});
        return true;
    });
}
} // namespace

void Song::construct(const std::string& song, const List<Value>& notes, double bpm) {
    this->song = song;
    this->notes = notes;
    this->bpm = bpm;
}

ChartSong Song::loadFromJson(const std::string& name, const std::string& folder) {
    const std::string file = findChart(name, folder.empty() ? name : folder);
    // A file of events is read and mended, but doesn't choose a stage folder and isn't noted in
    // homes.
    return name == "events" ? readChart(file) : loadFile(file);
}

ChartSong Song::loadFile(const std::string& file) {
    const ChartSong chart = readChart(file);
    if (chart.get<Value>("notes").kind() != Kind::List) chart.set("notes", List<Value>());
    StageData::loadDirectory(chart);
    setFile(chart, file);
    return chart;
}

std::string Song::fileOf(const ChartSong& chart) {
    // The same record under another title doesn't count, so a renamed chart has no file until
    // setFile is called again.
    for (const auto& [known, file, title] : homes)
        if (known.get() == chart.data && title == chart.song()) return file;
    return "";
}

void Song::setFile(const ChartSong& chart, const std::string& file) {
    // Takes out the chart's earlier entry too, so that a chart has one home at most and fileOf can
    // stop at the first match.
    std::erase_if(homes, [&](const Home& home) { return !home.chart || home.chart.get() == chart.data; });
    homes.push_back({chart.data, file, chart.song()});
}

ChartSong Song::loadChart(const std::string& song, const Maybe<int>& difficulty) {
    return loadFromJson(song + Difficulty::getFilePath(difficulty), song);
}

std::string Song::explain(const std::string& error) {
    if (!error.starts_with(missingFile)) return error;
    // Cuts the prefix and the closing bracket: what remains reads like "Missing file:
    // fresh/fresh-hard.json".
    return "Missing file: " + error.substr(missingFile.size(), error.size() - missingFile.size() - 1);
}

Value Song::parseJSONshit(const std::string& text) {
    const Value file = json::parse(text);
    return file.kind() == Kind::Record ? file.get("song") : Value();
}

void Song::onLoadJson(const ChartSong& chart) {
    // Older charts name this character in player3. The value moves over, and player3 is emptied.
    if (chart.get<Value>("gfVersion").isNull()) {
        chart.set("gfVersion", chart.get<Value>("player3"));
        chart.set("player3", nullptr);
    }
    mendNumbers(chart, {"bpm", "speed"});
    // Must be asked before mendEvents, which puts a list where there is none. If the chart had a
    // list, even an empty one, notes below lane 0 stay where they are.
    const bool hasNoList = chart.get<Value>("events").isNull();
    mendEvents(chart);
    for (const ChartSection& section : chart.notes()) {
        if (!section) continue;
        mendSection(section);
        if (hasNoList) moveEvents(section, chart.events());
    }
}

} // namespace backend

CLASS(backend::Song, "backend.Song", Object) {
    MEMBERS(song, notes, events, bpm, needsVoices, arrowSkin, splashSkin, gameOverChar, gameOverSound, gameOverLoop,
            gameOverEnd, disableNoteRGB, speed, stage, player1, player2, gfVersion);
    STATICS(loadFromJson, parseJSONshit, onLoadJson);
}
