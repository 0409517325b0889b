/*
 * Finds the mod folders, keeps their order and on/off state in a text list, and tells which mods
 * apply to a file lookup. `updateModList` merges the stored list with the folders on disk and
 * `saveList` stores the result; `parseList` does that refresh once per screen and then serves
 * `enabled`. From the enabled mods come `globalMods` and `currentModDirectory`, which
 * `directoriesWithFile` reads as they stand: `pushGlobalMods` and `loadTopMod` have to run again
 * after the list changes.
 */
#include "backend/Mods.hpp"

#include "backend/Paths.hpp"
#include "core/Files.hpp"
#include "core/Json.hpp"
#include "core/TextTools.hpp"
#include "core/Trace.hpp"
#include "engine/FlxG.hpp"

#include <filesystem>
#include <set>

namespace backend {

namespace {
constexpr const char* listFile = "modsList.txt";

// Where the file can't be written, the list lies in the save, under the name of this folder: others may have another.
Ref<Record> save() { return FlxG::save ? Ref<Record>(FlxG::save->data) : nullptr; }

std::string nameInSave() {
    std::error_code ignored;
    // With an error code, `current_path` gives an empty path on failure and doesn't throw.
    return "modsList " + std::filesystem::current_path(ignored).string();
}

std::string listText() {
    // A text in the save wins over the file, even an empty one: `saveList` leaves it there just
    // while the file can't be written.
    const Value own = save() ? save()->get(nameInSave()) : Value();
    return own.isString() ? own.toString() : files::read(listFile).value_or("");
}

struct Entry {
    std::string folder;
    bool enabled;
};

std::vector<Entry> readEntries() {
    std::vector<Entry> entries;
    for (const std::string& line : linesOf(listText())) {
        const auto parts = split(line, "|");
        // "a|1" is on; "a|0" and a bare "a" are off. Lines without a folder name are skipped.
        if (!trim(parts[0]).empty()) entries.push_back({std::string(parts[0]), parts.size() > 1 && parts[1] == "1"});
    }
    return entries;
}

bool isModFolder(const std::string& name) {
    const std::string path = "mods/" + name;
    // The path must come back from `files::inside` unchanged, so a name that would resolve to some
    // other place is refused.
    return files::inside(path, {"mods"}) == path && files::isFolder(path);
}

// A line of the list has no room for some names.
bool canBeListed(const std::string& name) {
    // `readEntries` would cut "a|b" down to "a", and a line break would make two entries of one
    // name.
    if (name.find_first_of("|\n\r") == name.npos && trim(name) == name) return true;
    static std::set<std::string> told;
    // `insert` reports whether the name is new, so each is traced once per run, however often the
    // folders are listed.
    if (told.insert(name).second) trace("No mod: mods/" + name + ", because of its name");
    return false;
}
} // namespace

List<std::string> Mods::getModDirectories() {
    List<std::string> names;
    // Ignored names are compared in lower case, so "Songs" is left out as well. `canBeListed`
    // comes last because it traces: plain files and ignored folders cause no message.
    for (const std::string& name : files::list("mods"))
        if (isModFolder(name) && !ignoreModFolders.contains(toLower(name)) && canBeListed(name)) names.push(name);
    return names;
}

void Mods::updateModList() {
    files::tidy(listFile);
    std::set<std::string> taken;
    std::string lines;
    const auto take = [&](const Entry& entry) {
        // Drops folders that are gone, and every repeat of a name: the first entry decides its
        // place and state.
        if (!isModFolder(entry.folder) || !taken.insert(entry.folder).second) return;
        lines += (lines.empty() ? "" : "\n") + entry.folder + (entry.enabled ? "|1" : "|0");
    };
    // Listed mods go first and keep their order and state; new folders follow, switched on. With
    // "b|0" and "gone|1" listed and the folders a and b on disk, the result is "b|0", "a|1".
    for (const Entry& entry : readEntries()) take(entry);
    for (const std::string& folder : getModDirectories()) take({folder, true});
    saveList(lines);
    updatedOnState = true;
}

void Mods::saveList(const std::string& lines) {
    const std::string name = nameInSave();
    const Value before = save() ? save()->get(name) : Value();
    // Stays null when the file holds the list; otherwise it becomes the copy for the save.
    Value own;
    try {
        // An unchanged file isn't written again. A missing one differs from any text, so even an
        // empty list creates it.
        if (files::read(listFile) != lines) files::write(listFile, lines);
    } catch (const Error& error) {
        // An earlier copy in the save means that writing failed before, so the message isn't
        // repeated at each refresh.
        if (before.isNull()) trace(error.message);
        own = lines;
    }
    if (!save() || before == own) return;
    // Once the file can be written again, the copy must go, or `listText` would go on preferring
    // it.
    own.isNull() ? save()->remove(name) : save()->set(name, own);
    FlxG::save->flushSoon();
}

Ref<Record> Mods::parseList() {
    // `MusicBeatState::create` clears the flag, so folders added meanwhile appear on the next
    // screen. `updateModList` uses `readEntries` and not this method, which would call it again.
    if (!updatedOnState) updateModList();
    const List<std::string> enabled, disabled, all;
    for (const Entry& entry : readEntries()) {
        all.push(entry.folder);
        (entry.enabled ? enabled : disabled).push(entry.folder);
    }
    return new Record{{"enabled", enabled}, {"disabled", disabled}, {"all", all}};
}

List<std::string> Mods::pushGlobalMods() {
    // Begins empty, so that mods switched off since the last call drop out.
    globalMods = {};
    for (const std::string& mod : enabled())
        if (const Ref<Record> pack = getPack(mod); pack && pack->get("runsGlobally").to<bool>()) globalMods.push(mod);
    return globalMods;
}

void Mods::loadTopMod() {
    const List<std::string> mods = enabled();
    currentModDirectory = mods[0];
}

Ref<Record> Mods::getPack(const std::string& folder) {
    // A broken pack is traced and then looks like a missing one; callers that must tell them apart
    // use `readPack`.
    try {
        return readPack(folder);
    } catch (const Error& error) { trace(folder + "/pack.json: " + error.message); }
    return nullptr;
}

Ref<Record> Mods::readPack(const std::string& folder) {
    const auto text = files::read(Paths::mods(folder + "/pack.json"));
    return text ? json::parseLenient(*text).to<Ref<Record>>() : nullptr;
}

List<std::string> Mods::directoriesWithFile(const std::string& path, const std::string& file, Or<bool, true> mods) {
    // Goes from the general to the specific: the given path, the global mods, mods/ itself, then
    // the current mod. Callers can let later files override earlier ones.
    std::vector<std::string> places = {path + file};
    if (mods) {
        for (const std::string& mod : globalMods) places.push_back("mods/" + mod + "/" + file);
        places.push_back("mods/" + file);
        if (!currentModDirectory.empty()) places.push_back("mods/" + currentModDirectory + "/" + file);
    }
    const List<std::string> found;
    // A current mod that is also global appears once, at its earlier place among the global mods.
    for (const std::string& place : places)
        if (const auto there = Paths::find(place); there && !found.contains(*there)) found.push(*there);
    return found;
}

List<std::string> Mods::mergeAllTextsNamed(const std::string& file, const std::string& defaultDirectory,
                                           bool allowDuplicates) {
    std::string base(defaultDirectory.empty() ? "assets/shared/" : trim(defaultDirectory));
    // "data" becomes "assets/data/", and no directory at all means "assets/shared/". The slash is
    // needed because `directoriesWithFile` joins path and file without one.
    if (!base.ends_with('/')) base += '/';
    if (!base.starts_with("assets/")) base = "assets/" + base;

    // Without `allowDuplicates` a repeated line keeps the place of its first appearance. Blank
    // lines are dropped either way.
    const List<std::string> merged;
    for (const std::string& path : directoriesWithFile(base, file))
        for (const std::string& line : linesOf(files::read(path).value_or("")))
            if (!line.empty() && (allowDuplicates || !merged.contains(line))) merged.push(line);
    return merged;
}

} // namespace backend

CLASS(backend::Mods, "backend.Mods") {
    STATICS(currentModDirectory, globalMods, ignoreModFolders, updatedOnState, updateModList, parseList,
            getModDirectories, pushGlobalMods, getGlobalMods, loadTopMod, getPack, directoriesWithFile,
            mergeAllTextsNamed);
}
