/*
 * Gathers the names an editor can offer by looking through one folder in several places, where the
 * first place to hold a name wins.
 */
#include "states/editors/ContentFiles.hpp"

#include "backend/Mods.hpp"
#include "backend/Paths.hpp"
#include "core/Files.hpp"
#include "core/TextTools.hpp"

namespace states::editors {

using backend::Mods, backend::Paths;

std::vector<ContentFile> contentFiles(const std::string& folder, std::string_view ending, bool ofTheGame) {
    // Earlier places win when a name comes twice: the common mods folder, the current mod, then
    // the game, then the global mods.
    std::vector<std::string> places{Paths::mods()};
    if (!Mods::currentModDirectory.empty()) places.push_back(Paths::mods(Mods::currentModDirectory + "/"));
    if (ofTheGame) places.push_back(Paths::getSharedPath());
    for (const std::string& mod : Mods::getGlobalMods()) places.push_back(Paths::mods(mod + "/"));

    std::vector<ContentFile> found;
    for (const std::string& place : places)
        for (const std::string& file : files::list(place + folder)) {
            const std::string path = place + folder + "/" + file;
            const std::string name = file.substr(0, file.size() - std::min(file.size(), ending.size()));
            // Only the file's name is lowered for the test, so ending must come in lower case:
            // with ".json", "Stage.JSON" gives "Stage".
            if (!toLower(file).ends_with(ending) || trim(name).empty() || files::isFolder(path)) continue;
            if (std::ranges::find(found, name, &ContentFile::name) == found.end()) found.push_back({name, path});
        }
    return found;
}

List<std::string> contentNames(const std::string& folder, const std::string& listFile, std::string_view except) {
    const List<std::string> names = Mods::mergeAllTextsNamed(listFile, Paths::getSharedPath());
    // Any name ends with an empty string, so without the test for an empty except no file would
    // pass.
    for (const auto& [name, path] : contentFiles(folder, ".json"))
        if (!names.contains(name) && (except.empty() || !name.ends_with(except))) names.push(name);
    return names;
}

} // namespace states::editors
