#pragma once
#include "platform/Picture.hpp"
#include <memory>

namespace platform {

// A picture in graphics memory, without room around it, which can also be drawn into (Gpu::setTarget).
// Always made with std::make_shared, because what has yet to be drawn holds it too.
class Texture : public std::enable_shared_from_this<Texture> {
public:
    const int width;
    const int height;

    // Transparent at first. Throws std::runtime_error when the graphics card can't hold it.
    Texture(int width, int height);
    explicit Texture(const Picture& picture);
    Texture(const Picture& picture, int width, int height); // drawn as if it had this size
    ~Texture();
    Texture(const Texture&) = delete;
    Texture& operator=(const Texture&) = delete;

    // Replaces the part that begins at (x, y) and is as large as the picture. It must lie inside.
    void update(int x, int y, const Picture& picture);
    Picture read() const;

private:
    friend class Gpu;
    const int storedWidth;
    const int storedHeight;
    unsigned id = 0;
    unsigned framebuffer = 0; // made when it first becomes a target
    mutable bool smooth = true;
};

} // namespace platform
