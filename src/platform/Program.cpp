/*
 * Builds an OpenGL program from two GLSL sources and works out which uniforms they have. The
 * constructor first reads the declarations from the text, which needs no graphics card, and lays
 * out a place for each uniform in the initial values. Then it wraps the sources in the shared
 * headers and compiles them, for a second time under a newer GLSL version if the first fails. Only
 * after a good link does readDefaults() ask for locations and starting values. An empty message
 * stands for success throughout, so each failure has to leave some text in it.
 */
#include "platform/Gpu.hpp"

#include <algorithm>
#include <cctype>
#include <epoxy/gl.h>
#include <map>

namespace platform {

// What both halves share. The names that begin with "tint" are the renderer's own.
static const std::string varyings = R"(
varying vec2 openfl_TextureCoordv;
varying float openfl_Alphav;
varying vec3 tintMultiplierv;
varying vec4 tintOffsetv;
varying float tintedv;
uniform vec2 openfl_TextureSize;
#define hasTransform true
#define hasColorTransform (tintedv > 0.5)
)";

// The source's own main runs inside of ours, so that a shader which writes only some of the values loses none.
static const std::string vertexHeader = varyings + R"(
attribute vec4 openfl_Position;
attribute vec2 openfl_TextureCoord;
attribute vec4 tintMultiplier;
attribute vec4 tintOffset;
uniform mat4 openfl_Matrix;
#define openfl_Alpha (tintMultiplier.a / 4096.0)
#define main shaderMain
)";
// The attributes count 4096 as 1.0, so a multiplier of 2048 halves a colour. Alpha alone doesn't
// make a vertex tinted. The varyings are set before shaderMain(), so the source may still
// overwrite them.
static const std::string vertexFooter = R"(
#undef main
void main() {
    openfl_TextureCoordv = openfl_TextureCoord;
    openfl_Alphav = openfl_Alpha;
    tintMultiplierv = tintMultiplier.rgb / 4096.0;
    tintOffsetv = tintOffset / 4096.0;
    tintedv = tintMultiplier.rgb != vec3(4096.0) || tintOffset != vec4(0.0) ? 1.0 : 0.0;
    shaderMain();
}
)";

static const std::string fragmentHeader = varyings + R"(
uniform sampler2D bitmap;
vec4 flixel_texture2D(sampler2D picture, vec2 place) {
    vec4 texel = texture2D(picture, place);
    if (texel.a == 0.0) return vec4(0.0);
    float alpha = clamp(texel.a * openfl_Alphav + tintOffsetv.a, 0.0, 1.0);
    vec3 color = texel.rgb / texel.a * tintMultiplierv + tintOffsetv.rgb;
    return vec4(clamp(color, 0.0, 1.0) * alpha, alpha);
}
)";

static const std::string standardVertex = R"(#pragma header
void main() { gl_Position = openfl_Matrix * openfl_Position; }
)";
static const std::string standardFragment = R"(#pragma header
void main() { gl_FragColor = flixel_texture2D(bitmap, openfl_TextureCoordv); }
)";

// Takes out what must come first, wherever it stands. Words that only mean something on phones become nothing.
static std::string takeBeginning(std::string& source, std::string version) {
    std::string extensions;
    for (size_t at = 0; (at = source.find('#', at)) != std::string::npos; at++) {
        // Stops before the line's end, so erasing it leaves the line break and later lines keep
        // their numbers.
        const std::string line = source.substr(at, source.find_first_of("\r\n", at) - at);
        const bool isVersion = line.starts_with("#version");
        // A version in the source wins over the one passed in, so both tries of the constructor
        // then use the same.
        if (isVersion) version = line;
        else if (line.starts_with("#extension")) extensions += line + "\n";
        else continue;
        source.erase(at, line.size());
    }
    return version + "\n" + extensions + "#define precision\n#define lowp\n#define mediump\n#define highp\n#line 0\n";
}

// Puts the header in the place of its line; the compiler goes on counting lines as the author does.
static std::string withHeader(std::string source, const std::string& version, const std::string& header,
                              const std::string& footer) {
    static const std::string pragma = "#pragma header";
    // Shortens source, so the header's position may only be looked up afterwards.
    const std::string beginning = takeBeginning(source, version);
    const size_t at = source.find(pragma);
    if (at == std::string::npos) return beginning + source;
    const auto linesBefore = std::count(source.begin(), source.begin() + at, '\n');
    return beginning + source.substr(0, at) + header + "#line " + std::to_string(linesBefore) + "\n" +
           source.substr(at + pragma.size()) + footer;
}

