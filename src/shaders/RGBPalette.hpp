#pragma once

#include "engine/objects/FlxSprite.hpp"

namespace shaders {

// For shaders that recolour art whose red, green and blue are masks: uniforms r, g, b, mult, and `recolored(color)`.
extern const char* const recoloring;

class RGBPaletteShader : public FlxGraphicsShader {
public:
    void construct();
};

// Three colours and how strongly they replace those of the art, with a shader that shows them.
class RGBPalette : public Object {
public:
    void construct();

    int set_r(int value);
    int set_g(int value);
    int set_b(int value);
    double set_mult(double value);

    Ref<RGBPaletteShader> shader;
    Watched<int, RGBPalette> r, g, b;
    Watched<double, RGBPalette> mult;
};

// One sprite's view of a palette that many share. The first change makes a copy for this sprite alone.
class RGBShaderReference : public Object {
public:
    void construct(const Ref<FlxSprite>& owner = {}, const Ref<RGBPalette>& palette = {});
    void cloneOriginal();
    // What scripts write in its place: another one, a record of its fields, or null for the art's own colours.
    Ref<RGBShaderReference> replacedBy(const Value& value);

    int set_r(int value);
    int set_g(int value);
    int set_b(int value);
    double set_mult(double value);
    bool set_enabled(bool value);

    Watched<int, RGBShaderReference> r, g, b;
    Watched<double, RGBShaderReference> mult;
    Watched<bool, RGBShaderReference> enabled{true};
    Ref<RGBPalette> parent;
    Weak<FlxSprite> _owner;
    Ref<RGBPalette> _original;
    bool allowNew = true;
};

} // namespace shaders
