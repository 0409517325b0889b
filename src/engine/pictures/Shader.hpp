#pragma once

#include "engine/pictures/BitmapData.hpp"
#include "platform/Program.hpp"

// The value of one uniform: a list of its numbers or booleans, null until it is set.
class ShaderParameter : public Object {
public:
    MaybeList<Value> value;
};

// A program for the graphics card with values of its own. Each uniform of its source is a field by its name.
class Shader : public Object {
public:
    void construct(const std::string& fragmentSource = "", const std::string& vertexSource = "");
    Ref<ShaderParameter> parameter(std::string_view name) const; // null when the source has no such uniform
    bool readOther(std::string_view name, Value& value) const override;
    void destroy() override;

    const platform::Program* program() const { return compiled.get(); }
    // As they are now.
    const platform::UniformValues& values();

private:
    std::shared_ptr<const platform::Program> compiled;
    std::vector<Ref<ShaderParameter>> parameters; // in the order of the program's uniforms
    platform::UniformValues current;
};

// A shader for sprites. A missing half is the standard one.
class FlxGraphicsShader : public Shader {
public:
    void construct(const Maybe<std::string>& fragmentSource = {}, const Maybe<std::string>& vertexSource = {});
};

// A shader whose source came with a mod.
class FlxRuntimeShader : public FlxGraphicsShader {
public:
    Value getBool(const std::string& name) const { return first(name); }
    Value getInt(const std::string& name) const { return first(name); }
    Value getFloat(const std::string& name) const { return first(name); }
    List<Value> getBoolArray(const std::string& name) const { return all(name); }
    List<Value> getIntArray(const std::string& name) const { return all(name); }
    List<Value> getFloatArray(const std::string& name) const { return all(name); }
    void setBool(const std::string& name, bool value) { set(name, {value}); }
    void setInt(const std::string& name, int value) { set(name, {value}); }
    void setFloat(const std::string& name, double value) { set(name, {value}); }
    void setBoolArray(const std::string& name, const List<Value>& value) { set(name, value); }
    void setIntArray(const std::string& name, const List<Value>& value) { set(name, value); }
    void setFloatArray(const std::string& name, const List<Value>& value) { set(name, value); }
    void setSampler2D(const std::string& name, const Ref<BitmapData>& bitmap) { set(name, {bitmap}); }

private:
    List<Value> all(const std::string& name) const;
    Value first(const std::string& name) const;
    void set(const std::string& name, const List<Value>& value);
};

// What a camera's picture goes through on its way to the screen.
class BitmapFilter : public Object {};

class ShaderFilter : public BitmapFilter {
public:
    void construct(const Ref<Shader>& newShader = {}) { shader = newShader; }
    Ref<Shader> shader;
};
