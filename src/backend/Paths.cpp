/*
 * Finds where content lies by trying folders in a fixed order: the current mod, the global mods,
 * the mods folder itself, then the game's own assets. Most names pass through findInMods for the
 * mods and through place for the answer when nothing was found, so a caller gets a path in either
 * case and must check that it exists. setCurrentLevel changes what getPath finds, as it adds a
 * level's folder before the shared one. Songs need a further step, because one title can stand for
 * several folder names, which songKeys lists.
 */
#include "backend/Paths.hpp"

#include "backend/Mods.hpp"
#include "core/Files.hpp"
#include "core/TextTools.hpp"
#include "engine/window/Assets.hpp"

#include <filesystem>

namespace backend {

namespace {
// Where a name from outside lies below a folder, found or not. One that leads out of the game's folders ends there.
std::string place(const std::string& folder, const std::string& name) {
    auto path = files::inside(folder + name);
    if (!path) {
        // Under a leading "/" normalising swallows every ".." that would climb higher:
        // "../../a.txt" becomes "/a.txt", and below "mods/" that gives "mods/a.txt".
        const auto clamped = std::filesystem::path("/" + replaceAll(name, "\\", "/")).lexically_normal();
        path = files::inside(folder + clamped.string().substr(1)).value_or(folder); // a link may lead out
    }
    return files::find(*path).value_or(*path);
}

// The key below the current mod, then the global ones.
std::optional<std::string> findInMods(const std::string& key) {
    // Without this check an empty name would search the mods folder itself before the global mods.
    if (!Mods::currentModDirectory.empty())
        if (auto found = Paths::find("mods/" + Mods::currentModDirectory + "/" + key)) return found;
    for (const std::string& mod : Mods::globalMods)
        if (auto found = Paths::find("mods/" + mod + "/" + key)) return found;
    return {};
}

// Unlike modFolders, this ends in assets/ rather than in mods/ when no mod has the key.
std::string modOr(const std::string& key) {
    return findInMods(key).value_or(Paths::find("mods/" + key).value_or(place("assets/", key)));
}
} // namespace

std::optional<std::string> Paths::find(const std::string& path) { return files::findInside(path); }

std::string Paths::getPath(const std::string& file, const std::string& type, const std::string& library,
                           bool modsAllowed) {
    if (modsAllowed)
        if (auto found = find(modFolders(library.empty() ? file : library + "/" + file))) return *found;
    if (!library.empty()) return getLibraryPath(file, library);
    // "shared" is left out as the last line covers it. For the level "abc" the id is
    // "week_assets:assets/abc/" and the file.
    if (currentLevel && !currentLevel->empty() && *currentLevel != "shared") {
        const std::string id = getLibraryPathForce(file, "week_assets", *currentLevel);
        if (Assets::exists(id, type)) return id;
    }
    return getSharedPath(file);
}

std::string Paths::getLibraryPath(const std::string& file, const std::string& library) {
    return library == "shared" ? getSharedPath(file) : getLibraryPathForce(file, library);
}

std::string Paths::getLibraryPathForce(const std::string& file, const std::string& library, const std::string& level) {
    return library + ":assets/" + (level.empty() ? library : level) + "/" + file;
}

std::string Paths::getSharedPath(const std::string& file) { return place("assets/shared/", file); }

std::string Paths::mods(const std::string& key) { return place("mods/", key); }

std::string Paths::modFolders(const std::string& key) { return findInMods(key).value_or(mods(key)); }

// Lower case, because the name becomes a folder in the paths built from it.
void Paths::setCurrentLevel(const std::string& name) { currentLevel = toLower(name); }

std::string Paths::txt(const std::string& key, const std::string& library) {
    return getPath("data/" + key + ".txt", "TEXT", library);
}
std::string Paths::xml(const std::string& key, const std::string& library) {
    return getPath("data/" + key + ".xml", "TEXT", library);
}
std::string Paths::json(const std::string& key, const std::string& library) {
    return getPath("data/" + key + ".json", "TEXT", library);
}
std::string Paths::shaderFragment(const std::string& key, const std::string& library) {
    return getPath("shaders/" + key + ".frag", "TEXT", library);
}
std::string Paths::shaderVertex(const std::string& key, const std::string& library) {
    return getPath("shaders/" + key + ".vert", "TEXT", library);
}
std::string Paths::lua(const std::string& key, const std::string& library) {
    return getPath(key + ".lua", "TEXT", library);
}

std::string Paths::video(const std::string& key) { return modOr("videos/" + key + "." + VIDEO_EXT); }

std::string Paths::font(const std::string& key) { return modOr("fonts/" + key); }

std::string Paths::modsSounds(const std::string& folder, const std::string& key) {
    return modFolders(folder + "/" + key + "." + SOUND_EXT);
}

bool Paths::fileExists(const std::string& key, const std::string& type, bool ignoreMods, const std::string& library) {
    // In the mods a file of the name is enough; the type counts only for the game's own assets.
    if (!ignoreMods && (findInMods(key) || find("mods/" + key))) return true;
    return Assets::exists(getPath(key, type, library));
}

Maybe<std::string> Paths::getTextFromFile(const std::string& key, bool ignoreMods) {
    if (!ignoreMods)
        if (const auto file = files::reachable(modFolders(key)))
            if (auto text = files::read(*file)) return *text;
    // The shared text comes before the level's: getPath is reached only when the shared folder has
    // no readable file of that name.
    if (auto text = files::read(getSharedPath(key))) return *text;
    const std::string id = getPath(key);
    if (Assets::exists(id, "TEXT")) return Assets::getText(id);
    return {};
}

std::string Paths::formatToSongPath(const std::string& name) {
    std::string key = replaceAll(name, " ", "-");
    // One mark of each group is handled per call. "Don't Stop!" gives "dont-stop!", and a second
    // call gives "dont-stop".
    if (const size_t at = key.find_first_of("~&\\;:<>#"); at != key.npos) key[at] = '-';
    if (const size_t at = key.find_first_of(".,'\"%?!"); at != key.npos) key.erase(at, 1);
    return toLower(key);
}

std::vector<std::string> Paths::songKeys(const std::string& name) {
    const std::string allMarks = toLower(replaceAll(name, " ", "-"));
    std::vector<std::string> keys;
    const auto add = [&](const std::string& key) {
        if (std::ranges::find(keys, key) != keys.end()) return false;
        keys.push_back(key);
        return true;
    };
    if (name == allMarks) add(name); // it is a key already
    // Repeats until a pass changes nothing, which add reports as a duplicate. It must end, since
    // each pass that changes the key leaves fewer marks. "Don't Stop!" yields "dont-stop!",
    // "dont-stop" and at last "don't-stop!" with all its marks.
    for (std::string key = formatToSongPath(name); add(key); key = formatToSongPath(key)) {}
    add(allMarks);
    return keys;
}

std::string Paths::songFolder(const std::string& song) {
    // The first spelling with a folder in the mods or the shared data wins. If none has one, the
    // plain key is returned, so the result may name a folder that doesn't exist.
    for (const std::string& key : songKeys(song))
        if (find(modFolders("data/" + key)) || find(getSharedPath("data/" + key))) return key;
    return formatToSongPath(song);
}

std::optional<std::string> Paths::songFile(const std::string& song, const std::string& name) {
    for (const std::string& key : songKeys(song)) {
        const std::string file = "data/" + key + "/" + name;
        // Both places are tried for one spelling before the next, so a likelier name in the game's
        // assets beats a less likely one in a mod.
        for (const std::string& place : {modFolders(file), getPath(file)})
            if (const auto found = Assets::fileOf(place)) return *found;
    }
    return {};
}

} // namespace backend
