/*
 * Finds the week files of the game and its mods and keeps those on offer. reloadWeekFiles empties
 * the shared weeksLoaded and weeksList, then walks the directories and passes each candidate to
 * offer, directly or through addWeek. offer parses the file, makes a WeekData from it and enters
 * it in both, so that a name in the list leads to its week in the map. getCurrentWeek goes that
 * way with the number of the story week, which is a place in the list and so depends on the order
 * of loading.
 */
#include "backend/WeekData.hpp"

#include "backend/Mods.hpp"
#include "backend/Paths.hpp"
#include "core/Files.hpp"
#include "core/Json.hpp"
#include "core/TextTools.hpp"
#include "core/Trace.hpp"
#include "states/PlayState.hpp"

#include <set>

namespace backend {

namespace {
constexpr int baseDirectories = 2; // mods/ and the shared assets, before those of the mods
// Files are met more than once in a reload, by list and by folder. This keeps a broken one from
// being parsed and traced again.
std::set<std::string> broken;      // files of this reload that were complained about

std::vector<std::string> linesIn(const std::string& path) {
    const auto found = Paths::find(path);
    const auto text = found ? files::read(*found) : std::nullopt;
    return text ? linesOf(*text) : std::vector<std::string>();
}

// Registers the first file of that name that is offered in this mode. A broken one costs only itself.
void offer(const std::string& name, const std::string& path, const std::string& directory, bool fromMod,
           bool isStoryMode) {
    // The first file to register a name keeps it, so the order of the directories decides between
    // files of the same name.
    if (WeekData::weeksLoaded.has(name) || broken.contains(path)) return;
    try {
        const WeekFileData file = WeekData::getWeekFile(path);
        if (!file) return;
        const auto week = make<WeekData>(file, name);
        // For "mods/abc/", which has 9 characters, this takes 3 from place 5: "abc".
        if (fromMod) week->folder = directory.substr(5, directory.size() - 6); // between "mods/" and "/"
        // Leaves before registering, so a hidden week doesn't take up its name: a later directory
        // may still offer one.
        if (isStoryMode ? week->hideStoryMode : week->hideFreeplay) return;
        WeekData::weeksLoaded.set(name, week);
        WeekData::weeksList.push(name);
    } catch (const Error& error) {
        trace(path + ": " + error.message);
        broken.insert(path);
    }
}

// Song entries that name a song; the menus give the rest its defaults.
List<List<Value>> songsOf(const List<List<Value>>& entries) {
    const List<List<Value>> songs;
    for (const List<Value>& entry : entries)
        if (entry && !entry[0].isNull()) songs.push(entry);
    return songs;
}
} // namespace

// Fills gaps in a copy, so the entry in the file's own list stays as it was.
List<Value> WeekFileData::song(size_t place) const {
    const List<Value> song;
    if (const List<Value> entry = songs()[place])
        for (const Value& part : entry) song.push(part);
    if (song[0].isNull()) song.set(0, "");
    const bool hasIcon = !song[1].isNull();
    if (!hasIcon) song.set(1, "dad");
    // The colour goes with the icon: without an icon it is replaced even if it was complete.
    // ["Fresh", null, [1, 2, 3]] becomes ["Fresh", "dad", [146, 113, 253]]. A colour of fewer than
    // three parts is replaced as well.
    if (!hasIcon || song[2].kind() != Kind::List || song[2].size() < 3) song.set(2, List<Value>{146, 113, 253});
    return song;
}

void WeekData::construct(const WeekFileData& file, const std::string& name) {
    // For a week from a mod, offer overwrites this afterwards with the name of the mod's
    // directory.
    folder = file.get("folder", folder);
    songs = songsOf(file.songs());
    weekCharacters = file.weekCharacters();
    weekBackground = file.weekBackground();
    weekBefore = file.weekBefore();
    storyName = file.storyName();
    weekName = file.weekName();
    freeplayColor = file.freeplayColor();
    startUnlocked = file.startUnlocked();
    hiddenUntilUnlocked = file.hiddenUntilUnlocked();
    hideStoryMode = file.hideStoryMode();
    hideFreeplay = file.hideFreeplay();
    difficulties = file.difficulties();
    fileName = name;
}

// The template for a new week, parsed afresh on each call.
WeekFileData WeekData::createWeekFile() {
    return json::parse(R"({
        "songs": [["Soundcheck", "dad", [146, 113, 253]], ["Fresh", "dad", [146, 113, 253]],
                  ["Feather Duel", "dad", [146, 113, 253]]],
        "hiddenUntilUnlocked": false,
        "hideFreeplay": false,
        "weekBackground": "stage",
        "difficulties": "",
        "weekCharacters": ["dad", "bf", "gf"],
        "storyName": "Your New Week",
        "weekName": "Custom Week",
        "freeplayColor": [146, 113, 253],
        "hideStoryMode": false,
        "weekBefore": "tutorial",
        "startUnlocked": true
    })")
        .to<WeekFileData>();
}

