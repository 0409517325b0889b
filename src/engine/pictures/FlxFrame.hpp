#pragma once

#include "engine/pictures/BitmapData.hpp"

class FlxGraphic;

// One picture of an animation: a part of a larger picture, often without its empty margins.
class FlxFrame : public Object {
public:
    void construct(const std::string& newName = "") { name = newName; }

    Watched<std::string, FlxFrame> name;
    Ref<BitmapData> bitmap;
    platform::Rect source;     // the part, as it lies in the bitmap
    bool turned = false;       // it lies there turned a quarter clockwise
    double left = 0, top = 0;  // where the part begins in the untrimmed frame
    int width = 0, height = 0; // of the untrimmed frame
    double duration = 0;       // in seconds, 0 follows the animation's frame rate

    // From pixels of the bitmap, counted from that one, to those of the untrimmed frame.
    platform::Affine fromBitmap(double x = 0, double y = 0) const;
    // Draws what of the frame lies in `clip`, both in pixels of the untrimmed frame.
    void draw(platform::DrawList& list, const platform::Brush& brush, const platform::Affine& place,
              const platform::Tint& tint, const FlxRect* clip = nullptr) const;
};

// The frames cut from one graphic. Those who cut the same graphic in the same way share them.
class FlxFramesCollection : public Object {
public:
    void construct(const Ref<FlxGraphic>& graphic = {});
    Ref<FlxFrame> getByName(const std::string& name) const;
    Ref<FlxFrame> addFrame(const std::string& name, const platform::Rect& source);
    // Places of the frames whose name begins so, in file order.
    std::vector<int> withPrefix(std::string_view prefix) const;

    Watched<Ref<FlxGraphic>, FlxFramesCollection> parent;
    Watched<List<Ref<FlxFrame>>, FlxFramesCollection> frames;
};

// The whole graphic as one frame.
class FlxImageFrame : public FlxFramesCollection {
public:
    static Ref<FlxFramesCollection> fromGraphic(const Ref<FlxGraphic>& graphic);
};

// Cells of equal size, from left to right, then down. What is left at the edges is no cell.
class FlxTileFrames : public FlxFramesCollection {
public:
    static Ref<FlxFramesCollection> fromGraphic(const Ref<FlxGraphic>& graphic, int width, int height);
};
