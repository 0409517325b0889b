/*
 * Keeps graphics in a cache under unique keys, so that an asset is read once and its frames are
 * cut once. from() takes what a script may give and leads to the cache for ids and bitmaps.
 * Graphic and collections hold each other, so destroy() is needed to part them; use() calls it
 * when the last sprite is gone, if the graphic is set to that.
 */
#include "engine/pictures/FlxGraphic.hpp"

#include "engine/FlxG.hpp"
#include "engine/window/Assets.hpp"

Ref<FlxGraphic> FlxGraphic::fromBitmapData(const Ref<BitmapData>& bitmap, bool unique, const Maybe<std::string>& key) {
    static int unnamed = 0;
    if (!bitmap) return nullptr;
    const auto& cache = FlxG::bitmap->cache;
    // A known key wins over the bitmap given here, unless the graphic must be unique.
    if (key && !unique && cache.has(*key)) return cache.get(*key);
    const auto graphic = make<FlxGraphic>();
    graphic->bitmap = bitmap;
    // A key that is taken gets a number, as in "pixels1". All names share the counter.
    graphic->key = key.value_or("pixels");
    while (cache.has(*graphic->key)) graphic->key = key.value_or("pixels") + std::to_string(++unnamed);
    cache.set(*graphic->key, graphic);
    return graphic;
}

Ref<FlxGraphic> FlxGraphic::fromAsset(const std::string& id) {
    if (const auto known = FlxG::bitmap->cache.get(id)) return known;
    // An id that is no asset is tried as a path. A failure isn't cached, so the next call tries
    // again.
    return fromBitmapData(BitmapData::fromFile(Assets::fileOf(id).value_or(id)), false, id);
}

Ref<FlxGraphic> FlxGraphic::from(const Value& graphic) {
    if (graphic.isString()) return fromAsset(graphic.asString());
    if (const auto bitmap = graphic.to<Ref<BitmapData>>()) return fromBitmapData(bitmap);
    return graphic.to<Ref<FlxGraphic>>();
}

void FlxGraphic::destroy() {
    // The cache may hold the last reference, so this one keeps the object alive to the end of the
    // function.
    const Ref<FlxGraphic> self = this;
    if (FlxG::bitmap && FlxG::bitmap->cache.get(*key) == self) FlxG::bitmap->cache.remove(*key);
    destroyed = true;
    // Emptied first and released afterwards, as the collections refer back to this graphic.
    const auto old = std::exchange(collections, {});
}

Ref<FlxFramesCollection> FlxGraphic::cutOnce(const std::string& way,
                                             const std::function<Ref<FlxFramesCollection>()>& cut) {
    for (const auto& [known, frames] : collections)
        if (known == way) return frames;
    const auto frames = cut();
    if (!destroyed) collections.emplace_back(way, frames); // they hold the graphic, too, until it is destroyed
    return frames;
}

void FlxGraphic::use(int change) {
    sprites += change;
    if (sprites == 0 && destroyOnNoUse && !persist) destroy();
}

void BitmapFrontEnd::destroy() {
    for (const auto& [key, graphic] : cache.all())
        if (graphic) graphic->destroy();
}

CLASS(FlxGraphic, "flixel.graphics.FlxGraphic", Object) {
    MEMBERS(key, bitmap, width, height, persist, destroyOnNoUse);
    STATICS(fromBitmapData);
}
CLASS(BitmapFrontEnd, "flixel.system.frontEnds.BitmapFrontEnd", Object) { MEMBERS(cache); }
