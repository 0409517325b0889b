#pragma once

#include "core/Class.hpp"
#include "platform/DrawList.hpp"

// How a picture's colours are changed: each channel times its multiplier, then plus its offset from -255 to 255.
class ColorTransform : public Object {
public:
    double redMultiplier = 1, greenMultiplier = 1, blueMultiplier = 1, alphaMultiplier = 1;
    double redOffset = 0, greenOffset = 0, blueOffset = 0, alphaOffset = 0;

    platform::Tint tint() const;
};

enum class BlendMode {
    ADD,
    ALPHA,
    DARKEN,
    DIFFERENCE,
    ERASE,
    HARDLIGHT,
    INVERT,
    LAYER,
    LIGHTEN,
    MULTIPLY,
    NORMAL,
    OVERLAY,
    SCREEN,
    SHADER,
    SUBTRACT
};

// What the renderer can't do is drawn as normal.
platform::Blend blendOf(BlendMode mode);
