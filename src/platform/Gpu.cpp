#include "platform/Gpu.hpp"
#include <algorithm>
#include <cmath>
#include <cstddef>
#include <epoxy/gl.h>
#include <fmt/format.h>
#include <stdexcept>
#include <utility>

namespace platform {

// Quads in one draw call: as many as 16-bit indices reach.
static constexpr int capacity = 16384;

Gpu::Gpu(Window& window)
    : window(window)
    , vertices(new Vertex[capacity * 4]) {
    if (epoxy_gl_version() < 21 || (epoxy_gl_version() < 30 && !epoxy_has_gl_extension("GL_ARB_framebuffer_object")))
        throw std::runtime_error(fmt::format("The graphics card can't do OpenGL 2.1 with framebuffer objects ({})",
                                             reinterpret_cast<const char*>(glGetString(GL_VERSION))));
    glGetIntegerv(GL_MAX_TEXTURE_SIZE, &maxTextureSize);
    instance = this;
    glPixelStorei(GL_UNPACK_ALIGNMENT, 4);
    glEnable(GL_BLEND);

    std::vector<uint16_t> indices;
    for (int corner = 0; corner < capacity * 4; corner += 4)
        for (const int step : {0, 1, 2, 2, 1, 3}) indices.push_back(uint16_t(corner + step));
    glGenBuffers(1, &indexBuffer);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indexBuffer);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, indices.size() * sizeof indices[0], indices.data(), GL_STATIC_DRAW);

    glGenBuffers(1, &vertexBuffer);
    glBindBuffer(GL_ARRAY_BUFFER, vertexBuffer);
    const auto attribute = [](int index, int size, unsigned type, size_t offset) {
        glEnableVertexAttribArray(index);
        glVertexAttribPointer(index, size, type, GL_FALSE, sizeof(Vertex), reinterpret_cast<const void*>(offset));
    };
    attribute(0, 2, GL_FLOAT, offsetof(Vertex, x));
    attribute(1, 2, GL_FLOAT, offsetof(Vertex, u));
    attribute(2, 4, GL_SHORT, offsetof(Vertex, multiplier));
    attribute(3, 4, GL_SHORT, offsetof(Vertex, offset));

    white = std::make_unique<Texture>(Picture(1, 1, 0xFFFFFFFF));
    plain = program("");
    setTarget(nullptr);
}

Gpu::~Gpu() {
    white.reset();
    programs.clear();
    glDeleteBuffers(1, &vertexBuffer);
    glDeleteBuffers(1, &indexBuffer);
    instance = nullptr;
}

int Gpu::targetWidth() const { return target ? target->width : window.width(); }

int Gpu::targetHeight() const { return target ? target->height : window.height(); }

void Gpu::setTarget(Texture* texture) {
    flush();
    target = texture;
    if (texture && !texture->framebuffer) {
        glGenFramebuffers(1, &texture->framebuffer);
        glBindFramebuffer(GL_FRAMEBUFFER, texture->framebuffer);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture->id, 0);
    }
    glBindFramebuffer(GL_FRAMEBUFFER, texture ? texture->framebuffer : 0);
    glViewport(0, 0, targetWidth(), targetHeight());
    glDisable(GL_SCISSOR_TEST);
}

void Gpu::setClip(std::optional<Rect> area) {
    flush();
    if (!area) return glDisable(GL_SCISSOR_TEST);
    const int left = int(std::lround(area->x)), right = int(std::lround(area->x + area->width));
    const int top = int(std::lround(area->y)), bottom = int(std::lround(area->y + area->height));
    glEnable(GL_SCISSOR_TEST);
    glScissor(left, target ? top : targetHeight() - bottom, std::max(0, right - left), std::max(0, bottom - top));
}

void Gpu::clear(const Tint& color) {
    flush();
    glClearColor(color.red * color.alpha, color.green * color.alpha, color.blue * color.alpha, color.alpha);
    glClear(GL_COLOR_BUFFER_BIT);
}

static int16_t fixed(float number) { return int16_t(std::clamp(number, -7.9f, 7.9f) * 4096); }

