#pragma once

#include "engine/pictures/Shader.hpp"

namespace shaders {

// Shifts hue, saturation and brightness, and can outline in white. Uniforms: uTime, awesomeOutline.
class ColorSwapShader : public FlxGraphicsShader {
public:
    void construct();
};

// The shift, for all sprites that have its shader.
class ColorSwap : public Object {
public:
    void construct();

    double set_hue(double value);
    double set_saturation(double value);
    double set_brightness(double value);

    Ref<ColorSwapShader> shader;
    Watched<double, ColorSwap> hue, saturation, brightness; // hue in turns
};

} // namespace shaders
