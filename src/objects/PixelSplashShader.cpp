/*
 * Recolours splash art in a fragment shader and holds its uniforms in an object that can take them
 * over from a note palette. The uniforms get their lists at construction, and later copies
 * overwrite the elements in place.
 */
#include "objects/PixelSplashShader.hpp"

#include "states/PlayState.hpp"

namespace objects {

void PixelSplashShader::construct() {
    // Each texture coordinate is floored to the corner of its block: with blocks of 6 on a 600
    // wide texture, pixels 12 to 17 all read from 12.
    FlxGraphicsShader::construct(std::string(shaders::recoloring) + R"(
        uniform vec2 uBlocksize;

        void main() {
            vec2 blocks = openfl_TextureSize / uBlocksize;
            vec4 color = flixel_texture2D(bitmap, floor(openfl_TextureCoordv * blocks) / blocks);
            if (!hasTransform) gl_FragColor = color;
            else if (color.a == 0.0 || mult == 0.0) gl_FragColor = color * openfl_Alphav;
            else gl_FragColor = recolored(color);
        }
    )");
}

void PixelSplashShaderRef::construct() {
    shader = make<PixelSplashShader>();
    for (const char* channel : {"r", "g", "b"}) shader->parameter(channel)->value = {0.0, 0.0, 0.0};
    shader->parameter("mult")->value = {1.0};
    const double block = states::PlayState::get_isPixelStage() ? states::PlayState::daPixelZoom : 1;
    shader->parameter("uBlocksize")->value = {block, block};
}

void PixelSplashShaderRef::copyValues(const Ref<shaders::RGBPalette>& palette) {
    // A mult of zero makes the shader return the sampled colour unmixed, so r, g and b can keep
    // what an earlier palette left there.
    if (!palette) return shader->parameter("mult")->value.set(0, 0.0);
    const auto copy = [&](const char* name, size_t size) {
        const List<Value> from = palette->shader->parameter(name)->value, to = shader->parameter(name)->value;
        for (size_t i = 0; i < size; ++i) to.set(i, from ? from[i].to<double>() : 0);
    };
    for (const char* channel : {"r", "g", "b"}) copy(channel, 3);
    copy("mult", 1);
}

} // namespace objects

CLASS(objects::PixelSplashShader, "objects.PixelSplashShader", FlxGraphicsShader) {}

CLASS(objects::PixelSplashShaderRef, "objects.PixelSplashShaderRef", Object) { MEMBERS(shader, copyValues); }
