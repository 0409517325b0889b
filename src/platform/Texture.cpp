/*
 * Puts pictures into OpenGL textures, replaces parts of them and reads them back. The shorter
 * constructors lead to the third, which keeps two sizes: the one to draw in and the one the pixels
 * take up in graphics memory. Creating, updating and reading each select texture unit 0 and bind
 * the texture there, which replaces whatever was bound to it.
 */
#include "platform/Gpu.hpp"
#include <epoxy/gl.h>
#include <fmt/format.h>
#include <stdexcept>

namespace platform {

Texture::Texture(int width, int height)
    : Texture(Picture(width, height)) {}

Texture::Texture(const Picture& picture)
    : Texture(picture, picture.width, picture.height) {}

Texture::Texture(const Picture& picture, int width, int height)
    : width(width)
    , height(height)
    , storedWidth(picture.width)
    , storedHeight(picture.height) {
    // Needs a current Gpu. Checked beforehand because glTexImage2D doesn't throw: it would only
    // set an error flag and leave a texture without pixels.
    const int limit = Gpu::current()->largestTexture();
    if (storedWidth < 1 || storedHeight < 1 || storedWidth > limit || storedHeight > limit)
        throw std::runtime_error(
            fmt::format("The graphics card can't hold a picture of {} x {} pixels", storedWidth, storedHeight));
    glGenTextures(1, &id);
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, id);
    for (const int side : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T})
        glTexParameteri(GL_TEXTURE_2D, side, GL_CLAMP_TO_EDGE);
    for (const int use : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER}) glTexParameteri(GL_TEXTURE_2D, use, GL_LINEAR);
    // After the filters: drivers keep room for smaller copies of a picture whose filter might ask for them.
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, storedWidth, storedHeight, 0, GL_RGBA, GL_UNSIGNED_BYTE,
                 picture.pixels.data());
    if (glGetError() == GL_OUT_OF_MEMORY) throw std::runtime_error("The graphics card's memory is full");
}

Texture::~Texture() {
    if (!Gpu::current()) return; // it took its textures along
    if (framebuffer) glDeleteFramebuffers(1, &framebuffer);
    glDeleteTextures(1, &id);
}

// Counts in stored pixels, not in the size it is drawn in: a picture 100 wide that is drawn 50
// wide still has columns 0 to 99.
void Texture::update(int x, int y, const Picture& picture) {
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, id);
    glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, picture.width, picture.height, GL_RGBA, GL_UNSIGNED_BYTE,
                    picture.pixels.data());
}

Picture Texture::read() const {
    Picture picture(storedWidth, storedHeight);
    glActiveTexture(GL_TEXTURE0);
    glBindTexture(GL_TEXTURE_2D, id);
    glGetTexImage(GL_TEXTURE_2D, 0, GL_RGBA, GL_UNSIGNED_BYTE, picture.pixels.data());
    return picture;
}

} // namespace platform
