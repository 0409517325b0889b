/*
 * Prepares what asset lookups need before the first screen: font families and the manifest path of
 * each library. init settles the root path first, as the manifest paths are built from it, then
 * sorts the libraries into those already at hand and the names of those still to load.
 */
#include "ManifestResources.hpp"

#include "engine/pictures/FlxAssets.hpp"
#include "engine/window/Assets.hpp"

namespace {
void registerFonts() {
    // One font file may stand under several family names: vcr.ttf answers to four.
    const std::pair<const char*, const char*> families[] = {{"assets/fonts/pixel.otf", "Pixel Arial 11 Bold"},
                                                            {"assets/fonts/vcr.ttf", "VCR OSD Mono"},
                                                            {"assets/fonts/vcr.ttf", "_sans"},
                                                            {"assets/fonts/vcr.ttf", "nokiafc22"},
                                                            {"assets/fonts/vcr.ttf", "monsterrat"}};
    for (const auto& [font, family] : families) FlxAssets::registerFont(font, std::string(family));
}
} // namespace

void ManifestResources::init(const Ref<Record>& config) {
    preloadLibraries = {};
    preloadLibraryNames = {};
    rootPath = config ? config->get("rootPath").to<std::string>() : "";
    if (rootPath.empty()) rootPath = "./";
    // With "res" as the root, the songs manifest is "res/manifest/songs.json"; with none, it is
    // "./manifest/songs.json".
    if (!rootPath.ends_with('/')) rootPath += '/';
    registerFonts();
    for (const std::string name : {"songs", "week_assets", "default"}) {
        Assets::get_libraryPaths().set(name, rootPath + "manifest/" + name + ".json");
        if (const auto library = Assets::getLibrary(name)) preloadLibraries.push(library);
        else preloadLibraryNames.push(name);
    }
}

CLASS(ManifestResources, "ManifestResources") { STATICS(preloadLibraries, preloadLibraryNames, rootPath, init); }
