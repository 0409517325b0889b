/*
 * Draws batches of textured quads with OpenGL, into the window or into a texture. A submitted list
 * goes into one shared vertex buffer; then each batch sets its own program, uniforms, textures and
 * blending before its draw call, so nothing relies on the state that the batch before it left. The
 * current target decides which way is up for the projection, the clip and the reading of pixels.
 * Both buffers and the vertex layout are set up once and stay bound, and every draw call counts on
 * that. Programs are compiled on first request, drawn with once, and kept by their sources.
 */
#include "platform/Gpu.hpp"
#include "core/Trace.hpp"
#include "platform/GlyphPages.hpp"
#include <algorithm>
#include <cmath>
#include <cstddef>
#include <epoxy/gl.h>
#include <fmt/format.h>
#include <stdexcept>
#include <utility>

namespace platform {

// Draws quads without a program of their own just as the standard one in Program.cpp would. Without a graphics card
// nearly all of a frame goes into single pixels, so these get what a whole quad shares without interpolation, and look
// up no picture where there is none. Drivers that only know GLSL 1.20 take the standard one.
static const std::string quickVertex = R"(#version 130
in vec4 openfl_Position;
in vec2 openfl_TextureCoord;
in vec4 tintMultiplier;
in vec4 tintOffset;
uniform mat4 openfl_Matrix;
noperspective out vec2 place;
flat out vec4 multiplier;
flat out vec4 offset;
void main() {
    place = openfl_TextureCoord;
    multiplier = tintMultiplier / 4096.0;
    offset = tintOffset / 4096.0;
    gl_Position = openfl_Matrix * openfl_Position;
}
)";
// The constructor defines TEXEL as a texture lookup or as plain white. Texels are premultiplied,
// so the colour is divided by alpha before it is tinted and multiplied by the new alpha
// afterwards. Where alpha is 0 that division has no usable result, so the last line gives
// transparent black instead.
static const std::string quickFragment = R"(#version 130
uniform sampler2D bitmap;
noperspective in vec2 place;
flat in vec4 multiplier;
flat in vec4 offset;
void main() {
    vec4 texel = TEXEL;
    float alpha = clamp(texel.a * multiplier.a + offset.a, 0.0, 1.0);
    vec3 color = clamp(texel.rgb / texel.a * multiplier.rgb + offset.rgb, 0.0, 1.0);
    gl_FragColor = texel.a == 0.0 ? vec4(0.0) : vec4(color * alpha, alpha);
}
)";

Gpu::Gpu(Window& window)
    : window(window) {
    // 21 means version 2.1. Framebuffer objects belong to the core since 3.0, so older versions
    // need the extension.
    if (epoxy_gl_version() < 21 || (epoxy_gl_version() < 30 && !epoxy_has_gl_extension("GL_ARB_framebuffer_object")))
        throw std::runtime_error(fmt::format("The graphics card can't do OpenGL 2.1 with framebuffer objects ({})",
                                             reinterpret_cast<const char*>(glGetString(GL_VERSION))));
    glGetIntegerv(GL_MAX_TEXTURE_SIZE, &maxTextureSize);
    // Set only after the check: a constructor that throws runs no destructor, and current() would
    // keep pointing at nothing.
    instance = this;
    glEnable(GL_BLEND);
    // The buffers and the white texture have to exist before the first program is made, since
    // program() draws with them at once.
    describeVertices();
    white = std::make_shared<Texture>(Picture(1, 1, 0xFFFFFFFF));
    glyphPages = std::make_unique<GlyphPages>();
    const auto quick = [&](const std::string& texel) {
        // A failure isn't logged here, because the standard program takes over.
        const auto made = program("#define TEXEL " + texel + "\n" + quickFragment, quickVertex, false);
        return made->error().empty() ? made : program("");
    };
    pictured = quick("texture(bitmap, place)");
    plain = quick("vec4(1.0)");
    setTarget(nullptr);
}

Gpu::~Gpu() {
    target.reset();
    white.reset();
    glUseProgram(0); // one in use wouldn't go
    pictured.reset();
    plain.reset();
    glyphPages.reset();
    programs.clear();
    glDeleteBuffers(1, &vertexBuffer);
    glDeleteBuffers(1, &indexBuffer);
    instance = nullptr;
}

