/*
 * Loads pictures, atlases and sounds by name, keeps them by path and frees them between screens.
 * Every request that finds its path also notes it in localTrackedAssets, and that list decides
 * what survives. clearStoredMemory comes first and starts a new list, the screen then asks for
 * what it needs, and clearUnusedMemory drops the tracked pictures that nobody asked for in
 * between. Sounds are dropped by clearStoredMemory instead, judged by the list of the screen
 * before. Keys in dumpExclusions outlive both.
 */
#include "backend/Paths.hpp"
#include "backend/ClientPrefs.hpp"
#include "core/Trace.hpp"
#include "engine/FlxG.hpp"
#include "engine/window/Assets.hpp"
#include "engine/window/System.hpp"

#include <set>

namespace backend {

namespace {
// Pictures of this screen that were asked for in vain. Thousands of notes may want the same one.
std::set<std::string> missing, broken;

// A set made once per clearing, since the list may name the same key many times and each cached
// entry is looked up in it.
std::set<std::string> keysInUse() {
    std::set<std::string> keys;
    for (const List<std::string>& list : {Paths::localTrackedAssets, Paths::dumpExclusions})
        for (const std::string& key : list) keys.insert(key);
    return keys;
}

// A mod's description of a picture, else where the game's own would lie.
std::string description(const std::string& name, const std::string& library) {
    const std::string ofMod = Paths::modFolders(name);
    return Paths::find(ofMod) ? ofMod : Paths::getPath(name, "TEXT", library);
}

// Icons are small on the screen and many: whatever their files hold, a few megabytes do for each.
Ref<BitmapData> readPicture(const std::string& file) {
    const auto within = [&](std::string_view part) { return file.find(part) != file.npos; };
    const bool isIcon = within("images/icons/") || within("images/credits/") || within("images/achievements/") ||
                        file.ends_with("/pack.png") || file.ends_with("/pack-pixel.png");
    return BitmapData::fromFile(file, isIcon ? 1 << 20 : platform::Picture::mostPixels);
}

// Null for no path as well as for a file that can't be read, so callers needn't tell the two
// apart.
Maybe<std::string> textOf(const Maybe<std::string>& path) {
    const auto text = path ? Assets::read(*path) : std::nullopt;
    return text ? *text : Maybe<std::string>();
}
} // namespace

Ref<FlxGraphic> Paths::image(const std::string& key, const std::string& library, Or<bool, true> allowGPU) {
    const std::string name = "images/" + key + ".png";
    std::string path = modFolders(name);
    // A path that is tracked already needs no look at the disk. Otherwise modFolders may have
    // answered with a place where nothing lies, and then the game's own picture is taken.
    if (!currentTrackedAssets.has(path) && !find(path)) path = getPath(name, "IMAGE", library);
    if (const auto known = currentTrackedAssets.get(path)) {
        // A picture from the cache counts as asked for, too. Without this, clearUnusedMemory would
        // free one that the new screen shares with the last.
        localTrackedAssets.push(path);
        return known;
    }
    const auto file = Assets::fileOf(path);
    // A file that is there but couldn't be read is not decoded again until clearStoredMemory
    // forgets it.
    if (file && !broken.contains(path)) {
        if (const auto bitmap = readPicture(*file)) return cacheBitmap(path, bitmap, allowGPU);
        broken.insert(path);
    }
    // insert tells whether the path is new, so the log gets one line per picture and screen.
    if (missing.insert(path).second) trace("oh no its returning null NOOOO (" + path + ")");
    return nullptr;
}

Ref<FlxGraphic> Paths::cacheBitmap(const std::string& file, Ref<BitmapData> bitmap, Or<bool, true> allowGPU) {
    if (!bitmap)
        if (const auto found = Assets::fileOf(file)) bitmap = readPicture(*found);
    if (!bitmap) return nullptr;
    localTrackedAssets.push(file);
    // Both the caller and the preference must agree before the pixels leave memory. Code that
    // reads pixels later has to pass allowGPU as false on the first load, as a cached graphic is
    // returned unchanged.
    if (allowGPU && ClientPrefs::data->cacheOnGPU) bitmap->disposeImage();
    const auto graphic = FlxGraphic::fromBitmapData(bitmap, false, file);
    // The graphic must outlast the sprites that show it, for the next screen may want it again.
    // clearUnusedMemory ends this by hand.
    graphic->persist = true;
    graphic->destroyOnNoUse = false;
    currentTrackedAssets.set(file, graphic);
    return graphic;
}

Ref<FlxAtlasFrames> Paths::getSparrowAtlas(const std::string& key, const std::string& library,
                                           Or<bool, true> allowGPU) {
    const auto graphic = image(key, library, allowGPU);
    return FlxAtlasFrames::fromSparrow(graphic, description("images/" + key + ".xml", library));
}

Ref<FlxAtlasFrames> Paths::getPackerAtlas(const std::string& key, const std::string& library, Or<bool, true> allowGPU) {
    const auto graphic = image(key, library, allowGPU);
    return FlxAtlasFrames::fromSpriteSheetPacker(graphic, description("images/" + key + ".txt", library));
}

Ref<FlxAtlasFrames> Paths::getAsepriteAtlas(const std::string& key, const std::string& library,
                                            Or<bool, true> allowGPU) {
    const auto graphic = image(key, library, allowGPU);
    return FlxAtlasFrames::fromTexturePackerJson(graphic, description("images/" + key + ".json", library), true);
}

Ref<FlxAtlasFrames> Paths::getAtlas(const std::string& key, const std::string& library, Or<bool, true> allowGPU) {
    const auto graphic = image(key, library, allowGPU);
    // Here the mods are searched by getPath itself. The first description that exists decides the
    // format: XML, then JSON, and the packer's text file if there is neither.
    const std::string xml = getPath("images/" + key + ".xml", "TEXT", library, true);
    if (Assets::exists(xml)) return FlxAtlasFrames::fromSparrow(graphic, xml);
    const std::string json = getPath("images/" + key + ".json", "TEXT", library, true);
    if (Assets::exists(json)) return FlxAtlasFrames::fromTexturePackerJson(graphic, json, true);
    return getPackerAtlas(key, library);
}

void Paths::loadAnimateAtlas(const Value& sprite, const Value& folderOrImage, const Maybe<std::string>& spritemapFile,
                             const Maybe<std::string>& animationFile) {
    // Given files are read up front. For a folder, whatever wasn't given is looked up below it,
    // and a ready graphic is passed on with just these texts.
    Maybe<std::string> spritemap = textOf(spritemapFile), animation = textOf(animationFile);
    Value graphic = folderOrImage;
    if (folderOrImage.isString()) {
        const std::string folder = folderOrImage.asString() + "/";
        graphic = nullptr;
        // Tries "spritemap", then "spritemap1" to "spritemap9", and stops at the first that fits.
        for (int i = 0; i < 10; ++i) {
            const std::string name = folder + "spritemap" + (i ? std::to_string(i) : "");
            const auto text = spritemapFile ? spritemap : getTextFromFile("images/" + name + ".json");
            // With a description given, the picture's own existence decides. Without one, the JSON
            // of the same name must be there, and its text is kept as the description.
            if (spritemapFile ? !fileExists("images/" + name + ".png", "IMAGE") : !text) continue;
            spritemap = text;
            graphic = image(name);
            break;
        }
        // No sheet was found in the folder, so the name itself may be that of a picture.
        if (graphic.isNull()) graphic = image(folderOrImage.asString());
        if (!animationFile) animation = getTextFromFile("images/" + folder + "Animation.json");
    }
    sprite.call("loadAtlasEx", {graphic, spritemap, animation});
}

Ref<Sound> Paths::sound(const std::string& key, const std::string& library) {
    return returnSound("sounds", key, library);
}

Ref<Sound> Paths::soundRandom(const std::string& key, int min, int max, const std::string& library) {
    return sound(key + std::to_string(FlxG::random->int_(min, max)), library);
}

Ref<Sound> Paths::music(const std::string& key, const std::string& library) {
    return returnSound("music", key, library);
}

static Ref<Sound> track(const std::string& song, const std::string& name) {
    // The folder may be spelled in several ways, so each key is tried until one gives a sound.
    // Inst of a song with the key "abc" is looked for as songs/abc/Inst.ogg in the mods first.
    for (const std::string& key : Paths::songKeys(song))
        if (const auto sound = Paths::returnSound("", key + "/" + name, "songs")) return sound;
    return nullptr;
}

Ref<Sound> Paths::inst(const std::string& song) { return track(song, "Inst"); }

Ref<Sound> Paths::voices(const std::string& song, const std::string& postfix) {
    // "Voices" alone without a postfix, else for example "Voices-abc".
    return track(song, "Voices" + (postfix.empty() ? "" : "-" + postfix));
}

Ref<Sound> Paths::returnSound(const std::string& folder, const std::string& key, const std::string& library) {
    const std::string name = (folder.empty() ? "" : folder + "/") + key + "." + SOUND_EXT;
    std::string path = modFolders(library.empty() ? name : library + "/" + name);
    // Library paths such as "songs:assets/songs/..." go through pathOf, so that the result can
    // serve as the key of the cache.
    if (!find(path)) path = Assets::pathOf(getPath(name, "SOUND", library));
    if (!currentTrackedSounds.has(path))
        if (const auto file = Assets::fileOf(path)) currentTrackedSounds.set(path, Sound::fromFile(*file));
    // Noted on every request, even for a kept sound, because this alone carries it over the next
    // clearing.
    localTrackedAssets.push(path);
    return currentTrackedSounds.get(path);
}

void Paths::excludeAsset(const std::string& key) {
    if (!dumpExclusions.contains(key)) dumpExclusions.push(key);
}

// Whatever is still shown or heard goes on: a destroyed graphic only leaves the caches.
void Paths::clearStoredMemory() {
    // Only graphics that aren't tracked go here. Tracked ones wait for clearUnusedMemory, when the
    // new screen has shown which of them it needs.
    for (const auto& [key, graphic] : FlxG::bitmap->cache.all())
        if (graphic && !currentTrackedAssets.has(key)) {
            Assets::get_cache()->removeBitmapData(key);
            FlxG::bitmap->cache.remove(key);
            graphic->destroy();
        }
    // This must be taken before the list is emptied below, or all sounds but the excluded ones
    // would go.
    const std::set<std::string> used = keysInUse();
    for (const auto& [key, sound] : currentTrackedSounds.all())
        if (!used.contains(key)) currentTrackedSounds.remove(key);
    localTrackedAssets = {};
    Assets::get_cache()->clear("songs");
    missing.clear();
    broken.clear();
}

void Paths::clearUnusedMemory() {
    const std::set<std::string> used = keysInUse();
    for (const auto& [key, graphic] : currentTrackedAssets.all()) {
        if (!graphic || used.contains(key)) continue;
        currentTrackedAssets.remove(key);
        Assets::get_cache()->removeBitmapData(key);
        // Takes back what cacheBitmap set, now that nothing on the list wants this graphic.
        graphic->destroyOnNoUse = true;
        graphic->destroy();
    }
    System::gc();
}

} // namespace backend

CLASS(backend::Paths, "backend.Paths") {
    STATICS(currentLevel, getPath, getLibraryPath, getLibraryPathForce, getSharedPath, mods, modFolders,
            setCurrentLevel, fileExists, getTextFromFile, formatToSongPath, txt, xml, json, shaderFragment,
            shaderVertex, lua, video, font, sound, soundRandom, music, inst, voices, image, modsFont, modsJson,
            modsVideo, modsSounds, modsImages, modsImagesJson, modsXml, modsTxt, currentTrackedAssets,
            currentTrackedSounds, localTrackedAssets, dumpExclusions, cacheBitmap, returnSound, excludeAsset,
            clearStoredMemory, clearUnusedMemory, getSparrowAtlas, getPackerAtlas, getAsepriteAtlas, getAtlas,
            loadAnimateAtlas);
}