WeekFileData WeekData::getWeekFile(const std::string& path) {
    const auto found = Paths::find(path);
    const auto text = found ? files::read(*found) : std::nullopt;
    // No file gives an empty result, which offer passes over without a word. A broken one throws,
    // which offer catches.
    return text ? json::parseLenient(*text).to<WeekFileData>() : WeekFileData();
}

void WeekData::reloadWeekFiles(bool isStoryMode) {
    weeksList = {};
    weeksLoaded = {};
    // Forgotten at each reload, so a file that was mended meanwhile gets another chance.
    broken.clear();
    // These two must stay in front and match baseDirectories, since a place from there on marks a
    // mod.
    std::vector<std::string> directories = {"mods/", "assets/shared/"};
    for (const std::string& mod : Mods::enabled()) directories.push_back("mods/" + mod + "/");

    // The game's own list goes first and is looked up in each directory, so its weeks lead the
    // list in that order, even where a mod supplies the file.
    for (const std::string& name : linesIn("assets/shared/weeks/weekList.txt"))
        for (size_t i = 0; i < directories.size(); ++i)
            offer(name, directories[i] + "weeks/" + name + ".json", directories[i], i >= baseDirectories, isStoryMode);

    for (size_t i = 0; i < directories.size(); ++i) {
        const std::string folder = directories[i] + "weeks/";
        const auto add = [&](const std::string& name) {
            addWeek(name, folder + name + ".json", directories[i], int(i), baseDirectories);
        };
        // Listed names go before the folder's remaining files, so a mod can set the order of its
        // weeks. Names met again are turned away by offer.
        for (const std::string& name : linesIn(folder + "weekList.txt")) add(name);
        for (const std::string& file : files::list(Paths::find(folder).value_or(folder)))
            if (file.ends_with(".json")) add(file.substr(0, file.size() - 5));
    }
}

void WeekData::addWeek(const std::string& name, const std::string& path, const std::string& directory, int index,
                       int baseDirectories) {
    offer(name, path, directory, index >= baseDirectories, states::PlayState::isStoryMode);
}

Maybe<std::string> WeekData::getWeekFileName() {
    const int week = states::PlayState::storyWeek;
    // A number outside the list gives no name, and getCurrentWeek then gives null.
    if (week < 0 || size_t(week) >= weeksList.size()) return {};
    return weeksList[size_t(week)];
}

Ref<WeekData> WeekData::getCurrentWeek() {
    const auto name = getWeekFileName();
    return name ? weeksLoaded.get(*name) : nullptr;
}

// Without a week the current mod directory is emptied, so that of an earlier week doesn't linger.
void WeekData::setDirectoryFromWeek(const Ref<WeekData>& week) { Mods::currentModDirectory = week ? week->folder : ""; }

} // namespace backend

CLASS(backend::WeekData, "backend.WeekData", Object) {
    MEMBERS(folder, songs, weekCharacters, weekBackground, weekBefore, storyName, weekName, freeplayColor,
            startUnlocked, hiddenUntilUnlocked, hideStoryMode, hideFreeplay, difficulties, fileName);
    STATICS(weeksLoaded, weeksList, createWeekFile, getWeekFile, reloadWeekFiles, addWeek, getCurrentWeek,
            getWeekFileName, setDirectoryFromWeek);
}
