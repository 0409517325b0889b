/*
 * Draws the cross-shaped cursor in code and registers fonts under a second name.
 */
#include "engine/pictures/FlxAssets.hpp"

#include "platform/Fonts.hpp"

Ref<FlxGraphic> FlxAssets::get_GraphicCursorCross() {
    // The middle is 5, so the black arms cover 4 to 6. The white ones cover only 5 and run from 1
    // to 9, which leaves a black edge of one pixel all around.
    constexpr int side = 11, middle = side / 2;
    const auto bitmap = make<BitmapData>(side, side);
    bitmap->fillRect(make<FlxRect>(middle - 1, 0, 3, side), int(0xFF000000));
    bitmap->fillRect(make<FlxRect>(0, middle - 1, side, 3), int(0xFF000000));
    bitmap->fillRect(make<FlxRect>(middle, 1, 1, side - 2), -1);
    bitmap->fillRect(make<FlxRect>(1, middle, side - 2, 1), -1);
    return FlxGraphic::fromBitmapData(bitmap, false, "GraphicCursorCross");
}

void FlxAssets::registerFont(const std::string& path, const Maybe<std::string>& family) {
    if (family) platform::Font::registerName(path, *family);
}

CLASS(FlxAssets, "flixel.system.FlxAssets") { STATICS(GraphicCursorCross, registerFont); }
