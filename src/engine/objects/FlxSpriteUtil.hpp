#pragma once

#include "engine/objects/FlxSprite.hpp"

// Shapes drawn onto a sprite's picture, with smooth edges. They return the sprite.
class FlxSpriteUtil {
public:
    static Ref<FlxSprite> fill(const Ref<FlxSprite>& sprite, int color); // replaces what is there
    static Ref<FlxSprite> drawRect(const Ref<FlxSprite>& sprite, double x, double y, double width, double height,
                                   Or<int, -1> color = {}) {
        return drawRoundRect(sprite, x, y, width, height, 0, 0, color);
    }
    // A corner is a quarter of that ellipse.
    static Ref<FlxSprite> drawRoundRect(const Ref<FlxSprite>& sprite, double x, double y, double width, double height,
                                        double ellipseWidth, double ellipseHeight, Or<int, -1> color = {});
    static Ref<FlxSprite> drawRoundRectCorners(const Ref<FlxSprite>& sprite, double x, double y, double width,
                                               double height, double topLeft, double topRight, double bottomLeft,
                                               double bottomRight, Or<int, -1> color = {});
    static Ref<FlxSprite> drawCircle(const Ref<FlxSprite>& sprite, double x, double y, double radius,
                                     Or<int, -1> color = {});
};
