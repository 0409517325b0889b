/*
 * Recolours the pixels of a picture by three numbers that travel to the graphics card in one
 * uniform, uTime, which holds shifts and no time. Each setter writes its slot there and then keeps
 * the value in its member, while the shader goes from RGB to HSV, applies the three slots and goes
 * back. construct has to fill the uniform first, as the setters replace single slots.
 */
#include "shaders/ColorSwap.hpp"

namespace shaders {

void ColorSwapShader::construct() {
    // The tiny e keeps the divisions in toHsv finite for greys and black, where d or q.x is 0. The
    // outline comes after the shift, so it stays white: a pixel with alpha up to 0.5 turns white
    // when one of four points 3 pixels away isn't fully transparent.
    FlxGraphicsShader::construct(std::string(R"(
        #pragma header

        uniform vec3 uTime;
        uniform bool awesomeOutline;

        vec3 toHsv(vec3 c) {
            const vec4 K = vec4(0.0, -1.0 / 3.0, 2.0 / 3.0, -1.0);
            vec4 p = mix(vec4(c.bg, K.wz), vec4(c.gb, K.xy), step(c.b, c.g));
            vec4 q = mix(vec4(p.xyw, c.r), vec4(c.r, p.yzx), step(p.x, c.r));
            float d = q.x - min(q.w, q.y);
            const float e = 1.0e-10;
            return vec3(abs(q.z + (q.w - q.y) / (6.0 * d + e)), d / (q.x + e), q.x);
        }

        vec3 toRgb(vec3 c) {
            const vec4 K = vec4(1.0, 2.0 / 3.0, 1.0 / 3.0, 3.0);
            vec3 p = abs(fract(c.xxx + K.xyz) * 6.0 - K.www);
            return c.z * mix(K.xxx, clamp(p - K.xxx, 0.0, 1.0), c.y);
        }

        bool visibleAt(vec2 coord) { return flixel_texture2D(bitmap, coord).a != 0.0; }

        void main() {
            vec4 color = flixel_texture2D(bitmap, openfl_TextureCoordv);
            vec3 hsv = toHsv(color.rgb);
            hsv.x += uTime[0];
            hsv.y = clamp(hsv.y + uTime[1], 0.0, 1.0);
            hsv.z *= 1.0 + uTime[2];
            color.rgb = toRgb(hsv);

            vec2 across = vec2(3.0 / openfl_TextureSize.x, 0.0), down = vec2(0.0, 3.0 / openfl_TextureSize.y);
            if (awesomeOutline && color.a <= 0.5 &&
                (visibleAt(openfl_TextureCoordv + across) || visibleAt(openfl_TextureCoordv - across) ||
                 visibleAt(openfl_TextureCoordv + down) || visibleAt(openfl_TextureCoordv - down)))
                color = vec4(1.0);
            gl_FragColor = color;
        }
    )"));
}

void ColorSwap::construct() {
    shader = make<ColorSwapShader>();
    shader->parameter("uTime")->value = {0.0, 0.0, 0.0};
    shader->parameter("awesomeOutline")->value = {false};
}

// Needs no range, as toRgb takes only the fraction: a shift of 1.25 looks like 0.25.
double ColorSwap::set_hue(double value) {
    shader->parameter("uTime")->value.set(0, value);
    return hue = value;
}

double ColorSwap::set_saturation(double value) {
    shader->parameter("uTime")->value.set(1, value);
    return saturation = value;
}

// Scales instead of adding: -1 gives black, 0 changes nothing and 1 doubles.
double ColorSwap::set_brightness(double value) {
    shader->parameter("uTime")->value.set(2, value);
    return brightness = value;
}

} // namespace shaders

CLASS(shaders::ColorSwapShader, "shaders.ColorSwapShader", FlxGraphicsShader) {}

CLASS(shaders::ColorSwap, "shaders.ColorSwap", Object) { MEMBERS(shader, hue, saturation, brightness); }