// Leaves both buffers bound for good. Later uploads replace their contents but not their names, so
// the attribute pointers set here stay valid. A program used with them must have its position,
// texture coordinate, multiplier and offset at 0 to 3.
void Gpu::describeVertices() {
    using Vertex = DrawList::Vertex;
    glGenBuffers(1, &indexBuffer);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indexBuffer);
    glGenBuffers(1, &vertexBuffer);
    glBindBuffer(GL_ARRAY_BUFFER, vertexBuffer);
    const auto attribute = [](int index, int size, unsigned type, size_t offset) {
        glEnableVertexAttribArray(index);
        glVertexAttribPointer(index, size, type, GL_FALSE, sizeof(Vertex), reinterpret_cast<const void*>(offset));
    };
    attribute(0, 2, GL_FLOAT, offsetof(Vertex, x));
    attribute(1, 2, GL_FLOAT, offsetof(Vertex, u));
    // Not normalized, so the shader gets the plain integers and divides by 4096 itself: 4096 is
    // 1.0, 2048 is 0.5, and a short reaches almost 8.
    attribute(2, 4, GL_SHORT, offsetof(Vertex, multiplier));
    attribute(3, 4, GL_SHORT, offsetof(Vertex, offset));
}

// The same indices serve every list; they only have to reach far enough.
void Gpu::reserve(size_t quads) {
    if (quads <= indexedQuads) return;
    // At least doubles, so that slowly growing lists don't rebuild the indices each time: with 100
    // quads indexed, a request for 101 makes 200.
    indexedQuads = std::max(quads, indexedQuads * 2);
    std::vector<uint32_t> indices;
    indices.reserve(indexedQuads * 6);
    // Four corners make two triangles that share an edge: the first quad gives 0 1 2 and 2 1 3,
    // the second 4 5 6 and 6 5 7.
    for (uint32_t corner = 0; corner < indexedQuads * 4; corner += 4)
        for (const int step : {0, 1, 2, 2, 1, 3}) indices.push_back(corner + step);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, indices.size() * sizeof indices[0], indices.data(), GL_STATIC_DRAW);
}

int Gpu::targetWidth() const { return target ? target->width : window.width(); }

int Gpu::targetHeight() const { return target ? target->height : window.height(); }

void Gpu::setTarget(const std::shared_ptr<Texture>& texture) {
    // Comes first, for targetWidth() and targetHeight() below read it. Holding the pointer also
    // keeps the texture alive while it is drawn into.
    target = texture;
    // The framebuffer is made when a texture first becomes a target, and is used again after that.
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
    if (!area) return glDisable(GL_SCISSOR_TEST);
    // Rounds the edges instead of the size, so that neighbouring areas meet without a gap or
    // overlap: x 10.4 and width 10.3 give 10 to 21, and an area that starts at 20.7 starts at 21,
    // too.
    const int left = int(std::lround(area->x)), right = int(std::lround(area->x + area->width));
    const int top = int(std::lround(area->y)), bottom = int(std::lround(area->y + area->height));
    glEnable(GL_SCISSOR_TEST);
    // OpenGL counts the window's rows from the bottom: in a height of 600, an area from 100 to 150
    // starts at 450. Textures have their top in row 0 and need no turning. A negative size would
    // be an error that leaves the old clip in place, hence the 0.
    glScissor(left, target ? top : targetHeight() - bottom, std::max(0, right - left), std::max(0, bottom - top));
}

void Gpu::clear(const Tint& color) {
    // Premultiplied like everything in the target: red at half alpha is stored as 0.5, 0, 0, 0.5.
    // A clip that is set limits the clearing, too.
    glClearColor(color.red * color.alpha, color.green * color.alpha, color.blue * color.alpha, color.alpha);
    glClear(GL_COLOR_BUFFER_BIT);
}

void Gpu::submit(DrawList& list) {
    if (list.empty()) return;
    reserve(list.quads);
    glBufferData(GL_ARRAY_BUFFER, list.quads * 4 * sizeof(DrawList::Vertex), list.vertices.get(), GL_STREAM_DRAW);
    for (size_t i = 0; i < list.batches.size(); i++) {
        // A batch only knows its first quad and ends where the next begins: with batches at 0 and
        // 5 in a list of 8 quads, they draw 5 and 3.
        const size_t end = i + 1 < list.batches.size() ? list.batches[i + 1].first : list.quads;
        draw(list.batches[i], end - list.batches[i].first);
    }
    list.clear();
}

