#pragma once
#include <memory>
#include <string>
#include <vector>

namespace platform {

class Texture;

// The values for one program's uniforms: the numbers of all of them in a row, then the pictures of its samplers.
struct UniformValues {
    std::vector<float> numbers;
    std::vector<std::shared_ptr<const Texture>> textures;
    bool operator==(const UniformValues&) const = default;
};

// A uniform as its source declares it. Those that the compiler drops are here too, so they can be set like the others.
struct Uniform {
    enum class Kind { Float, Int, Bool, Matrix, Sampler };

    std::string name;
    Kind kind;
    int components; // numbers in one element: 1 to 4, for a matrix its rows times its columns
    int count;      // elements of an array, else 1
    int place;      // of its first number in UniformValues::numbers, for a sampler in UniformValues::textures
    int location = -1;

    int size() const { return components * count; }
};

// A vertex and a fragment shader in GLSL 1.20. "#pragma header" in either brings the names that Program.cpp lists; an
// empty half is the standard one. Gpu::program compiles each pair of sources once; made without a Gpu it knows its
// uniforms and draws nothing.
class Program {
public:
    Program(const std::string& fragmentSource, const std::string& vertexSource);
    ~Program();
    Program(const Program&) = delete;
    Program& operator=(const Program&) = delete;

    // The compiler's first complaint, empty when all is well. A program with an error draws like none.
    const std::string& error() const { return message; }
    const std::vector<Uniform>& uniforms() const { return declared; }
    const Uniform* uniform(std::string_view name) const;
    // What the source itself gives its uniforms: the values to start from.
    const UniformValues& defaults() const { return initial; }

private:
    friend class Gpu;
    struct Type;
    static const Type* typeOf(const std::string& name);
    void declare(const std::string& source);
    void declare(const Type& type, const std::string& name, int count);
    void compile(const std::string& fragmentSource, const std::string& vertexSource);
    void readDefaults();

    unsigned id = 0;
    int matrixLocation = -1;
    int sizeLocation = -1;
    std::string message;
    std::vector<Uniform> declared;
    UniformValues initial;
};

} // namespace platform