void Gpu::draw(const Brush& wanted, const Rect& source, const Affine& place, const Tint& tint) {
    if (quads == capacity || !continues(wanted)) begin(wanted);

    const float u[] = {source.x * texelWidth, (source.x + source.width) * texelWidth};
    const float v[] = {source.y * texelHeight, (source.y + source.height) * texelHeight};
    const float x = float(place.tx), y = float(place.ty);
    const float rightX = float(place.a * source.width), rightY = float(place.b * source.width);
    const float downX = float(place.c * source.height), downY = float(place.d * source.height);
    const Vertex first = {
        x,
        y,
        u[0],
        v[0],
        {fixed(tint.red), fixed(tint.green), fixed(tint.blue), fixed(tint.alpha)},
        {fixed(tint.redOffset), fixed(tint.greenOffset), fixed(tint.blueOffset), fixed(tint.alphaOffset)}};
    Vertex* corner = &vertices[quads++ * 4];
    const auto put = [&](float x, float y, float u, float v) {
        *corner = first;
        corner->x = x, corner->y = y, corner->u = u, corner->v = v;
        corner++;
    };
    put(x, y, u[0], v[0]);
    put(x + rightX, y + rightY, u[1], v[0]);
    put(x + downX, y + downY, u[0], v[1]);
    put(x + rightX + downX, y + rightY + downY, u[1], v[1]);
}

void Gpu::fill(const Rect& area, const Tint& color) {
    draw({}, {0, 0, 1, 1}, {area.width, 0, 0, area.height, area.x, area.y}, color);
}

bool Gpu::continues(const Brush& wanted) const {
    return wanted.texture == brush.texture && wanted.program == brush.program && wanted.blend == brush.blend &&
           wanted.smooth == brush.smooth && (wanted.values ? *wanted.values : noValues) == values;
}

void Gpu::begin(const Brush& wanted) {
    flush();
    brush = wanted;
    values = wanted.values ? *wanted.values : noValues;
    const Texture& texture = wanted.texture ? *wanted.texture : *white;
    texelWidth = 1.0f / float(texture.width);
    texelHeight = 1.0f / float(texture.height);
}

void Gpu::flush() {
    if (quads == 0) return;
    const Program& program = brush.program && brush.program->error().empty() ? *brush.program : *plain;
    const Texture& texture = brush.texture ? *brush.texture : *white;
    use(program);
    glUniform2f(program.sizeLocation, float(texture.width), float(texture.height));
    bind(texture, 0);
    setBlend(brush.blend);
    glBufferData(GL_ARRAY_BUFFER, quads * 4 * sizeof(Vertex), vertices.get(), GL_STREAM_DRAW);
    glDrawElements(GL_TRIANGLES, quads * 6, GL_UNSIGNED_SHORT, nullptr);
    quads = 0;
    drawCallsNow++;
}