// Words and single signs, without comments.
static std::vector<std::string> tokens(const std::string& source) {
    // The cast matters because isalnum() isn't defined for negative chars, which bytes outside of
    // ASCII may be.
    const auto isWord = [&](size_t at) { return std::isalnum(uint8_t(source[at])) || source[at] == '_'; };
    std::vector<std::string> result;
    for (size_t at = 0, end; at < source.size(); at = end) {
        // By default one sign is consumed; the branches below move the end past a comment or a
        // whole word. "a[3];" gives a, [, 3, ] and ;.
        end = at + 1;
        if (source.compare(at, 2, "//") == 0) end = source.find('\n', at);
        else if (source.compare(at, 2, "/*") == 0) end = std::min(source.find("*/", at + 2), source.size() - 2) + 2;
        else if (std::isspace(uint8_t(source[at]))) continue;
        else {
            while (isWord(at) && end < source.size() && isWord(end)) end++;
            result.push_back(source.substr(at, end - at));
        }
        // A line comment at the very end has no line break and leaves npos here.
        end = std::min(end, source.size());
    }
    return result;
}

// Names that stand for one word, as in "#define COUNT 3".
static std::vector<std::string> withoutMacros(std::vector<std::string> words) {
    std::map<std::string, std::string> macros;
    // Written as a sum because size() - 3 would wrap around for a shorter list.
    for (size_t i = 0; i + 3 < words.size(); i++)
        if (words[i] == "#" && words[i + 1] == "define") macros[words[i + 2]] = words[i + 3];
    for (std::string& word : words)
        if (const auto macro = macros.find(word); macro != macros.end()) word = macro->second;
    return words;
}

struct Program::Type {
    const char* name;
    Uniform::Kind kind;
    int components;
};

// Null for a type that isn't in the table; declare() then passes over that uniform.
const Program::Type* Program::typeOf(const std::string& name) {
    using enum Uniform::Kind;
    static constexpr Type types[] = {
        {"float", Float, 1}, {"vec2", Float, 2},  {"vec3", Float, 3},   {"vec4", Float, 4},
        {"int", Int, 1},     {"ivec2", Int, 2},   {"ivec3", Int, 3},    {"ivec4", Int, 4},
        {"bool", Bool, 1},   {"bvec2", Bool, 2},  {"bvec3", Bool, 3},   {"bvec4", Bool, 4},
        {"mat2", Matrix, 4}, {"mat3", Matrix, 9}, {"mat4", Matrix, 16}, {"sampler2D", Sampler, 1},
    };
    const auto* type = std::ranges::find(types, name, &Type::name);
    return type == std::end(types) ? nullptr : type;
}

Program::Program(const std::string& fragmentSource, const std::string& vertexSource) {
    // The fragment half goes first, so its declaration stands where both halves name the same
    // uniform.
    declare(fragmentSource);
    declare(vertexSource);
    if (!Gpu::current()) {
        message = "there is no graphics card";
        return;
    }
    // Many drivers know functions like `round` in every version, and many authors only such a driver.
    for (const char* version : {"#version 120", "#version 130"}) {
        compile(withHeader(fragmentSource.empty() ? standardFragment : fragmentSource, version, fragmentHeader, ""),
                withHeader(vertexSource.empty() ? standardVertex : vertexSource, version, vertexHeader, vertexFooter));
        // GLSL 1.30 needs OpenGL 3.0, which epoxy reports as 30. When both tries fail, the message
        // is that of the second.
        if (message.empty() || epoxy_gl_version() < 30) break;
    }
    if (message.empty()) readDefaults();
}

Program::~Program() {
    // A program that was never compiled has the id 0, which OpenGL ignores.
    if (Gpu::current()) glDeleteProgram(id);
}

// The result points into declared and would dangle if that list grew.
const Uniform* Program::uniform(std::string_view name) const {
    const auto found = std::ranges::find(declared, name, &Uniform::name);
    return found == declared.end() ? nullptr : &*found;
}

// Read from the source, because the compiler only tells of the uniforms that matter to the result.
void Program::declare(const std::string& source) {
    // Macros are replaced first, so that an array size given by name is a number by the time it is
    // read.
    std::vector<std::string> words = withoutMacros(tokens(source));
    words.insert(words.end(), 4, ";"); // so that looking ahead never leaves the list
    for (auto word = words.begin(); word != words.end(); ++word) {
        if (*word != "uniform") continue;
        if (word[1] == "lowp" || word[1] == "mediump" || word[1] == "highp") ++word;
        const Type* type = typeOf(*++word);
        if (!type) continue;
        int depth = 0;
        // A name follows the type or a comma outside of parentheses. In "uniform vec3 a =
        // vec3(1.0, 2.0, 3.0), b[2];" the commas at depth 1 are passed over, leaving a with a
        // count of 1 and b with 2.
        for (bool name = true; *++word != ";"; name = depth == 0 && *word == ",") {
            if (name) declare(*type, *word, word[1] == "[" ? std::atoi(word[2].c_str()) : 1);
            if (*word == "(") depth++;
            if (*word == ")") depth--;
        }
    }
}

