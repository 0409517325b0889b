#pragma once
#include "platform/DrawList.hpp"
#include "platform/Window.hpp"
#include <optional>
#include <unordered_map>

namespace platform {

class GlyphPages;

// Draws lists of quads into the window or into textures. The clip and all places are in pixels from the top left
// corner.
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
    void setTarget(const std::shared_ptr<Texture>& texture);
    int targetWidth() const;
    int targetHeight() const;
    // Nothing is drawn outside of it, until the next target or nullopt.
    void setClip(std::optional<Rect> area);

    void clear(const Tint& color = {0, 0, 0, 0});
    // Draws the list and empties it.
    void submit(DrawList& list);
    // What the target shows now, made opaque when it is the window.
    Picture read();
    // Ends the frame: shows it in the window.
    void present();

    // Compiled once per pair of sources and kept, so it may be asked for at any time. Never null.
    std::shared_ptr<const Program> program(const std::string& fragmentSource, const std::string& vertexSource = "",
                                           bool logErrors = true);
    // Between screens: drivers give back what they keep for later. The next program compiles a few milliseconds longer.
    void trim();

    // What text is drawn with, see Fonts.hpp.
    std::unique_ptr<GlyphPages> glyphPages;

    int largestTexture() const { return maxTextureSize; }
    int drawCalls() const { return lastDrawCalls; } // of the last whole frame

private:
    void describeVertices();
    void reserve(size_t quads);
    void draw(const DrawList::Batch& batch, size_t quads);
    void use(const Program& program, const UniformValues& values, bool smooth);
    void bind(const Texture& texture, int unit, bool smooth);

    static inline Gpu* instance = nullptr;

    Window& window;
    int maxTextureSize = 0;
    std::shared_ptr<Texture> target;
    std::shared_ptr<Texture> white;
    std::shared_ptr<const Program> pictured, plain; // for quads without a program, with and without a texture
    std::unordered_map<std::string, std::shared_ptr<const Program>> programs;

    unsigned vertexBuffer = 0, indexBuffer = 0;
    size_t indexedQuads = 0;
    int drawCallsNow = 0, lastDrawCalls = 0;
};

} // namespace platform
