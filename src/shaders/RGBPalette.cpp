/*
 * Replaces the red, green and blue parts of a picture by three chosen colours, and lets many
 * sprites share one set of them until one sprite wants its own. A palette owns a shader and copies
 * each colour into its uniforms; a reference ties one sprite to a palette. Writes to a reference
 * pass through to its current palette, after a check whether the shared one has to be copied
 * first.
 */
#include "shaders/RGBPalette.hpp"

namespace shaders {

namespace {
void show(const Ref<ShaderParameter>& uniform, int color) {
    if (!uniform->value) uniform->value = List<Value>();
    // Red, green and blue come from bits 16, 8 and 0, and the alpha is dropped: 0xFFFF8000 becomes
    // 1, 128 / 255 (about 0.5) and 0.
    for (size_t i = 0; i < 3; ++i) uniform->value.set(i, (color >> (16 - 8 * i) & 255) / 255.0);
}
} // namespace

// Overlapping masks add up, so the sum is capped at 1. Pixels with no alpha come out fully empty,
// whatever their colour.
const char* const recoloring = R"(
    #pragma header

    uniform vec3 r;
    uniform vec3 g;
    uniform vec3 b;
    uniform float mult;

    vec4 recolored(vec4 color) {
        vec4 new = vec4(min(color.r * r + color.g * g + color.b * b, vec3(1.0)), color.a);
        color = mix(color, new, mult);
        return color.a > 0.0 ? color : vec4(0.0);
    }
)";

void RGBPaletteShader::construct() {
    std::string source = recoloring;
    source += R"(
        void main() {
            vec4 color = flixel_texture2D(bitmap, openfl_TextureCoordv);
            bool asItIs = !hasTransform || color.a == 0.0 || mult == 0.0;
            gl_FragColor = asItIs ? color : recolored(color);
        }
    )";
    FlxGraphicsShader::construct(source);
}

void RGBPalette::construct() {
    shader = make<RGBPaletteShader>();
    // With pure red, green and blue each mask maps to itself, so a new palette leaves the art as
    // it is even at full strength.
    set_r(int(0xFFFF0000));
    set_g(int(0xFF00FF00));
    set_b(int(0xFF0000FF));
    set_mult(1);
}

int RGBPalette::set_r(int value) {
    show(shader->parameter("r"), value);
    return r = value;
}

int RGBPalette::set_g(int value) {
    show(shader->parameter("g"), value);
    return g = value;
}

int RGBPalette::set_b(int value) {
    show(shader->parameter("b"), value);
    return b = value;
}

double RGBPalette::set_mult(double value) {
    // The clamped value is stored back into value first, so that the uniform and the member hold
    // the same number.
    shader->parameter("mult")->value = {value = std::clamp(value, 0.0, 1.0)};
    return mult = value;
}

void RGBShaderReference::construct(const Ref<FlxSprite>& owner, const Ref<RGBPalette>& palette) {
    parent = _original = palette;
    _owner = owner;
    owner->shader = palette->shader;
    r = *palette->r;
    // These assignments store copies for reading and leave the shared palette alone.
    g = *palette->g;
    b = *palette->b;
    mult = *palette->mult;
}

void RGBShaderReference::cloneOriginal() {
    if (!allowNew) return;
    // Cleared before anything else, so a copy is made at most once. If parent has already been
    // exchanged for another palette, that one is kept.
    allowNew = false;
    if (parent != _original) return;
    parent = make<RGBPalette>();
    parent->set_r(_original->r);
    parent->set_g(_original->g);
    parent->set_b(_original->b);
    parent->set_mult(_original->mult);
    if (const auto owner = _owner.get()) owner->shader = parent->shader;
}

Ref<RGBShaderReference> RGBShaderReference::replacedBy(const Value& value) {
    if (const auto other = value.to<Ref<RGBShaderReference>>()) return other;
    const auto record = value.to<Ref<Record>>();
    if (!record && !value.isNull()) throw Error("rgbShader can't hold " + value.toString());
    // Null switches the shader off and a record switches it on. The fields come afterwards, so an
    // `enabled` in the record has the last word.
    set_enabled(bool(record));
    if (record)
        for (const Dict::Entry& entry : record->entries.all())
            if (entry.live) Value(this).set(entry.key.toString(), entry.value);
    return this;
}

int RGBShaderReference::set_r(int value) {
    // The copy has to come before the write, or every sprite with the shared palette would change
    // colour. Writing the colour it already has needs no copy.
    if (allowNew && value != _original->r) cloneOriginal();
    return r = parent->set_r(value);
}

int RGBShaderReference::set_g(int value) {
    if (allowNew && value != _original->g) cloneOriginal();
    return g = parent->set_g(value);
}

int RGBShaderReference::set_b(int value) {
    if (allowNew && value != _original->b) cloneOriginal();
    return b = parent->set_b(value);
}

double RGBShaderReference::set_mult(double value) {
    if (allowNew && value != _original->mult) cloneOriginal();
    // Keeps what the palette returns, which is clamped: 1.5 is stored as 1.
    return mult = parent->set_mult(value);
}

bool RGBShaderReference::set_enabled(bool value) {
    // Only the sprite loses its shader; the palette stays in parent, so switching on again brings
    // the same colours back.
    if (const auto owner = _owner.get()) owner->shader = value ? parent->shader : nullptr;
    return enabled = value;
}

} // namespace shaders

CLASS(shaders::RGBPaletteShader, "shaders.RGBPaletteShader", FlxGraphicsShader) {}

CLASS(shaders::RGBPalette, "shaders.RGBPalette", Object) { MEMBERS(shader, r, g, b, mult); }

CLASS(shaders::RGBShaderReference, "shaders.RGBShaderReference", Object) {
    MEMBERS(r, g, b, mult, enabled, parent, _owner, _original, allowNew, cloneOriginal);
}