void Program::declare(const Type& type, const std::string& name, int count) {
    // Keeps the first of two declarations, and leaves out the names that belong to the headers and
    // the renderer.
    if (uniform(name) || name == "bitmap" || name.starts_with("openfl_")) return;
    if (type.kind == Uniform::Kind::Sampler) {
        // The place is the list's size before it grows, so the order of these two lines matters.
        declared.push_back({name, type.kind, 1, 1, int(initial.textures.size())});
        initial.textures.push_back(nullptr);
    } else {
        // Numbers lie without gaps: after "float a" at place 0, "vec3 b[2]" gets place 1 and the
        // list grows to 7. A size that atoi() can't read comes as 0 and counts as 1.
        declared.push_back({name, type.kind, type.components, std::clamp(count, 1, 4096), int(initial.numbers.size())});
        initial.numbers.resize(initial.numbers.size() + declared.back().size());
    }
}

// The first error; warnings may come before it.
static std::string firstError(const std::string& log) {
    const size_t error = log.find("rror"); // some write it large
    // On the first line rfind() gives npos, and adding 1 wraps it to 0, the start of the log. A
    // log without an error is likewise read from its start.
    const size_t line = error == std::string::npos ? 0 : log.rfind('\n', error) + 1;
    const size_t start = log.find_first_not_of(" \n", line);
    return start == std::string::npos ? "" : log.substr(start, log.find('\n', start) - start);
}

// Returns the shader even when it failed, and the caller has to delete it.
static unsigned compiled(unsigned kind, const std::string& source, std::string& error) {
    const unsigned shader = glCreateShader(kind);
    const char* text = source.c_str();
    glShaderSource(shader, 1, &text, nullptr);
    glCompileShader(shader);
    int good = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &good);
    // An error that is already there is kept, so the vertex half can't replace the fragment half's
    // complaint.
    if (good || !error.empty()) return shader;
    char log[2048] = "";
    glGetShaderInfoLog(shader, sizeof log, nullptr, log);
    error = firstError(log);
    if (error.empty()) error = "the shader doesn't compile";
    return shader;
}

void Program::compile(const std::string& fragmentSource, const std::string& vertexSource) {
    glDeleteProgram(id); // of a try before
    message.clear();
    // The elements of a braced list are evaluated in order, so the fragment half is compiled
    // first.
    const unsigned halves[] = {compiled(GL_FRAGMENT_SHADER, fragmentSource, message),
                               compiled(GL_VERTEX_SHADER, vertexSource, message)};
    id = glCreateProgram();
    for (const unsigned half : halves) glAttachShader(id, half);
    const char* attributes[] = {"openfl_Position", "openfl_TextureCoord", "tintMultiplier", "tintOffset"};
    // Takes effect only at linking, so it has to come before. The position in the list is the
    // location: 0 for openfl_Position up to 3 for tintOffset.
    for (unsigned i = 0; i < std::size(attributes); i++) glBindAttribLocation(id, i, attributes[i]);
    if (message.empty()) glLinkProgram(id);
    // Attached shaders are only marked here; OpenGL frees them together with the program.
    for (const unsigned half : halves) glDeleteShader(half);
    int good = 0;
    glGetProgramiv(id, GL_LINK_STATUS, &good);
    // After a failed half nothing was linked, and its message must not give way to an empty log.
    if (good || !message.empty()) return;
    char log[2048] = "";
    glGetProgramInfoLog(id, sizeof log, nullptr, log);
    message = firstError(log);
    // Without this a failed link with an empty log would pass for success in the constructor.
    if (message.empty()) message = "the two halves don't fit together";
}

void Program::readDefaults() {
    matrixLocation = glGetUniformLocation(id, "openfl_Matrix");
    sizeLocation = glGetUniformLocation(id, "openfl_TextureSize");
    for (Uniform& uniform : declared) {
        uniform.location = glGetUniformLocation(id, uniform.name.c_str());
        // A uniform that the compiler dropped keeps its zeros, and a sampler has no numbers to
        // read.
        if (uniform.location < 0 || uniform.kind == Uniform::Kind::Sampler) continue;
        for (int i = 0; i < uniform.count; i++) {
            const std::string element = uniform.count > 1 ? uniform.name + "[" + std::to_string(i) + "]" : uniform.name;
            // OpenGL hands out one element at a time. The compiler may drop elements at an array's
            // end, so each location is checked on its own.
            const int location = glGetUniformLocation(id, element.c_str());
            // Integers and booleans arrive converted to floats. For a vec3 array at place 1,
            // element 1 starts at 1 + 1 * 3 = 4.
            if (location >= 0) glGetUniformfv(id, location, &initial.numbers[uniform.place + i * uniform.components]);
        }
    }
}

} // namespace platform
