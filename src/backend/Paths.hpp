#pragma once

#include "engine/pictures/FlxAtlasFrames.hpp"
#include "engine/sound/Sound.hpp"

namespace backend {

// Turns the name of any content into the file to open: the current mod's, a global mod's, the level's or the shared
// one.
class Paths {
public:
    static constexpr const char* SOUND_EXT = "ogg";
    static constexpr const char* VIDEO_EXT = "mp4";

    // Libraries are optional everywhere. Where nothing is found, these answer where the file would lie.
    static std::string getPath(const std::string& file, const std::string& type = "TEXT",
                               const std::string& library = "", bool modsAllowed = false);
    static std::string getLibraryPath(const std::string& file, const std::string& library = "shared");
    static std::string getLibraryPathForce(const std::string& file, const std::string& library,
                                           const std::string& level = "");
    static std::string getSharedPath(const std::string& file = "");
    static std::string mods(const std::string& key = "");
    static std::string modFolders(const std::string& key);
    static void setCurrentLevel(const std::string& name);

    static std::string txt(const std::string& key, const std::string& library = "");
    static std::string xml(const std::string& key, const std::string& library = "");
    static std::string json(const std::string& key, const std::string& library = "");
    static std::string shaderFragment(const std::string& key, const std::string& library = "");
    static std::string shaderVertex(const std::string& key, const std::string& library = "");
    static std::string lua(const std::string& key, const std::string& library = "");
    static std::string video(const std::string& key);
    static std::string font(const std::string& key);
    static std::string modsFont(const std::string& key) { return modFolders("fonts/" + key); }
    static std::string modsJson(const std::string& key) { return modFolders("data/" + key + ".json"); }
    static std::string modsVideo(const std::string& key) { return modFolders("videos/" + key + "." + VIDEO_EXT); }
    static std::string modsSounds(const std::string& folder, const std::string& key);
    static std::string modsImages(const std::string& key) { return modFolders("images/" + key + ".png"); }
    static std::string modsImagesJson(const std::string& key) { return modFolders("images/" + key + ".json"); }
    static std::string modsXml(const std::string& key) { return modFolders("images/" + key + ".xml"); }
    static std::string modsTxt(const std::string& key) { return modFolders("images/" + key + ".txt"); }

    // Pictures are null, with a line in the log, where there is none. Each is read once and kept until a screen doesn't
    // ask for it any more. `allowGPU` off keeps the pixels in memory, too.
    static Ref<FlxGraphic> image(const std::string& key, const std::string& library = "", Or<bool, true> allowGPU = {});
    static Ref<FlxGraphic> cacheBitmap(const std::string& file, Ref<BitmapData> bitmap = {},
                                       Or<bool, true> allowGPU = {});
    static Ref<FlxAtlasFrames> getSparrowAtlas(const std::string& key, const std::string& library = "",
                                               Or<bool, true> allowGPU = {});
    static Ref<FlxAtlasFrames> getPackerAtlas(const std::string& key, const std::string& library = "",
                                              Or<bool, true> allowGPU = {});
    static Ref<FlxAtlasFrames> getAsepriteAtlas(const std::string& key, const std::string& library = "",
                                                Or<bool, true> allowGPU = {});
    // In whichever of the three formats there is.
    static Ref<FlxAtlasFrames> getAtlas(const std::string& key, const std::string& library = "",
                                        Or<bool, true> allowGPU = {});
    static void loadAnimateAtlas(const Value& sprite, const Value& folderOrImage,
                                 const Maybe<std::string>& spritemapFile = {},
                                 const Maybe<std::string>& animationFile = {});
    static void excludeAsset(const std::string& key);
    static void clearStoredMemory(); // when a screen begins to build
    static void clearUnusedMemory(); // when it is built

    static Ref<Sound> sound(const std::string& key, const std::string& library = "");
    static Ref<Sound> soundRandom(const std::string& key, int min, int max, const std::string& library = "");
    static Ref<Sound> music(const std::string& key, const std::string& library = "");
    static Ref<Sound> inst(const std::string& song);
    static Ref<Sound> voices(const std::string& song, const std::string& postfix = "");
    // Null for what isn't there. Read once, then kept until two clearings passed without anybody asking for it.
    static Ref<Sound> returnSound(const std::string& folder, const std::string& key, const std::string& library = "");

    static bool fileExists(const std::string& key, const std::string& type, bool ignoreMods = false,
                           const std::string& library = "");
    static Maybe<std::string> getTextFromFile(const std::string& key, bool ignoreMods = false);
    // The name of a song as its folders, charts and scores are called. Of several marks such as "'" and "!" it drops
    // only the first, so a key made of a key may be shorter.
    static std::string formatToSongPath(const std::string& name);
    // All that folders and files of that name may be called, the likeliest first.
    static std::vector<std::string> songKeys(const std::string& name);
    static std::string songFolder(const std::string& song); // the one of them in `data`
    static std::optional<std::string> songFile(const std::string& song, const std::string& name); // in such a folder

    // The file or folder at that path as the disk spells it; nothing outside of the game's folders.
    static std::optional<std::string> find(const std::string& path);

    static inline Maybe<std::string> currentLevel; // the folder under assets/ to search before the shared one

    static inline Map<Ref<FlxGraphic>> currentTrackedAssets;
    static inline Map<Ref<Sound>> currentTrackedSounds;
    static inline List<std::string> localTrackedAssets; // keys that this screen asked for
    static inline List<std::string> dumpExclusions = {"assets/shared/music/freakyMenu.ogg"}; // never freed
};

} // namespace backend
