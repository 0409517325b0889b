#pragma once
#include "platform/Geometry.hpp"
#include "platform/Program.hpp"
#include "platform/Texture.hpp"
#include <cstdint>
#include <memory>
#include <vector>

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
    bool operator==(const Tint&) const = default;

    // Of a colour as the game knows it, 0xAARRGGBB; its own alpha doesn't count.
    static Tint of(int color, double alpha = 1) {
        const auto channel = [=](int shift) { return float(color >> shift & 255) / 255; };
        return {channel(16), channel(8), channel(0), float(alpha)};
    }
};

// Textured quads in the order in which they will be drawn (Gpu::submit), in pixels from the top left corner of the
// target. It keeps the textures and copies the uniform values, so everything may change or go in the meantime.
class DrawList {
public:
    // Draws a part of the brush's texture. `source` is in its pixels; `place` says where its top left corner, a step to
    // the right and a step down land. Hot: it allocates only when the brush changes.
    void draw(const Brush& brush, const Rect& source, const Affine& place, const Tint& tint = {});
    // A plain rectangle.
    void fill(const Rect& area, const Tint& color);

    bool empty() const { return quads == 0; }
    void clear();

private:
    friend class Gpu;
    struct Vertex {
        float x, y, u, v;
        int16_t multiplier[4]; // in 4096ths, as are the offsets
        int16_t offset[4];
    };
    struct Batch {
        Brush brush; // its values are those below
        std::shared_ptr<const Texture> texture;
        UniformValues values;
        size_t first;
    };

    bool continues(const Brush& brush) const;
    void begin(const Brush& brush);
    void grow();

    std::vector<Batch> batches;
    std::unique_ptr<Vertex[]> vertices;
    size_t quads = 0, capacity = 0;
    float texelWidth = 1, texelHeight = 1;
};

} // namespace platform
