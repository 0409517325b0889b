/*
 * Pairs each uniform of a shader program with a settable object and, when the shader is drawn,
 * gathers these objects into the one block of values that goes with the program. The parameters
 * are built in the order of the program's uniforms, and both the lookup by name and the gathering
 * rely on that shared index. Scripts reach a parameter as a field or through the runtime shader's
 * getters and setters, which pass over names the source doesn't have.
 */
#include "engine/pictures/Shader.hpp"

#include "platform/Gpu.hpp"

using platform::Gpu;
using platform::Uniform;

void Shader::construct(const std::string& fragmentSource, const std::string& vertexSource) {
    // Without a graphics card the program is still made from its sources, so that its uniforms are
    // known and the parameters exist.
    compiled = Gpu::current() ? Gpu::current()->program(fragmentSource, vertexSource)
                              : std::make_shared<platform::Program>(fragmentSource, vertexSource);
    parameters.clear();
    for (size_t i = 0; i < compiled->uniforms().size(); ++i) parameters.push_back(make<ShaderParameter>());
}

Ref<ShaderParameter> Shader::parameter(std::string_view name) const {
    const Uniform* uniform = compiled ? compiled->uniform(name) : nullptr;
    // The distance from the first uniform is the index of the parameter: the third uniform leads
    // to parameters[2].
    return uniform ? parameters[size_t(uniform - compiled->uniforms().data())] : nullptr;
}

bool Shader::readOther(std::string_view name, Value& value) const {
    const auto found = parameter(name);
    value = found;
    return bool(found);
}

// The parameters stay: whoever still moves one does no harm.
void Shader::destroy() {
    for (const auto& parameter : parameters) parameter->value = List<Value>(Null());
}

const platform::UniformValues& Shader::values() {
    // Starting from the defaults on each call lets a parameter that was set back to null return to
    // its default. The result is a member, so the next call overwrites it.
    current = compiled->defaults();
    for (size_t i = 0; i < parameters.size(); ++i) {
        const List<Value>& given = parameters[i]->value;
        const Uniform& uniform = compiled->uniforms()[i];
        if (!given) continue;
        // For a sampler, `place` counts textures; for the other kinds it counts single numbers.
        if (uniform.kind == Uniform::Kind::Sampler) {
            const auto bitmap = given[0].to<Ref<BitmapData>>();
            current.textures[size_t(uniform.place)] = bitmap ? bitmap->texture() : nullptr;
            continue;
        }
        // Surplus numbers are dropped and missing ones keep their defaults: two numbers for a
        // uniform of size 4 fill only its first two places.
        const size_t size = std::min(given.size(), size_t(uniform.size()));
        for (size_t n = 0; n < size; ++n) current.numbers[size_t(uniform.place) + n] = given[n].to<float>();
    }
    return current;
}

void FlxGraphicsShader::construct(const Maybe<std::string>& fragmentSource, const Maybe<std::string>& vertexSource) {
    Shader::construct(fragmentSource.value_or(""), vertexSource.value_or(""));
}

List<Value> FlxRuntimeShader::all(const std::string& name) const {
    const auto found = parameter(name);
    return found ? found->value : List<Value>(Null());
}

Value FlxRuntimeShader::first(const std::string& name) const {
    const auto values = all(name);
    return values ? values[0] : Value();
}

void FlxRuntimeShader::set(const std::string& name, const List<Value>& value) {
    if (const auto found = parameter(name)) found->value = value;
}

CLASS(ShaderParameter, "ShaderParameter", Object) { MEMBERS(value); }
CLASS(Shader, "openfl.display.Shader", Object) {}
CLASS(FlxGraphicsShader, "flixel.graphics.tile.FlxGraphicsShader", Shader) {}
CLASS(FlxRuntimeShader, "flixel.addons.display.FlxRuntimeShader", FlxGraphicsShader) {
    MEMBERS(getBool, getBoolArray, getInt, getIntArray, getFloat, getFloatArray, setBool, setBoolArray, setInt,
            setIntArray, setFloat, setFloatArray, setSampler2D);
}
CLASS(BitmapFilter, "openfl.filters.BitmapFilter", Object) {}
CLASS(ShaderFilter, "openfl.filters.ShaderFilter", BitmapFilter) { MEMBERS(shader); }
