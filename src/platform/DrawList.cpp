/*
 * Turns each quad into four vertices in one growing array and splits the array into batches
 * wherever the brush changes. A batch stores only its first quad and reaches to the start of the
 * next one. Clearing empties the list but keeps the array, so that later frames needn't allocate
 * it again.
 */
#include "platform/DrawList.hpp"
#include <algorithm>

namespace platform {

static const UniformValues noValues;

// 1 becomes 4096. The limit of 7.9 gives 32358, while 8 would give 32768 and no longer fit into 16
// bits.
static int16_t fixed(float number) { return int16_t(std::clamp(number, -7.9f, 7.9f) * 4096); }

void DrawList::draw(const Brush& brush, const Rect& source, const Affine& place, const Tint& tint) {
    // This comes first because begin() sets the texel sizes used below.
    if (!continues(brush)) begin(brush);
    if (quads == capacity) grow();

    // From pixels to parts of the texture: 64 of 256 becomes 0.25.
    const float left = source.x * texelWidth, right = (source.x + source.width) * texelWidth;
    const float top = source.y * texelHeight, bottom = (source.y + source.height) * texelHeight;
    const float x = float(place.tx), y = float(place.ty);
    const float rightX = float(place.a * source.width), rightY = float(place.b * source.width);
    const float downX = float(place.c * source.height), downY = float(place.d * source.height);
    Vertex vertex{};
    const float multiplier[] = {tint.red, tint.green, tint.blue, tint.alpha};
    const float offset[] = {tint.redOffset, tint.greenOffset, tint.blueOffset, tint.alphaOffset};
    std::ranges::transform(multiplier, vertex.multiplier, fixed);
    std::ranges::transform(offset, vertex.offset, fixed);

    Vertex* corner = &vertices[quads++ * 4];
    const auto put = [&](float x, float y, float u, float v) {
        vertex.x = x, vertex.y = y, vertex.u = u, vertex.v = v;
        *corner++ = vertex;
    };
    put(x, y, left, top);
    put(x + rightX, y + rightY, right, top);
    put(x + downX, y + downY, left, bottom);
    put(x + rightX + downX, y + rightY + downY, right, bottom);
}

void DrawList::fill(const Rect& area, const Tint& color) {
    // Without a texture a texel counts as 1, so the source is a unit square that the matrix
    // stretches to the area.
    draw({}, {0, 0, 1, 1}, {area.width, 0, 0, area.height, area.x, area.y}, color);
}

void DrawList::clear() {
    batches.clear();
    quads = 0;
}

bool DrawList::continues(const Brush& brush) const {
    if (batches.empty()) return false;
    const Batch& last = batches.back();
    // Values are compared by content with the batch's copy, since the caller may have changed them
    // behind the same pointer. Comparing textures by address works because the batch keeps its
    // texture alive.
    return brush.texture == last.brush.texture && brush.program == last.brush.program &&
           brush.blend == last.brush.blend && brush.smooth == last.brush.smooth &&
           (brush.values ? *brush.values : noValues) == last.values;
}

void DrawList::begin(const Brush& brush) {
    batches.push_back({.brush = brush,
                       .texture = brush.texture ? brush.texture->shared_from_this() : nullptr,
                       .values = brush.values ? *brush.values : noValues,
                       .first = quads});
    texelWidth = brush.texture ? 1.0f / float(brush.texture->width) : 1;
    texelHeight = brush.texture ? 1.0f / float(brush.texture->height) : 1;
}

void DrawList::grow() {
    // Doubling from 256 to 512, 1024 and so on keeps copying rare.
    const size_t larger = std::max<size_t>(256, capacity * 2);
    std::unique_ptr<Vertex[]> moved(new Vertex[larger * 4]);
    std::copy_n(vertices.get(), quads * 4, moved.get());
    vertices = std::move(moved);
    capacity = larger;
}

} // namespace platform