void Gpu::bind(const Texture& texture, int unit) {
    glActiveTexture(GL_TEXTURE0 + unit);
    glBindTexture(GL_TEXTURE_2D, texture.id);
    if (texture.smooth == brush.smooth) return;
    texture.smooth = brush.smooth;
    for (const int use : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
        glTexParameteri(GL_TEXTURE_2D, use, brush.smooth ? GL_LINEAR : GL_NEAREST);
}

// The colours are premultiplied. Modes that only change what is already there leave the target's alpha alone, so that
// they still work when that target is itself laid over something.
void Gpu::setBlend(Blend blend) {
    struct Mode {
        unsigned equation, source, destination, alphaSource, alphaDestination;
    };
    static constexpr Mode modes[] = {
        {GL_FUNC_ADD, GL_ONE, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA}, // Normal
        {GL_FUNC_ADD, GL_ONE, GL_ONE, GL_ZERO, GL_ONE},                                // Add
        {GL_MAX, GL_ONE, GL_ONE, GL_ONE, GL_ONE_MINUS_SRC_ALPHA},                      // Lighten
        {GL_FUNC_ADD, GL_DST_COLOR, GL_ONE_MINUS_SRC_ALPHA, GL_ZERO, GL_ONE},          // Multiply
        {GL_FUNC_ADD, GL_ONE, GL_ONE_MINUS_SRC_COLOR, GL_ONE, GL_ONE_MINUS_SRC_ALPHA}, // Screen
        {GL_FUNC_REVERSE_SUBTRACT, GL_ONE, GL_ONE, GL_ZERO, GL_ONE},                   // Subtract
    };
    const Mode& mode = modes[size_t(blend)];
    glBlendEquationSeparate(mode.equation, GL_FUNC_ADD);
    glBlendFuncSeparate(mode.source, mode.destination, mode.alphaSource, mode.alphaDestination);
}

void Gpu::use(const Program& program) {
    // Row 0 is the top of a picture: in a texture that is the first row, in a window the last.
    const float width = float(std::max(1, targetWidth())), height = float(std::max(1, targetHeight()));
    const float up = target ? 1 : -1;
    const float matrix[] = {2 / width, 0, 0, 0, 0, up * 2 / height, 0, 0, 0, 0, 1, 0, -1, -up, 0, 1};
    glUseProgram(program.id);
    glUniformMatrix4fv(program.matrixLocation, 1, GL_FALSE, matrix);
    const UniformValues& given = values == noValues ? program.defaults() : values;
    for (const Uniform& uniform : program.uniforms()) {
        if (uniform.location < 0) continue;
        if (uniform.kind == Uniform::Kind::Sampler) {
            const Texture* texture = given.textures[uniform.place];
            glUniform1i(uniform.location, uniform.place + 1);
            bind(texture ? *texture : *white, uniform.place + 1);
        } else {
            upload(uniform, &given.numbers[uniform.place]);
        }
    }
}

void Gpu::upload(const Uniform& uniform, const float* numbers) {
    if (uniform.kind == Uniform::Kind::Matrix) {
        const auto set = uniform.components == 4   ? glUniformMatrix2fv
                         : uniform.components == 9 ? glUniformMatrix3fv
                                                   : glUniformMatrix4fv;
        return set(uniform.location, uniform.count, GL_FALSE, numbers);
    }
    // The calls for numbers take those for integers and booleans as well, but not the other way round.
    if (uniform.kind == Uniform::Kind::Int) {
        const std::vector<int> integers(numbers, numbers + uniform.size());
        const decltype(glUniform1iv) set[] = {glUniform1iv, glUniform2iv, glUniform3iv, glUniform4iv};
        return set[uniform.components - 1](uniform.location, uniform.count, integers.data());
    }
    const decltype(glUniform1fv) set[] = {glUniform1fv, glUniform2fv, glUniform3fv, glUniform4fv};
    set[uniform.components - 1](uniform.location, uniform.count, numbers);
}

void Gpu::settle(const Texture& texture) {
    if (brush.texture == &texture || target == &texture || std::ranges::count(values.textures, &texture)) begin({});
}

Picture Gpu::read() {
    flush();
    Picture picture(targetWidth(), targetHeight());
    glReadPixels(0, 0, picture.width, picture.height, GL_RGBA, GL_UNSIGNED_BYTE, picture.pixels.data());
    if (target) return picture;
    for (uint32_t& pixel : picture.pixels) pixel |= 0xFF000000;
    for (int top = 0, bottom = picture.height - 1; top < bottom; top++, bottom--)
        std::swap_ranges(&picture.pixels[size_t(top) * picture.width], &picture.pixels[size_t(top + 1) * picture.width],
                         &picture.pixels[size_t(bottom) * picture.width]);
    return picture;
}

void Gpu::present() {
    flush();
    window.swap();
    lastDrawCalls = std::exchange(drawCallsNow, 0);
    setTarget(nullptr);
}

const Program* Gpu::program(const std::string& fragmentSource, const std::string& vertexSource) {
    auto& program = programs[fragmentSource + '\0' + vertexSource];
    if (!program) program = std::make_unique<Program>(fragmentSource, vertexSource);
    return program.get();
}

} // namespace platform
