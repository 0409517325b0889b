/*
 * Paints gradients and checkered grids pixel by pixel into a picture and wraps it in a new sprite.
 * For a gradient, each pixel centre is projected onto the gradient's direction to get a place from
 * 0 to 1, which colorAt turns into a mix of the two nearest colours. emptyPicture limits the size
 * for both kinds.
 */
#include "engine/objects/FlxGradient.hpp"

#include <cmath>
#include <numbers>

using platform::Picture;

namespace {
Ref<FlxSprite> showing(Picture picture) { return make<FlxSprite>(0, 0, BitmapData::fromPicture(std::move(picture))); }

// Cut off where a picture would be too large.
Picture emptyPicture(int width, int height) {
    const int across = std::clamp(width, 0, Picture::largestSide);
    // The rows allowed depend on the columns already granted, so that the total stays within
    // mostPixels. The max avoids a division by zero at width 0.
    const int down = std::min(Picture::largestSide, Picture::mostPixels / std::max(across, 1));
    return Picture(across, std::clamp(height, 0, down));
}

int between(int from, int to, double share) {
    int color = 0;
    // The four channels are mixed apart, so none carries into its neighbour. Halfway from 0 to 255
    // is 127.5, rounded to 128.
    for (const int shift : {0, 8, 16, 24}) {
        const int start = from >> shift & 255, end = to >> shift & 255;
        color |= int(std::lround(start + (end - start) * share)) << shift;
    }
    return color;
}

// The colour at a place from 0, the first, to 1, the last.
int colorAt(const List<int>& colors, double place) {
    // Needs at least one colour. With three colours, place 0.75 gives 1.5: halfway between the
    // second and the third.
    const double exact = std::clamp(place, 0.0, 1.0) * double(colors.size() - 1);
    const auto before = size_t(exact);
    // At place 1 there is no next colour, so the last one is mixed with itself.
    return between(colors[before], colors[std::min(before + 1, colors.size() - 1)], exact - double(before));
}
} // namespace

Ref<FlxSprite> FlxGradient::createGradientFlxSprite(int width, int height, const List<int>& colors,
                                                    Or<int, 1> chunkSize, Or<int, 90> rotation,
                                                    Or<bool, true> interpolate) {
    Picture picture = emptyPicture(width, height);
    const double turned = rotation * std::numbers::pi / 180, alongX = std::cos(turned), alongY = std::sin(turned);
    // How far the rectangle reaches along the direction: 100 by 50 gives 50 at 90 degrees and 100
    // at 0.
    const double length = std::abs(width * alongX) + std::abs(height * alongY);
    // The chunk as a share of the whole length; 0 turns the steps off.
    const double chunk = interpolate ? 0 : std::max<int>(chunkSize, 1) / length;
    // A null or empty list of colours skips the loop and leaves the picture as it was made.
    for (int y = 0; colors && !colors.empty() && y < picture.height; ++y) {
        uint32_t pixel = 0;
        for (int x = 0; x < picture.width; ++x) {
            // When the direction is vertical a whole row has one colour, worked out at x 0 and
            // reused. The tolerance is needed because the cosine of 90 degrees doesn't come out as
            // exactly 0.
            if (x == 0 || std::abs(alongX) > 1e-9) {
                const double across = (x + 0.5 - width / 2.0) * alongX + (y + 0.5 - height / 2.0) * alongY;
                double place = 0.5 + across / length;
                // Takes the middle of the step: with a chunk of 0.1, place 0.37 falls into step 3
                // and becomes 0.35.
                if (chunk > 0) place = (std::floor(place / chunk) + 0.5) * chunk;
                pixel = Picture::pixelOf(uint32_t(colorAt(colors, place)));
            }
            picture.pixels[size_t(y) * size_t(picture.width) + size_t(x)] = pixel;
        }
    }
    return showing(std::move(picture));
}

Ref<FlxSprite> FlxGridOverlay::create(int cellWidth, int cellHeight, int width, int height, Or<bool, true> alternate,
                                      Or<int, int(0xFFE7E6E6)> color1, Or<int, int(0xFFD9D5D5)> color2) {
    Picture picture = emptyPicture(width, height);
    const uint32_t pixels[] = {Picture::pixelOf(uint32_t(color1.value)), Picture::pixelOf(uint32_t(color2.value))};
    // A cell size of 0 would keep the loops below from ending, as the product would stay 0.
    if (cellWidth <= 0 || cellHeight <= 0) return showing(std::move(picture));
    // The colour follows whether column plus row is even. Row 1, column 0 gets the second colour,
    // or the first without alternate, where the row isn't counted.
    for (int row = 0; row * cellHeight < picture.height; ++row)
        for (int column = 0; column * cellWidth < picture.width; ++column)
            picture.fill(column * cellWidth, row * cellHeight, cellWidth, cellHeight,
                         pixels[(column + (alternate ? row : 0)) % 2]);
    return showing(std::move(picture));
}

CLASS(FlxGradient, "flixel.util.FlxGradient") { STATICS(createGradientFlxSprite); }
CLASS(FlxGridOverlay, "flixel.addons.display.FlxGridOverlay") { STATICS(create); }
