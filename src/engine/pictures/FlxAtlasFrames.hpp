#pragma once

#include "engine/pictures/FlxGraphic.hpp"

// Frames cut by a description, which is given as its text or as an asset id and read once for each graphic. What is
// broken in it is left out.
class FlxAtlasFrames : public FlxFramesCollection {
public:
    static Ref<FlxAtlasFrames> fromSparrow(const Ref<FlxGraphic>& graphic, const std::string& description);
    static Ref<FlxAtlasFrames> fromSpriteSheetPacker(const Ref<FlxGraphic>& graphic, const std::string& description);
    static Ref<FlxAtlasFrames> fromTexturePackerJson(const Ref<FlxGraphic>& graphic, const std::string& description,
                                                     bool useFrameDuration = false);

    // Also for frames that lie turned in the picture: `source` is the part as it lies there.
    Ref<FlxFrame> addFrame(const std::string& name, const platform::Rect& source, bool turned);

private:
    void readSparrow(const std::string& text);
    void readPacker(const std::string& text);
    void readJson(const std::string& text, bool useFrameDuration);
    void addJsonFrame(const std::string& name, const Value& entry, bool useFrameDuration);
};
