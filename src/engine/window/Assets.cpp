/*
 * Finds the game's files by id and hands out their contents. An id loses its library name in
 * pathOf, fileOf looks the path up on the disk, and the getters read what is there. Bitmaps and
 * sounds stay in the one shared cache until they are removed, so asking again gives the same
 * object; text is read anew each time. Libraries are kept by name but play no part in finding a
 * file.
 */
#include "engine/window/Assets.hpp"

#include "core/Files.hpp"

namespace {
struct Store {
    Ref<AssetCache> cache = make<AssetCache>();
    Map<std::string> paths = {{"default", "manifest/default.json"},
                              {"songs", "manifest/songs.json"},
                              {"week_assets", "manifest/week_assets.json"}};
    Map<Ref<AssetLibrary>> libraries;
};
Store& store() {
    // Made at the first call, so it is ready even for code that runs while other globals are still
    // being set up.
    static Store store;
    return store;
}

// From the cache, else from the file.
template <class T> Ref<T> get(const Map<Ref<T>>& cache, const std::string& id) {
    if (const Ref<T> known = cache.get(id)) return known;
    const auto file = Assets::fileOf(id);
    const Ref<T> read = file ? T::fromFile(*file) : nullptr;
    // A failure is not cached, so the next request looks at the disk again.
    if (!read) throw Error("There is no asset " + id);
    cache.set(id, read);
    return read;
}

template <class T> void drop(const Map<Ref<T>>& cache, const std::string& prefix) {
    // An empty prefix begins every id and so empties the whole cache.
    for (const auto& [id, asset] : cache.all())
        if (id.starts_with(prefix)) cache.remove(id);
}
} // namespace

void AssetCache::clear(const std::string& prefix) {
    drop(bitmaps, prefix);
    drop(sounds, prefix);
}

std::string Assets::pathOf(const std::string& id) {
    const size_t colon = id.find(':');
    // "songs:a/b.ogg" gives "a/b.ogg", while "mods/a:b/c.png" stays whole because its colon
    // follows a slash. Without a colon, find gives npos, which is less than nothing, and the id
    // stays whole, too.
    return colon < id.find('/') ? id.substr(colon + 1) : id;
}

std::optional<std::string> Assets::fileOf(const std::string& id) {
    const auto found = files::findInside(pathOf(id));
    return found && files::isFile(*found) ? found : std::nullopt;
}

std::optional<std::string> Assets::read(const std::string& id) {
    const auto file = fileOf(id);
    return file ? files::read(*file) : std::nullopt;
}

bool Assets::exists(const std::string& id, const std::string&) { return fileOf(id).has_value(); }

std::string Assets::getText(const std::string& id) {
    // A path that isn't reachable ends in the same error as a missing file.
    const auto text = files::reachable(pathOf(id)) ? read(id) : std::nullopt;
    if (!text) throw Error("There is no text " + id);
    return *text;
}

Ref<BitmapData> Assets::getBitmapData(const std::string& id) { return get(store().cache->bitmaps, id); }

Ref<Sound> Assets::getSound(const std::string& id) { return get(store().cache->sounds, id); }

// The sound is read before this returns; an Error becomes a failed future instead of reaching the
// caller.
Ref<Future> Assets::loadSound(const std::string& id) try {
    return Future::completed(getSound(id));
} catch (const Error& error) { return Future::failed(error.thrown); }

Map<std::string>& Assets::get_libraryPaths() { return store().paths; }

Ref<AssetLibrary> Assets::getLibrary(const std::string& name) { return store().libraries.get(name); }

void Assets::registerLibrary(const std::string& name, const Ref<AssetLibrary>& library) {
    store().libraries.set(name, library);
}

Ref<Future> Assets::loadLibrary(const std::string& name) {
    // An unknown name gets an empty library, so loading it succeeds, and later calls find the same
    // one.
    if (!getLibrary(name)) registerLibrary(name, make<AssetLibrary>());
    return Future::completed(getLibrary(name));
}

Ref<AssetCache> Assets::get_cache() { return store().cache; }

CLASS(AssetLibrary, "AssetLibrary", Object) {}
CLASS(AssetCache, "openfl.utils.AssetCache", Object) { MEMBERS(hasSound, removeBitmapData, clear); }
ALSO_CLASS(AssetCache, "lime.utils.AssetCache")
CLASS(Assets, "openfl.utils.Assets") {
    STATICS(exists, getText, getBitmapData, getSound, libraryPaths, getLibrary, registerLibrary, loadLibrary, loadSound,
            cache);
}
ALSO_CLASS(Assets, "lime.utils.Assets")
