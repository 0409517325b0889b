#pragma once

#include "engine/objects/FlxSprite.hpp"

class FlxGradient {
public:
    // At 90 degrees the first colour is on top. Chunks are steps of that many pixels, smoothed again if `interpolate`
    // is on.
    static Ref<FlxSprite> createGradientFlxSprite(int width, int height, const List<int>& colors,
                                                  Or<int, 1> chunkSize = {}, Or<int, 90> rotation = {},
                                                  Or<bool, true> interpolate = {});
};

class FlxGridOverlay {
public:
    // `color1` is that of the first cell. Without `alternate` all rows are alike.
    static Ref<FlxSprite> create(int cellWidth, int cellHeight, int width, int height, Or<bool, true> alternate = {},
                                 Or<int, int(0xFFE7E6E6)> color1 = {}, Or<int, int(0xFFD9D5D5)> color2 = {});
};
