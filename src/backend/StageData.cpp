/*
 * Reads stage files and settles which asset folder the next song uses. loadDirectory takes the
 * stage that a chart names, or asks vanillaSongStage for one by the song's title, then has
 * getStageFile look for its file. The result is left in the static forceNextDirectory, so it has
 * to run before whoever loads the song's assets reads that field.
 */
#include "backend/StageData.hpp"

#include "backend/Paths.hpp"
#include "core/Files.hpp"
#include "core/Json.hpp"
#include "core/TextTools.hpp"
#include "core/Trace.hpp"

#include <map>

namespace backend {

List<double> StageFileData::pair(const char* name, double x, double y) const {
    // A list with fewer than two numbers counts as absent: for the boyfriend, [500] gives 770, 100
    // and not 500, 100.
    const auto values = get<List<double>>(name);
    return values.size() >= 2 ? values : List<double>{x, y};
}

// A complete stage file with plain values. Its positions, zoom and camera speed repeat the
// defaults in the getters of StageFileData, so a change to one belongs in the other.
StageFileData StageData::dummy() {
    const auto pair = [](double x, double y) { return List<double>{x, y}; };
    return StageFileData(new Record{{"directory", ""},
                                    {"defaultZoom", 0.9},
                                    {"isPixelStage", false},
                                    {"stageUI", "normal"},
                                    {"boyfriend", pair(770, 100)},
                                    {"girlfriend", pair(400, 130)},
                                    {"opponent", pair(100, 100)},
                                    {"hide_girlfriend", false},
                                    {"camera_boyfriend", pair(0, 0)},
                                    {"camera_opponent", pair(0, 0)},
                                    {"camera_girlfriend", pair(0, 0)},
                                    {"camera_speed", 1}});
}

StageFileData StageData::getStageFile(const std::string& stage) {
    const std::string name = "stages/" + stage + ".json";
    auto text = files::read(Paths::modFolders(name));
    // Shared assets are asked only when the mods have no readable file, so a mod can replace a
    // stage of the same name.
    if (!text) text = files::read(Paths::getSharedPath(name));
    return text ? json::parseLenient(*text).to<StageFileData>() : StageFileData();
}

void StageData::loadDirectory(const ChartSong& chart) {
    const Value named = chart.get<Value>("stage");
    // The title is brought into the form of the table's keys: "Satin Panties" becomes
    // "satin-panties", which gives "limo".
    const std::string stage =
        named.isNull() ? vanillaSongStage(replaceAll(toLower(chart.song()), " ", "-")) : named.toString();
    // Reset before the reading, so that a missing or broken stage file doesn't leave the folder of
    // the song before.
    forceNextDirectory = std::string();
    try {
        if (const StageFileData file = getStageFile(stage))
            forceNextDirectory = file.get<Value>("directory").to<Maybe<std::string>>();
    } catch (const Error& error) { trace("Stage " + stage + ": " + error.message); }
}

std::string StageData::vanillaSongStage(const std::string& song) {
    static const std::map<std::string_view, const char*> stages = {
        {"spookeez", "spooky"}, {"south", "spooky"},  {"monster", "spooky"},    {"pico", "philly"},
        {"blammed", "philly"},  {"philly", "philly"}, {"milf", "limo"},         {"satin-panties", "limo"},
        {"high", "limo"},       {"cocoa", "mall"},    {"eggnog", "mall"},       {"winter-horrorland", "mallEvil"},
        {"senpai", "school"},   {"roses", "school"},  {"thorns", "schoolEvil"}, {"ugh", "tank"},
        {"guns", "tank"},       {"stress", "tank"},   {"philly-nice", "philly"}};
    // Needs an exact match with a key in lower case with dashes. Other songs get "stage".
    const auto found = stages.find(song);
    return found == stages.end() ? "stage" : found->second;
}

} // namespace backend

CLASS(backend::StageData, "backend.StageData") {
    STATICS(dummy, getStageFile, loadDirectory, vanillaSongStage, forceNextDirectory);
}
