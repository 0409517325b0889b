/*
 * Lets scripts keep save files and check, read, write, list and delete ordinary files. Open saves
 * live in PlayState's modchartSaves: initSaveData puts them there, and the other save calls look
 * them up by name and complain if it hasn't run. Checking, saving and listing ask files::reachable
 * about a path before touching it. saveFile and deleteFile report trouble as a message and false,
 * so a script goes on running.
 */
#include "backend/CoolUtil.hpp"
#include "backend/Paths.hpp"
#include "core/Files.hpp"
#include "core/TextTools.hpp"
#include "engine/values/FlxSave.hpp"
#include "engine/window/Assets.hpp"
#include "states/PlayState.hpp"
#include "vexillua/BriskoLua.hpp"
#include "vexillua/Callbacks.hpp"

#include <filesystem>

namespace vexillua {

using backend::Paths;
using states::PlayState;

namespace {
// Save files belong below the game's own, and the player's settings and scores are none of them.
bool mayBeSaved(const std::string& name, const std::string& folder) {
    // Turns true at the first part that isn't empty. "mods/a" is therefore below the game's own
    // folder, while "" and "/" are not, and then the name has to differ from the two reserved
    // ones.
    bool below = false;
    // Backslashes are turned before the split, or `a\..\b` would pass as a single part instead of
    // being refused for its "..".
    const std::string path = replaceAll(folder, "\\", "/");
    for (const std::string_view part : split(path, "/")) {
        if (part == "..") return false;
        below |= !part.empty();
    }
    // The name is compared in the form that FlxSave::validate gives it, so another spelling that
    // comes down to a reserved name is refused too.
    const std::string slot = FlxSave::validate(name);
    return below || (slot != "brisko" && slot != "controls_v3");
}

void initSaveData(const std::string& name, const Maybe<std::string>& given) {
    const auto saves = PlayState::instance->modchartSaves;
    // A second call for the same name keeps the save that is open, along with values that haven't
    // been flushed yet.
    if (saves.has(name)) return BriskoLua::luaTrace("initSaveData: Save file already initialized: " + name);
    const std::string folder = given.value_or("vexilenginemods");
    if (!mayBeSaved(name, folder))
        return complain("initSaveData: Not a place for a script's save file: " + folder + "/" + name);
    const auto save = make<FlxSave>();
    save->bind(name, backend::CoolUtil::getSavePath() + "/" + folder);
    saves.set(name, save);
}

// The save file of that name, once it is initialized.
Ref<FlxSave> find(const std::string& callback, const std::string& name) {
    const auto save = PlayState::instance->modchartSaves.get(name);
    if (!save) complain(callback + ": Save file not initialized: " + name);
    return save;
}

void flushSaveData(const std::string& name) {
    if (const auto save = find("flushSaveData", name)) save->flush();
}

// The default is returned in two cases: the field is missing, which is silent, or the save was
// never initialized, which also brings a message.
Value getDataFromSave(const std::string& name, const std::string& field, const Value& otherwise) {
    const auto save = find("getDataFromSave", name);
    return save && save->data->has(field) ? save->data->get(field) : otherwise;
}

// Changes the data in memory; flushSaveData is the call that writes it out.
void setDataFromSave(const std::string& name, const std::string& field, const Value& value) {
    if (const auto save = find("setDataFromSave", name)) save->data->set(field, value);
}

void eraseSaveData(const std::string& name) {
    if (const auto save = find("eraseSaveData", name)) save->erase();
}

// The file or folder there, if scripts may reach it.
std::optional<std::string> reach(const std::string& path) {
    // An empty result means either that the path is out of bounds or that nothing is there;
    // callers treat both alike.
    const auto plain = files::reachable(path);
    return plain ? files::find(*plain) : plain;
}

// Searches the mod folders, then assets/shared/, then assets/, and stops at the first hit. An
// absolute path is tried just as it stands.
bool checkFileExists(const std::string& name, bool absolute) {
    if (absolute) return reach(name).has_value();
    return reach(Paths::modFolders(name)) || reach("assets/shared/" + name) || reach("assets/" + name);
}

// The handler belongs to the whole function, so the errors thrown below end as a message and
// false. "a/b.txt" becomes "mods/a/b.txt", and mods/a must exist already because no folder is made
// here.
bool saveFile(const std::string& path, const std::string& content, bool absolute) try {
    const auto file = files::reachable(absolute ? path : "mods/" + path);
    if (!file) throw Error("It would lie outside of the game");
    const std::filesystem::path wanted = *file;
    const auto folder = files::find(wanted.has_parent_path() ? wanted.parent_path().string() : ".");
    if (!folder) throw Error("There is no folder " + wanted.parent_path().string());
    const std::string place = *folder + "/" + wanted.filename().string();
    // If the file exists, the path that files::find gives for it is overwritten; otherwise a new
    // file is made at place.
    files::write(files::find(place).value_or(place), content);
    return true;
} catch (const std::exception& error) {
    complain("saveFile: Error trying to save " + path + ": " + error.what());
    return false;
}

bool remove(const std::string& file) {
    // std::filesystem::remove would also delete an empty folder, hence the check ahead of it.
    if (files::isFolder(file)) throw Error("It is a folder");
    std::filesystem::remove(file);
    files::forget();
    return true;
}

bool deleteFile(const std::string& path, bool ignoreMods) try {
    // A copy in the mod goes first, and then the game's own file of that name stays. Only when
    // there is none, or mods are ignored, does the text asset of the game get deleted.
    if (const auto own = ignoreMods ? std::nullopt : reach(Paths::modFolders(path))) return remove(*own);
    const std::string asset = Paths::getPath(path);
    return Assets::exists(asset, "TEXT") && remove(Assets::pathOf(asset));
} catch (const std::exception& error) {
    complain("deleteFile: Error trying to delete " + path + ": " + error.what());
    return false;
}

List<std::string> directoryFileList(const std::string& folder) {
    // A folder that can't be found gives an empty list, not nil, so scripts can loop over the
    // result at once.
    const List<std::string> names;
    if (const auto found = reach(folder))
        for (const std::string& name : files::list(*found)) names.push(name);
    return names;
}
} // namespace

Callbacks fileFunctions() {
    return {
        {"initSaveData", "name, folder = \"vexilenginemods\"",
         "Opens a save file of your own; needed once in every song.", initSaveData},
        {"flushSaveData", "name", "Writes it to the disk.", flushSaveData},
        {"getDataFromSave", "name, field, default = nil", "Reads a value from it.", getDataFromSave},
        {"setDataFromSave", "name, field, value", "Puts a value into it.", setDataFromSave},
        {"eraseSaveData", "name", "Empties it.", eraseSaveData},
        {"checkFileExists", "path, absolute = false", "Whether there is such a file in your mod or in the game.",
         checkFileExists},
        {"saveFile", "path, content, absolute = false",
         "Writes a file below mods/; true when it worked. An absolute path begins with mods/ or assets/ itself.",
         saveFile},
        {"deleteFile", "path, ignoreMods = false", "Deletes a file of your mod; true when it worked.", deleteFile},
        {"getTextFromFile", "path, ignoreMods = false", "The text of a file of your mod or of the game.",
         [](const std::string& path, bool ignoreMods) { return Paths::getTextFromFile(path, ignoreMods); }},
        {"directoryFileList", "folder", "The names of what is in a folder, \"mods/My Mod/images\".", directoryFileList},
    };
}

} // namespace vexillua
