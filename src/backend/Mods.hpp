#pragma once

#include "core/Class.hpp"

namespace backend {

// The folders under mods/: their order, which are on, which one is on top and which apply everywhere.
class Mods {
public:
    static void updateModList();
    static Ref<Record> parseList(); // folder names in the lists `enabled`, `disabled` and `all`
    static List<std::string> enabled() { return List<std::string>(parseList()->get("enabled").to<Ref<ListData>>()); }
    // Replaces modsList.txt: a line "folder|1" or "folder|0" for each mod. Where that can't be written, the player's
    // save keeps the list.
    static void saveList(const std::string& lines);

    static List<std::string> getModDirectories();
    static List<std::string> pushGlobalMods();
    static List<std::string> getGlobalMods() { return globalMods; }
    static void loadTopMod();
    static Ref<Record> getPack(const std::string& folder = currentModDirectory);
    static Ref<Record> readPack(const std::string& folder); // the same, but throws an Error when it is broken

    static List<std::string> directoriesWithFile(const std::string& path, const std::string& file,
                                                 Or<bool, true> mods = {});
    static List<std::string> mergeAllTextsNamed(const std::string& file, const std::string& defaultDirectory = "",
                                                bool allowDuplicates = false);

    static inline std::string currentModDirectory;
    // Makes another mod the current one while it lives.
    class Within {
    public:
        explicit Within(const std::string& mod)
            : before(std::exchange(currentModDirectory, mod)) {}
        ~Within() { currentModDirectory = before; }

    private:
        const std::string before;
    };
    static inline List<std::string> globalMods;
    // What mods/ itself may hold beside mods.
    static inline List<std::string> ignoreModFolders = {
        "characters", "custom_events", "custom_notetypes", "data",  "songs", "music",   "sounds",      "shaders",
        "videos",     "images",        "stages",           "weeks", "fonts", "scripts", "achievements"};
    static inline bool updatedOnState = false; // the list was refreshed since this screen began
};

} // namespace backend
