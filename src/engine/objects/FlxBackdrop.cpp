/*
 * Draws one sprite frame over and over so that it fills the camera's view. drawOn finds the box
 * the transformed frame takes up on the canvas, repetitions works out which copies of that box
 * reach into the view, and drawAt is called for each of them. Nothing is kept between frames, so
 * scrolling, zoom and scale take effect at the next draw.
 */
#include "engine/objects/FlxBackdrop.hpp"

#include "engine/screens/FlxCamera.hpp"

#include <cmath>

void FlxBackdrop::construct(const Value& graphic, Or<FlxAxes, FlxAxes::XY> repeatAxes, double spacingX,
                            double spacingY) {
    FlxSprite::construct(0, 0, graphic);
    this->repeatAxes = repeatAxes;
    spacing->set(spacingX, spacingY);
}

namespace {
struct Range {
    int first = 0, last = 0;
};

// Which repetitions of something from `start` to `end` reach into the view. Never endlessly many, however small they
// are.
Range repetitions(double start, double end, double step, double viewStart, double viewEnd) {
    // Copy i covers start + i * step to end + i * step. For a picture from 0 to 100, a step of 100
    // and a view from 0 to 250, first is -1 and last is 2.
    const double first = std::ceil((viewStart - end) / step), last = std::floor((viewEnd - start) / step);
    // Written as a negation so that NaN fails it too. The empty Range is 0 to 0, which still draws
    // the one copy in its own place.
    if (!(step > 0 && last - first < 2000)) return {};
    return {toInt(first), toInt(last)};
}
} // namespace

void FlxBackdrop::drawOn(FlxCamera& camera) {
    const platform::Affine place = placeOn(camera);
    const platform::Rect& view = camera.canvasArea();
    const double zoom = camera.view().a;
    // Steps are in canvas pixels, hence the zoom. The scale's sign is dropped, as a mirrored
    // picture needs the same distance.
    const double stepX = (frameWidth * std::abs(scale->x) + spacing->x) * zoom;
    const double stepY = (frameHeight * std::abs(scale->y) + spacing->y) * zoom;
    const double spanX = place.a * frameWidth, sinkX = place.c * frameHeight;
    const double spanY = place.b * frameWidth, sinkY = place.d * frameHeight;
    // The spans are negative when the picture is mirrored or turned, so the box may begin left of
    // tx: with tx 300, spanX -100 and sinkX 0 it runs from 200 to 300.
    const double left = place.tx + std::min(0.0, spanX) + std::min(0.0, sinkX);
    const double top = place.ty + std::min(0.0, spanY) + std::min(0.0, sinkY);
    // An axis that doesn't repeat keeps 0 to 0, a single row or column.
    Range columns, rows;
    if (repeatAxes != FlxAxes::Y)
        columns = repetitions(left, left + std::abs(spanX) + std::abs(sinkX), stepX, view.x, view.x + view.width);
    if (repeatAxes != FlxAxes::X)
        rows = repetitions(top, top + std::abs(spanY) + std::abs(sinkY), stepY, view.y, view.y + view.height);
    for (int row = rows.first; row <= rows.last; ++row)
        for (int column = columns.first; column <= columns.last; ++column)
            drawAt(camera, platform::Affine{1, 0, 0, 1, column * stepX, row * stepY} * place);
}

CLASS(FlxBackdrop, "flixel.addons.display.FlxBackdrop", FlxSprite) { MEMBERS(repeatAxes, spacing); }