// The colours are premultiplied. Modes that only change what is already there leave the target's alpha alone, so that
// they still work when that target is itself laid over something.
static void setBlend(Blend blend) {
    struct Mode {
        unsigned equation, source, destination, alphaSource, alphaDestination;
    };
    // Indexed by the value of Blend, so the rows must keep its order. GL_MAX ignores its factors,
    // and the reverse subtraction takes the source from what is there.
    static constexpr Mode modes[] = {
        {GL_FUNC_ADD, GL_ONE, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA}, // Normal
        {GL_FUNC_ADD, GL_ONE, GL_ONE, GL_ZERO, GL_ONE},                                // Add
        {GL_MAX, GL_ONE, GL_ONE, GL_ONE, GL_ONE_MINUS_SRC_ALPHA},                      // Lighten
        {GL_FUNC_ADD, GL_DST_COLOR, GL_ONE_MINUS_SRC_ALPHA, GL_ZERO, GL_ONE},          // Multiply
        {GL_FUNC_ADD, GL_ONE, GL_ONE_MINUS_SRC_COLOR, GL_ONE, GL_ONE_MINUS_SRC_ALPHA}, // Screen
        {GL_FUNC_REVERSE_SUBTRACT, GL_ONE, GL_ONE, GL_ZERO, GL_ONE},                   // Subtract
    };
    const Mode& mode = modes[size_t(blend)];
    // Alpha is added in every mode; only the colours use the mode's own equation.
    glBlendEquationSeparate(mode.equation, GL_FUNC_ADD);
    glBlendFuncSeparate(mode.source, mode.destination, mode.alphaSource, mode.alphaDestination);
}

void Gpu::draw(const DrawList::Batch& batch, size_t quads) {
    const Program* given = batch.brush.program;
    // A program that failed to compile counts as none, so its quads still appear, without its
    // effect. The values meant for it are then left out as well, since they wouldn't fit the
    // uniforms of another program.
    const bool standard = !given || !given->error().empty();
    const Program& program = !standard ? *given : batch.texture ? *pictured : *plain;
    const Texture& texture = batch.texture ? *batch.texture : *white;
    use(program, standard || !batch.brush.values ? program.defaults() : batch.values, batch.brush.smooth);
    glUniform2f(program.sizeLocation, float(texture.width), float(texture.height));
    bind(texture, 0, batch.brush.smooth);
    setBlend(batch.brush.blend);
    // The last argument is an offset in bytes into the index buffer: a batch that starts at quad 5
    // begins at 5 * 6 * 4 = 120.
    glDrawElements(GL_TRIANGLES, int(quads * 6), GL_UNSIGNED_INT,
                   reinterpret_cast<const void*>(batch.first * 6 * sizeof(uint32_t)));
    drawCallsNow++;
}

