/*
 * Paints filled shapes with smooth edges straight into the bitmap behind a sprite. Circles and
 * both kinds of rounded rectangle become one RoundRect, whose coverage of each pixel decides how
 * strongly the colour is blended over what is there. The functions return the sprite they were
 * given, and one without a picture comes back untouched.
 */
#include "engine/objects/FlxSpriteUtil.hpp"

#include <cmath>

using platform::Picture;

namespace {
struct Radius {
    double x, y;
};

struct RoundRect {
    double left, top, right, bottom;
    Radius topLeft, topRight, bottomLeft, bottomRight;

    // Left and top edges belong to the shape, right and bottom ones don't, so shapes side by side
    // share no point.
    bool covers(double x, double y) const {
        if (x < left || x >= right || y < top || y >= bottom) return false;
        // How far a point lies in a corner, measured from the centre of the corner's ellipse.
        const auto outside = [](double intoX, double intoY, Radius radius) {
            // With radius 10, a point 1 in from both sides gives 0.81 + 0.81 = 1.62 and is cut
            // off, while one 3 in gives 0.98 and stays. A radius of 0 cuts nothing, as no distance
            // is below it.
            const double awayX = 1 - intoX / radius.x, awayY = 1 - intoY / radius.y;
            return intoX < radius.x && intoY < radius.y && awayX * awayX + awayY * awayY > 1;
        };
        return !outside(x - left, y - top, topLeft) && !outside(right - x, y - top, topRight) &&
               !outside(x - left, bottom - y, bottomLeft) && !outside(right - x, bottom - y, bottomRight);
    }
    // Of one pixel, from 0 to 1.
    double coverage(int x, int y) const {
        constexpr int steps = 4;
        // Away from the corners and edges all four corners of a pixel are inside, and so is the rest.
        if (covers(x, y) && covers(x + 1, y) && covers(x, y + 1) && covers(x + 1, y + 1)) return 1;
        // Samples the centres of a grid of 4 by 4, so an edge through the middle of a pixel gives
        // 8 / 16 = 0.5. A pixel that ends exactly on the right edge gets here too, but all its
        // samples are inside and it still counts as 1.
        int inside = 0;
        for (int i = 0; i < steps * steps; ++i)
            inside += covers(x + (i % steps + 0.5) / steps, y + (i / steps + 0.5) / steps);
        return double(inside) / (steps * steps);
    }
};

uint32_t over(uint32_t below, uint32_t pixel, double coverage) {
    // The new pixel is added without multiplying by its alpha, so its channels must hold that
    // already; otherwise a sum could exceed a byte. An opaque 100 over 200 at half coverage gives
    // 100 + 50 = 150.
    const double kept = 1 - coverage * (pixel >> 24) / 255;
    uint32_t result = 0;
    for (const int shift : {0, 8, 16, 24})
        result |= uint32_t(std::lround((below >> shift & 255) * kept + (pixel >> shift & 255) * coverage)) << shift;
    return result;
}

Ref<FlxSprite> draw(const Ref<FlxSprite>& sprite, const RoundRect& shape, int color) {
    const auto bitmap = sprite->get_pixels();
    if (!bitmap) return sprite;
    Picture& picture = bitmap->edit();
    const uint32_t pixel = Picture::pixelOf(uint32_t(color));
    // Bounds are rounded outwards to reach partly covered pixels, then cut to the picture so that
    // the index stays inside. A shape from 2.5 to 7.25 visits columns 2 to 7.
    const int right = toInt(std::min<double>(std::ceil(shape.right), picture.width));
    const int bottom = toInt(std::min<double>(std::ceil(shape.bottom), picture.height));
    for (int y = toInt(std::max(0.0, std::floor(shape.top))); y < bottom; ++y)
        for (int x = toInt(std::max(0.0, std::floor(shape.left))); x < right; ++x) {
            uint32_t& below = picture.pixels[size_t(y) * size_t(picture.width) + size_t(x)];
            if (const double coverage = shape.coverage(x, y); coverage > 0) below = over(below, pixel, coverage);
        }
    return sprite;
}
} // namespace

Ref<FlxSprite> FlxSpriteUtil::fill(const Ref<FlxSprite>& sprite, int color) {
    if (const auto bitmap = sprite->get_pixels())
        bitmap->fillRect(make<FlxRect>(0, 0, sprite->frameWidth, sprite->frameHeight), color);
    return sprite;
}

Ref<FlxSprite> FlxSpriteUtil::drawRoundRect(const Ref<FlxSprite>& sprite, double x, double y, double width,
                                            double height, double ellipseWidth, double ellipseHeight,
                                            Or<int, -1> color) {
    // The ellipse is given by its diameters, held to the size of the rectangle: 300 on a width of
    // 100 makes a radius of 50.
    const Radius radius{std::min(ellipseWidth, width) / 2, std::min(ellipseHeight, height) / 2};
    return draw(sprite, {x, y, x + width, y + height, radius, radius, radius, radius}, color);
}

Ref<FlxSprite> FlxSpriteUtil::drawRoundRectCorners(const Ref<FlxSprite>& sprite, double x, double y, double width,
                                                   double height, double topLeft, double topRight, double bottomLeft,
                                                   double bottomRight, Or<int, -1> color) {
    // These are radii, not diameters, and stop at half the shorter side so that corners can't
    // overlap: 40 in a box of 100 by 60 becomes 30.
    const auto round = [&](double radius) {
        const double fitting = std::min({radius, width / 2, height / 2});
        return Radius{fitting, fitting};
    };
    return draw(sprite,
                {x, y, x + width, y + height, round(topLeft), round(topRight), round(bottomLeft), round(bottomRight)},
                color);
}

Ref<FlxSprite> FlxSpriteUtil::drawCircle(const Ref<FlxSprite>& sprite, double x, double y, double radius,
                                         Or<int, -1> color) {
    // The place given is the centre. Radius 5 at 20 makes a box from 15 to 25 whose corners meet
    // in a full circle.
    return drawRoundRect(sprite, x - radius, y - radius, radius * 2, radius * 2, radius * 2, radius * 2, color);
}

CLASS(FlxSpriteUtil, "flixel.util.FlxSpriteUtil") {
    STATICS(fill, drawRect, drawRoundRect, drawRoundRectCorners, drawCircle);
}
