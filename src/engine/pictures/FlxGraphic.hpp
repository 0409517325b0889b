#pragma once

#include "engine/pictures/FlxFrame.hpp"

#include <functional>

// A picture under a name, with the frames that were cut from it. It leaves the cache when the last sprite that shows it
// does, unless it is kept (`persist`, or `destroyOnNoUse` off). A destroyed one only leaves the cache: what shows it
// goes on doing so.
class FlxGraphic : public Object {
public:
    static Ref<FlxGraphic> fromBitmapData(const Ref<BitmapData>& bitmap, bool unique = false,
                                          const Maybe<std::string>& key = {});
    // From the cache or from the file that the id names. Null when there is none.
    static Ref<FlxGraphic> fromAsset(const std::string& id);
    // What a sprite accepts as its picture: a graphic, a bitmap or an asset id. Null for anything else.
    static Ref<FlxGraphic> from(const Value& graphic);
    void destroy() override;

    int get_width() const { return bitmap->width; }
    int get_height() const { return bitmap->height; }

    // Cut in the way that the text describes: now, or as it was cut before.
    Ref<FlxFramesCollection> cutOnce(const std::string& way, const std::function<Ref<FlxFramesCollection>()>& cut);
    // A sprite begins or ends to show it.
    void use(int sprites);

    Watched<std::string, FlxGraphic> key;
    Watched<Ref<BitmapData>, FlxGraphic> bitmap;
    bool persist = false, destroyOnNoUse = true;

private:
    std::vector<std::pair<std::string, Ref<FlxFramesCollection>>> collections;
    int sprites = 0;
    bool destroyed = false;
};

class BitmapFrontEnd : public Object {
public:
    void destroy() override; // and every graphic in it
    Map<Ref<FlxGraphic>> cache;
};
