#pragma once
#include "platform/Geometry.hpp"
#include "platform/Program.hpp"
#include "platform/Texture.hpp"
#include "platform/Window.hpp"
#include <memory>
#include <optional>
#include <unordered_map>

namespace platform {

enum class Blend : uint8_t { Normal, Add, Lighten, Multiply, Screen, Subtract };

// What consecutive quads must have in common to be drawn in one go. Null pointers are the plain white picture, the
// standard program and its default values.
struct Brush {
    const Texture* texture = nullptr;
    const Program* program = nullptr;
    const UniformValues* values = nullptr;
    Blend blend = Blend::Normal;
    bool smooth = true;
};

// Colour of one quad: each channel times its multiplier (up to 7), plus its offset (−1 to 1), before premultiplying.
struct Tint {
    float red = 1, green = 1, blue = 1, alpha = 1;
    float redOffset = 0, greenOffset = 0, blueOffset = 0, alphaOffset = 0;
};

// Draws textured quads, in pixels from the top left corner of the target. Quads are collected and go to the graphics
// card when the brush, the target or the clip changes; nobody else has to think of that.
class Gpu {
public:
    // Throws std::runtime_error with one clear line when the graphics card can't do what the game needs.
    explicit Gpu(Window& window);
    ~Gpu();
    Gpu(const Gpu&) = delete;
    Gpu& operator=(const Gpu&) = delete;

    // There is one at a time, null before and after it.
    static Gpu* current() { return instance; }

    // Null is the window. A new target begins without a clip.
    void setTarget(Texture* texture);
    int targetWidth() const;
    int targetHeight() const;
    // Nothing is drawn outside of it, until the next target or nullopt.
    void setClip(std::optional<Rect> area);
    void clear(const Tint& color = {0, 0, 0, 0});

    // Draws a part of the brush's texture. `source` is in its pixels; `place` says where its top left corner, a step to
    // the right and a step down land on the target. Hot: no allocation, no call to the driver unless the brush changes.
    void draw(const Brush& brush, const Rect& source, const Affine& place, const Tint& tint = {});
    // A plain rectangle.
    void fill(const Rect& area, const Tint& color);
    void flush();

    // What the target shows now, made opaque when it is the window.
    Picture read();
    // Ends the frame: shows it in the window.
    void present();

    // Compiled once per pair of sources and kept, so it may be asked for at any time. Never null.
    const Program* program(const std::string& fragmentSource, const std::string& vertexSource = "");

    int largestTexture() const { return maxTextureSize; }
    int drawCalls() const { return lastDrawCalls; } // of the last whole frame

private:
    friend class Texture;
    struct Vertex {
        float x, y, u, v;
        int16_t multiplier[4]; // in 4096ths, as are the offsets
        int16_t offset[4];
    };

    bool continues(const Brush& brush) const;
    void begin(const Brush& brush);
    void use(const Program& program);
    void upload(const Uniform& uniform, const float* numbers);
    void setBlend(Blend blend);
    void bind(const Texture& texture, int unit);
    // Before a texture changes, is read or goes: what needs it as it is gets drawn now.
    void settle(const Texture& texture);

    static inline Gpu* instance = nullptr;
    static inline const UniformValues noValues;

    Window& window;
    int maxTextureSize = 0;
    Texture* target = nullptr;

    std::unique_ptr<Vertex[]> vertices;
    int quads = 0;
    Brush brush; // of the collected quads
    UniformValues values;
    float texelWidth = 1, texelHeight = 1;

    unsigned vertexBuffer = 0, indexBuffer = 0;
    int drawCallsNow = 0, lastDrawCalls = 0;

    std::unordered_map<std::string, std::unique_ptr<Program>> programs;
    std::unique_ptr<Texture> white;
    const Program* plain = nullptr;
};

} // namespace platform
