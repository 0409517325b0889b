// How a camera's picture gets onto the screen: at once, or by way of a texture when it is turned, faded or filtered.
#include "engine/screens/FlxCamera.hpp"
#include "platform/Gpu.hpp"

#include <cmath>
#include <numbers>

using platform::Affine;
using platform::Texture;

// Settles where the view lies for this frame, on the window (`area`) and on the target (`canvas`),
// and empties the list. Position, size and zoom are read here, so a change made after it shows
// only in the next frame.
void FlxCamera::begin(const Fit& fit) {
    quads.clear();
    drawing = exists && visible && alpha > 0 && width > 0 && height > 0;
    if (!drawing) return;
    const double scale = fit.scale;
    area = {float(fit.x + x * scale), float(fit.y + y * scale), float(width * scale), float(height * scale)};

    const bool ownTarget = angle != 0 || alpha < 1 || (flashSprite->filters && !flashSprite->filters.empty());
    // A texture of its own holds nothing but the view, starting at 0, 0, with fractions rounded
    // up: 640.5 pixels need 641. Otherwise the canvas is the view's place on the window.
    canvas = ownTarget ? platform::Rect{0, 0, std::ceil(area.width), std::ceil(area.height)} : area;
    if (!ownTarget) picture = otherPicture = nullptr;
    else if (!picture || picture->width != int(canvas.width) || picture->height != int(canvas.height)) {
        picture = std::make_shared<Texture>(int(canvas.width), int(canvas.height));
        otherPicture = nullptr;
    }

    // Zoom works around the middle of the view: at width 1280, zoom 2 and scale 1 the offset is
    // 1280 * (1 - 2) / 2 = -640, so the point 640 lands on 640 * 2 - 640 = 640. The shaking moves
    // the contents only, not `area`.
    const double zoomed = scale * zoom, shakenX = flashSprite->x - x, shakenY = flashSprite->y - y;
    toTarget = {zoomed,
                0,
                0,
                zoomed,
                canvas.x + (shakenX + width * (1 - zoom) / 2) * scale,
                canvas.y + (shakenY + height * (1 - zoom) / 2) * scale};
    if (uint32_t(bgColor) >> 24) fill(bgColor);
}

bool FlxCamera::sees(const Affine& place, double pictureWidth, double pictureHeight) const {
    // Compares the upright box around the turned picture with the canvas, so `place` must already
    // lead to the target. A 100 by 50 picture turned by 90 degrees has spanX 0 and sinkX -50, thus
    // half a width of 25 and half a height of 50. The box may reach in where the picture itself
    // doesn't, but not the other way round.
    const double spanX = place.a * pictureWidth, sinkX = place.c * pictureHeight;
    const double spanY = place.b * pictureWidth, sinkY = place.d * pictureHeight;
    const double centerX = place.tx + (spanX + sinkX) / 2, halfWidth = (std::abs(spanX) + std::abs(sinkX)) / 2;
    const double centerY = place.ty + (spanY + sinkY) / 2, halfHeight = (std::abs(spanY) + std::abs(sinkY)) / 2;
    return centerX + halfWidth > canvas.x && centerX - halfWidth < canvas.x + canvas.width &&
           centerY + halfHeight > canvas.y && centerY - halfHeight < canvas.y + canvas.height;
}

void FlxCamera::fill(int color, double strength) {
    // The colour's own alpha and the strength multiply: 0x80 at strength 0.5 covers with about a
    // quarter.
    if (drawing) quads.fill(canvas, platform::Tint::of(color, (uint32_t(color) >> 24) / 255.0 * strength));
}

void FlxCamera::render(platform::Gpu& gpu, const std::shared_ptr<Texture>& screen) {
    if (!drawing) return;
    // Colours without an alpha come from scripts and mean opaque ones.
    for (const Effect* effect : {&flashing, &fading})
        if (effect->strength > 0)
            fill(uint32_t(effect->color) >> 24 ? effect->color : effect->color | int(0xFF000000), effect->strength);
    // Only after the effects, since fill does nothing once this is off.
    drawing = false;
    gpu.setTarget(picture ? picture : screen);
    if (!picture) {
        // On a shared target the clip keeps sprites from reaching beyond the view; with a texture
        // of its own, the texture's edges do that.
        gpu.setClip(area);
        return gpu.submit(quads);
    }
    gpu.clear();
    gpu.submit(quads);
    applyFilters(flashSprite->filters, gpu, picture, otherPicture);

    gpu.setTarget(screen);
    const double turned = angle * std::numbers::pi / 180, cosine = std::cos(turned), sine = std::sin(turned);
    const Affine turn{cosine, sine, -sine, cosine, area.x + area.width / 2, area.y + area.height / 2};
    // Read from the right: the middle of the view goes to the origin, is turned there and is then
    // carried to the middle of `area`.
    quads.draw({.texture = picture.get()}, canvas, turn * Affine{1, 0, 0, 1, -area.width / 2, -area.height / 2},
               {.alpha = float(alpha)});
    gpu.submit(quads);
}

void FlxCamera::applyFilters(const List<Ref<BitmapFilter>>& filters, platform::Gpu& gpu,
                             std::shared_ptr<Texture>& picture, std::shared_ptr<Texture>& other) {
    if (!filters) return;
    platform::DrawList quads;
    for (const auto& filter : filters) {
        const auto shading = filter.as<ShaderFilter>();
        if (!shading || !shading->shader) continue;
        if (!other) other = std::make_shared<Texture>(picture->width, picture->height);
        // What was drawn last becomes the source and the other texture the target. Both are the
        // caller's own pointers, so after the loop its `picture` is the finished one, however many
        // filters ran.
        std::swap(picture, other);
        gpu.setTarget(picture);
        gpu.clear();
        quads.draw(
            {.texture = other.get(), .program = shading->shader->program(), .values = &shading->shader->values()},
            {0, 0, float(picture->width), float(picture->height)}, {});
        gpu.submit(quads);
    }
}
