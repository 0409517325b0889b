/*
 * Lets Lua scripts put shaders on sprites and read or write their uniforms. A script's
 * runtimeShaders holds the sources by name; setSpriteShader loads them if needed and builds a
 * shader object for the one sprite. The uniform callbacks then go from the object's name to its
 * sprite and on to that shader, so a shader has to be set before its uniforms can be. The player's
 * shader option is asked when a shader is loaded or set, not when one is removed or its uniforms
 * are used.
 */
#include "backend/ClientPrefs.hpp"
#include "backend/Paths.hpp"
#include "engine/objects/FlxSprite.hpp"
#include "vexillua/BriskoLua.hpp"
#include "vexillua/Callbacks.hpp"
#include "vexillua/LuaUtils.hpp"

namespace vexillua {

// Exists to give the lookup a class name, under which the table at the end of the code lists it;
// the callbacks here use the same method.
class ShaderFunctions {
public:
    static Ref<FlxRuntimeShader> getShader(const std::string& object);
};

namespace {
// Callers test the result, as there may be no such sprite.
Ref<FlxSprite> findSprite(const std::string& object) { return LuaUtils::findObject(object).to<Ref<FlxSprite>>(); }

bool shadersAreOn() { return backend::ClientPrefs::data->shaders; }

// With shaders switched off this is false before anything is loaded.
bool initLuaShader(const std::string& name) { return shadersAreOn() && BriskoLua::caller->initLuaShader(name); }

bool setSpriteShader(const std::string& object, const std::string& shader) {
    if (!shadersAreOn()) return false;
    const Ref<BriskoLua> script = BriskoLua::caller;
    // Sources are kept per script, so a name that initLuaShader has loaded ahead isn't loaded
    // again, while another script has to load its own.
    if (!script->runtimeShaders.has(shader) && !script->initLuaShader(shader)) {
        complain("setSpriteShader: Shader " + shader + " is missing!");
        return false;
    }
    const Ref<FlxSprite> sprite = findSprite(object);
    if (!sprite) return false;
    // The two sources of the shader; either may be null when just one file is there. A new
    // FlxRuntimeShader is made from them at each call, so two sprites with the same shader name
    // keep separate uniforms, and setting the shader again starts with fresh ones.
    const List<Value> halves = script->runtimeShaders.get(shader);
    sprite->shader = make<FlxRuntimeShader>(halves[0].to<Maybe<std::string>>(), halves[1].to<Maybe<std::string>>());
    return true;
}

// True means that the sprite exists, whether or not it had a shader.
bool removeSpriteShader(const std::string& object) {
    const Ref<FlxSprite> sprite = findSprite(object);
    if (sprite) sprite->shader = nullptr;
    return bool(sprite);
}

// The callback's name serves the message alone. A missing shader gives a complaint and null; an
// unknown uniform gives a mere hint, and the shader is returned all the same.
Ref<FlxRuntimeShader> findShader(const std::string& callback, const std::string& object, const std::string& uniform) {
    const auto shader = ShaderFunctions::getShader(object);
    if (!shader) complain(callback + ": Shader is not FlxRuntimeShader!");
    else if (!shader->parameter(uniform)) hint("The shader of " + object + " has no uniform " + uniform);
    return shader;
}

// Reads or writes a uniform by the shader's own methods: getFloat, setIntArray, …
Function getter(const std::string& kind) {
    // The kind is captured by value because the function outlives this call. It builds both names:
    // "Float" gives getShaderFloat for messages and getFloat for the method called.
    return [kind](const std::string& object, const std::string& uniform) {
        const auto shader = findShader("getShader" + kind, object, uniform);
        return shader ? Value(shader).call("get" + kind, {uniform}) : Value();
    };
}
Function setter(const std::string& kind) {
    return [kind](const std::string& object, const std::string& uniform, const Value& value) {
        const auto shader = findShader("setShader" + kind, object, uniform);
        // The result tells whether there was a shader, not whether it has that uniform.
        if (shader) Value(shader).call("set" + kind, {uniform, value});
        return bool(shader);
    };
}

// Not made by setter, since the script passes the name of an image, which has to become a bitmap
// first. A missing image gives false and leaves the uniform as it was.
bool setShaderSampler2D(const std::string& object, const std::string& uniform, const std::string& image) {
    const auto shader = findShader("setShaderSampler2D", object, uniform);
    if (!shader) return false;
    const auto graphic = LuaUtils::findImage(image);
    if (!graphic || !graphic->bitmap) return false;
    shader->setSampler2D(uniform, graphic->bitmap);
    return true;
}
} // namespace

// A missing object gives a complaint and null, a sprite without a shader gives null alone.
Ref<FlxRuntimeShader> ShaderFunctions::getShader(const std::string& object) {
    const Ref<FlxSprite> sprite = findSprite(object);
    if (!sprite) {
        complain("Error on getting shader: Object " + object + " not found");
        return nullptr;
    }
    const auto shader = sprite->shader.as<FlxRuntimeShader>();
    // The cast yields null for a shader of another class as well; this tells that case from having
    // no shader and throws.
    if (sprite->shader && !shader) throw Error("Invalid Cast");
    return shader;
}

Callbacks shaderFunctions() {
    return {
        {"initLuaShader", "name", "Loads shaders/name.frag and name.vert ahead; true when one of them is there.",
         initLuaShader},
        {"setSpriteShader", "object, shader", "Draws the object through a shader with values of its own.",
         setSpriteShader},
        {"removeSpriteShader", "object", "Draws the object without a shader again.", removeSpriteShader},
        {"getShaderBool", "object, uniform", "The value of a bool, nil until it is set.", getter("Bool")},
        {"getShaderBoolArray", "object, uniform", "The values of a bvec.", getter("BoolArray")},
        {"getShaderInt", "object, uniform", "The value of an int.", getter("Int")},
        {"getShaderIntArray", "object, uniform", "The values of an ivec.", getter("IntArray")},
        {"getShaderFloat", "object, uniform", "The value of a float.", getter("Float")},
        {"getShaderFloatArray", "object, uniform", "The values of a vec or a matrix.", getter("FloatArray")},
        {"setShaderBool", "object, uniform, value", "Sets a bool.", setter("Bool")},
        {"setShaderBoolArray", "object, uniform, values", "Sets a bvec.", setter("BoolArray")},
        {"setShaderInt", "object, uniform, value", "Sets an int.", setter("Int")},
        {"setShaderIntArray", "object, uniform, values", "Sets an ivec.", setter("IntArray")},
        {"setShaderFloat", "object, uniform, value", "Sets a float.", setter("Float")},
        {"setShaderFloatArray", "object, uniform, values", "Sets a vec or a matrix.", setter("FloatArray")},
        {"setShaderSampler2D", "object, uniform, image", "Gives a sampler2D an image from images/.",
         setShaderSampler2D},
    };
}

} // namespace vexillua

// Signatures reads this line too: it maps the quoted name to ShaderFunctions, the last part of the
// C++ name.
CLASS(vexillua::ShaderFunctions, "vexillua.ShaderFunctions") { STATICS(getShader); }
