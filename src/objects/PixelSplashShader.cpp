#include "objects/PixelSplashShader.hpp"

namespace objects {

void PixelSplashShader::construct() {}
void PixelSplashShaderRef::construct() {}
void PixelSplashShaderRef::copyValues(const Ref<shaders::RGBPalette>&) {}

} // namespace objects

CLASS(objects::PixelSplashShader, "objects.PixelSplashShader", FlxGraphicsShader) {}

CLASS(objects::PixelSplashShaderRef, "objects.PixelSplashShaderRef", Object) { MEMBERS(shader, copyValues); }