void Gpu::bind(const Texture& texture, int unit, bool smooth) {
    glActiveTexture(GL_TEXTURE0 + unit);
    glBindTexture(GL_TEXTURE_2D, texture.id);
    // The filter belongs to the texture and not to the unit, so the texture remembers it and the
    // calls are only made on a change.
    if (texture.smooth == smooth) return;
    texture.smooth = smooth;
    for (const int use : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
        glTexParameteri(GL_TEXTURE_2D, use, smooth ? GL_LINEAR : GL_NEAREST);
}

static void upload(const Uniform& uniform, const float* numbers) {
    if (uniform.kind == Uniform::Kind::Matrix) {
        // The components of a matrix are all its numbers: 4 for 2x2, 9 for 3x3, otherwise 4x4.
        const auto set = uniform.components == 4   ? glUniformMatrix2fv
                         : uniform.components == 9 ? glUniformMatrix3fv
                                                   : glUniformMatrix4fv;
        return set(uniform.location, uniform.count, GL_FALSE, numbers);
    }
    if (uniform.kind == Uniform::Kind::Int) {
        // Values are kept as floats whatever their kind, but integer uniforms need the integer
        // calls.
        const std::vector<int> integers(numbers, numbers + uniform.size());
        const decltype(glUniform1iv) set[] = {glUniform1iv, glUniform2iv, glUniform3iv, glUniform4iv};
        return set[uniform.components - 1](uniform.location, uniform.count, integers.data());
    }
    const decltype(glUniform1fv) set[] = {glUniform1fv, glUniform2fv, glUniform3fv, glUniform4fv};
    set[uniform.components - 1](uniform.location, uniform.count, numbers); // booleans take these too
}

void Gpu::use(const Program& program, const UniformValues& values, bool smooth) {
    // Row 0 is the top of a picture: in a texture that is the first row, in a window the last.
    const float width = float(std::max(1, targetWidth())), height = float(std::max(1, targetHeight()));
    const float up = target ? 1 : -1;
    // Written column by column. It maps pixels to -1 to 1: in a width of 800, x 0 becomes -1, 400
    // becomes 0 and 800 becomes 1. A y of 0 becomes 1 in the window and -1 in a texture.
    const float matrix[] = {2 / width, 0, 0, 0, 0, up * 2 / height, 0, 0, 0, 0, 1, 0, -1, -up, 0, 1};
    glUseProgram(program.id);
    glUniformMatrix4fv(program.matrixLocation, 1, GL_FALSE, matrix);
    for (const Uniform& uniform : program.uniforms()) {
        // The uniform isn't active in the linked program, so there is nothing to set.
        if (uniform.location < 0) continue;
        if (uniform.kind != Uniform::Kind::Sampler) {
            upload(uniform, &values.numbers[uniform.place]);
            continue;
        }
        const auto& texture = values.textures[uniform.place];
        // Unit 0 belongs to the batch's own texture, so the sampler at place 0 gets unit 1, and so
        // on. One without a texture reads white.
        glUniform1i(uniform.location, uniform.place + 1);
        bind(texture ? *texture : *white, uniform.place + 1, smooth);
    }
}

Picture Gpu::read() {
    Picture picture(targetWidth(), targetHeight());
    glReadPixels(0, 0, picture.width, picture.height, GL_RGBA, GL_UNSIGNED_BYTE, picture.pixels.data());
    if (target) return picture;
    // The high byte is alpha. What blending left there in the window means nothing to the caller.
    for (uint32_t& pixel : picture.pixels) pixel |= 0xFF000000;
    const auto row = [&](int y) { return picture.pixels.begin() + ptrdiff_t(y) * picture.width; };
    // The window's rows arrive from the bottom up, so they are swapped in pairs from the outside
    // in. Of 5 rows, 0 goes with 4 and 1 with 3, while 2 stays.
    for (int top = 0, bottom = picture.height - 1; top < bottom; top++, bottom--)
        std::swap_ranges(row(top), row(top + 1), row(bottom));
    return picture;
}

void Gpu::present() {
    window.swap();
    lastDrawCalls = std::exchange(drawCallsNow, 0);
    // Also sets the viewport anew, so that a window whose size has changed is right from the next
    // frame on.
    setTarget(nullptr);
}

std::shared_ptr<const Program> Gpu::program(const std::string& fragmentSource, const std::string& vertexSource,
                                            bool logErrors) {
    // The zero between the sources keeps pairs apart that would otherwise join to the same text,
    // such as "ab" with "c" and "a" with "bc".
    auto& program = programs[fragmentSource + '\0' + vertexSource];
    if (program) return program;
    program = std::make_shared<Program>(fragmentSource, vertexSource);
    // A failed program stays in the map as well, so it is neither compiled nor logged again at the
    // next request.
    if (!program->error().empty()) {
        if (logErrors) trace("A shader doesn't compile: " + program->error());
        return program;
    }

    // Drivers finish compiling at the first drawing. This one covers nothing and comes before anybody watches.
    constexpr DrawList::Vertex corners[4] = {};
    // Overwrites the vertex buffer, which does no harm because submit() fills it again before it
    // draws. All four corners are the same point, so the triangles have no area.
    reserve(1);
    glBufferData(GL_ARRAY_BUFFER, sizeof corners, corners, GL_STREAM_DRAW);
    use(*program, program->defaults(), true);
    bind(*white, 0, true);
    setBlend(Blend::Normal);
    glDrawElements(GL_TRIANGLES, 6, GL_UNSIGNED_INT, nullptr);
    return program;
}

void Gpu::trim() {
    // A software renderer keeps the textures of its last batches until others take their places. Only batches in quick
    // succession take all places, so there are some rounds of them.
    setTarget(nullptr);
    // Clears the window's back buffer 24 times, so what was drawn there and not yet presented is
    // lost.
    for (int round = 0; round < 4; ++round) {
        for (int i = 0; i < 6; ++i) {
            glClear(GL_COLOR_BUFFER_BIT);
            glFlush();
        }
        glFinish();
    }
    // The call only exists from OpenGL 4.1 on or with this extension.
    if (epoxy_gl_version() >= 41 || epoxy_has_gl_extension("GL_ARB_ES2_compatibility")) glReleaseShaderCompiler();
}

} // namespace platform
