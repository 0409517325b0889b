#pragma once

#include "engine/pictures/FlxGraphic.hpp"

class FlxAssets {
public:
    static Ref<FlxGraphic> get_GraphicCursorCross();
    // Makes the font known by its family's name, too.
    static void registerFont(const std::string& path, const Maybe<std::string>& family = {});
};
