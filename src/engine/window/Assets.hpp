#pragma once

#include "engine/pictures/BitmapData.hpp"
#include "engine/sound/Sound.hpp"
#include "engine/window/Future.hpp"

class AssetLibrary : public Object {};

// What the asset store has read and may give out again.
class AssetCache : public Object {
public:
    bool hasSound(const std::string& id) const { return sounds.has(id); }
    void removeBitmapData(const std::string& id) { bitmaps.remove(id); }
    void clear(const std::string& prefix = ""); // what begins with it

    Map<Ref<BitmapData>> bitmaps;
    Map<Ref<Sound>> sounds;
};

// The game's own files by id: a path, with the name of a library and a colon in front unless that is "default".
class Assets {
public:
    // What follows the library's name. A mod's folder may have a colon in its name, too.
    static std::string pathOf(const std::string& id);
    // The file behind an id as the disk spells it, or nothing.
    static std::optional<std::string> fileOf(const std::string& id);
    static std::optional<std::string> read(const std::string& id); // its text

    static bool exists(const std::string& id, const std::string& type = "");
    // Errors when it is missing.
    static std::string getText(const std::string& id);
    static Ref<BitmapData> getBitmapData(const std::string& id);
    static Ref<Sound> getSound(const std::string& id);
    static Ref<Future> loadSound(const std::string& id);

    // Libraries are names only: every file is found by its path.
    static Map<std::string>& get_libraryPaths();
    static Ref<AssetLibrary> getLibrary(const std::string& name);
    static void registerLibrary(const std::string& name, const Ref<AssetLibrary>& library);
    static Ref<Future> loadLibrary(const std::string& name);
    static Ref<AssetCache> get_cache();
};
