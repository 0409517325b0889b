/*
 * Translates colour changes and blend modes into the forms the renderer takes, and registers both
 * types under their names.
 */
#include "engine/objects/ColorTransform.hpp"

platform::Tint ColorTransform::tint() const {
    // Multipliers pass unchanged, while offsets go from a scale of 255 to one of 1: an offset of
    // 51 becomes 0.2. The order is the four multipliers, then the four offsets, each as red,
    // green, blue, alpha.
    return {float(redMultiplier),      float(greenMultiplier),    float(blueMultiplier),
            float(alphaMultiplier),    float(redOffset / 255.0),  float(greenOffset / 255.0),
            float(blueOffset / 255.0), float(alphaOffset / 255.0)};
}

platform::Blend blendOf(BlendMode mode) {
    switch (mode) {
    case BlendMode::ADD:
        return platform::Blend::Add;
    case BlendMode::LIGHTEN:
        return platform::Blend::Lighten;
    case BlendMode::MULTIPLY:
        return platform::Blend::Multiply;
    case BlendMode::SCREEN:
        return platform::Blend::Screen;
    case BlendMode::SUBTRACT:
        return platform::Blend::Subtract;
    // Catches NORMAL itself and modes without a counterpart above, such as DARKEN or OVERLAY.
    default:
        return platform::Blend::Normal;
    }
}

CLASS(ColorTransform, "ColorTransform", Object) {
    MEMBERS(redMultiplier, greenMultiplier, blueMultiplier, alphaMultiplier, redOffset, greenOffset, blueOffset,
            alphaOffset);
}
ENUM(BlendMode, "openfl.display.BlendMode", ADD, ALPHA, DARKEN, DIFFERENCE, ERASE, HARDLIGHT, INVERT, LAYER, LIGHTEN,
     MULTIPLY, NORMAL, OVERLAY, SCREEN, SHADER, SUBTRACT)
