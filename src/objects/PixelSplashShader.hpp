#pragma once

#include "shaders/RGBPalette.hpp"

namespace objects {

// Recolours like the note palette, in blocks of several pixels if need be. Uniforms: r, g, b, mult, uBlocksize.
class PixelSplashShader : public FlxGraphicsShader {
public:
    void construct();
};

class PixelSplashShaderRef : public Object {
public:
    void construct();
    void copyValues(const Ref<shaders::RGBPalette>& palette); // none leaves the art's own colours

    Ref<PixelSplashShader> shader;
};

} // namespace objects
