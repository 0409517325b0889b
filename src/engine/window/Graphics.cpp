/*
 * Records filled areas and replays them into a draw list whenever the sprite is shown. The begin
 * methods set the current fill, and each shape takes a copy of it, so a later fill leaves earlier
 * shapes as they are. Drawing turns a shape into one stretched quad for a plain colour, or into
 * one quad for each bitmap tile that the area touches.
 */
#include "engine/window/Graphics.hpp"

#include "engine/objects/FlxSpriteUtil.hpp"

#include <cmath>

using platform::Affine;

void Matrix::construct(Or<double, 1.0> newA, double newB, double newC, Or<double, 1.0> newD, double newTx,
                       double newTy) {
    a = newA, b = newB, c = newC, d = newD, tx = newTx, ty = newTy;
}

void Graphics::beginFill(int color, Or<double, 1.0> alpha) {
    // A plain colour is a repeated bitmap of one pixel that takes its colour from the tint.
    // Shape::draw knows it by its size and the repeat flag, and stretches it instead of laying
    // thousands of tiles.
    fill = {.bitmap = make<BitmapData>(1, 1, -1),
            .repeat = true,
            .tint = platform::Tint::of(color, std::clamp<double>(alpha, 0, 1))};
}

void Graphics::beginBitmapFill(const Ref<BitmapData>& bitmap, const Ref<Matrix>& matrix, Or<bool, true> repeat,
                               bool smooth) {
    // The matrix is copied here, so changing the Matrix object afterwards doesn't move this fill.
    fill = {.bitmap = bitmap, .matrix = matrix ? matrix->affine() : Affine(), .repeat = repeat, .smooth = smooth};
}

void Graphics::drawRect(double x, double y, double width, double height) {
    if (fill.bitmap) shapes.push_back({fill, {float(x), float(y), float(width), float(height)}});
}

// Its picture is drawn now, in white, and tinted later.
void Graphics::drawRoundRect(double x, double y, double width, double height, double ellipseWidth,
                             double ellipseHeight) {
    if (!fill.bitmap || width <= 0 || height <= 0) return;
    // Rounded up so that a broken last pixel still has room: a width of 10.2 needs 11 pixels.
    const auto canvas = make<FlxSprite>()->makeGraphic(toInt(std::ceil(width)), toInt(std::ceil(height)), 0, true);
    FlxSpriteUtil::drawRoundRect(canvas, 0, 0, width, height, ellipseWidth, ellipseHeight);
    // The offset puts the picture's first pixel at (x, y), where the area begins too; without
    // repeat it is laid just once.
    const Fill shape{.bitmap = canvas->get_pixels(), .matrix = {1, 0, 0, 1, x, y}, .smooth = true, .tint = fill.tint};
    shapes.push_back({shape, {float(x), float(y), float(width), float(height)}});
}

void Graphics::draw(platform::DrawList& list, const Affine& place) const {
    for (const Shape& shape : shapes) shape.draw(list, place);
}

// The area in the bitmap's pixels, tile by tile.
void Graphics::Shape::draw(platform::DrawList& list, const Affine& place) const {
    const Affine& matrix = fill.matrix;
    const double width = fill.bitmap->width, height = fill.bitmap->height;
    // The scales are divided by below, and a tile without size would keep the loops from ever
    // moving on.
    if (matrix.a == 0 || matrix.d == 0 || width <= 0 || height <= 0) return;
    const platform::Brush brush{.texture = fill.bitmap->texture().get(), .smooth = fill.smooth};
    if (width == 1 && height == 1 && fill.repeat) // a plain colour
        return list.draw(brush, {0, 0, 1, 1}, place * Affine{area.width, 0, 0, area.height, area.x, area.y}, fill.tint);

    // Leads the area's edges back into bitmap pixels. With a = 2, tx = 10 and an area from 0 to
    // 100 they are -5 and 45. A negative scale swaps them, so they are put in order.
    const auto [left, right] =
        std::minmax({(area.x - matrix.tx) / matrix.a, (area.x + area.width - matrix.tx) / matrix.a});
    const auto [top, bottom] =
        std::minmax({(area.y - matrix.ty) / matrix.d, (area.y + area.height - matrix.ty) / matrix.d});
    // A repeated fill starts with the tile that holds the edge: from -5 with tiles of 16 that is
    // floor(-0.31) * 16 = -16. Otherwise the one tile lies at 0.
    const auto first = [&](double from, double size) { return fill.repeat ? std::floor(from / size) * size : 0; };
    const auto end = [&](double to, double size) { return fill.repeat ? to : std::min(to, size); };
    for (double y = first(top, height); y < end(bottom, height); y += height)
        for (double x = first(left, width); x < end(right, width); x += width) {
            // Cuts the tile to the area: the one at -16 shows from -5 to 0, which is 5 pixels from
            // its own column 11 on.
            const double fromX = std::max(left, x), toX = std::min(right, x + width);
            const double fromY = std::max(top, y), toY = std::min(bottom, y + height);
            // Happens when the bitmap isn't repeated and the area lies beside it.
            if (fromX >= toX || fromY >= toY) continue;
            list.draw(brush, {float(fromX - x), float(fromY - y), float(toX - fromX), float(toY - fromY)},
                      place * matrix * Affine{1, 0, 0, 1, fromX, fromY}, fill.tint);
        }
}

CLASS(Matrix, "openfl.geom.Matrix", Object) { MEMBERS(a, b, c, d, tx, ty); }
ALSO_CLASS(Matrix, "Matrix")
CLASS(Graphics, "openfl.display.Graphics", Object) {
    MEMBERS(beginFill, beginBitmapFill, endFill, drawRect, drawRoundRect);
}
ALSO_CLASS(Graphics, "Graphics")
