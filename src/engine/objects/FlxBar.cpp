/*
 * Draws a bar in two layers: the sprite's own graphic is the empty bar, and a tinted rectangle
 * over it is the filled part. updateBar reads the named value from the parent and turns it into
 * share, from 0 to 1, which drawOn multiplies by the width. The value is polled at each update, so
 * the parent needn't report changes.
 */
#include "engine/objects/FlxBar.hpp"

#include "engine/screens/FlxCamera.hpp"

#include <cmath>

void FlxBar::construct(double atX, double atY, int width, int height, const Value& newParent,
                       const std::string& newVariable, double newMin, Or<double, 1.0> newMax) {
    FlxSprite::construct(atX, atY);
    // The size has to be known before createFilledBar, which makes the graphic from it.
    barWidth = width;
    barHeight = height;
    createFilledBar(int(0xFF005100), int(0xFF00F400));
    setParent(newParent, newVariable);
    setRange(newMin, newMax);
}

void FlxBar::destroy() {
    parent = nullptr;
    FlxSprite::destroy();
}

void FlxBar::update(double elapsed) {
    FlxSprite::update(elapsed);
    updateBar();
}

void FlxBar::setParent(const Value& newParent, const std::string& newVariable) {
    parent = newParent;
    variable = newVariable;
    updateBar();
}

void FlxBar::setRange(double newMin, double newMax) {
    min = newMin;
    max = newMax;
    updateBar();
}

Ref<FlxBar> FlxBar::createFilledBar(int empty, int filled) {
    makeGraphic(barWidth, barHeight, empty);
    // Just remembered here; drawOn applies it as a tint, so a change of share needs no new
    // graphic.
    filledColor = filled;
    return this;
}

void FlxBar::updateBar() {
    const double value = parent.isNull() ? 0 : parent.get(variable).to<double>();
    // With a range from 20 to 120, a value of 30 gives 10 / 100 = 0.1.
    share = (value - min) / (max - min);
    // When min equals max, 0 / 0 is NaN, which fails the comparison and becomes 0 as well.
    share = share > 0 ? std::min(share, 1.0) : 0; // 0, too, when the range is endless
    // Rounded down to whole steps: with 10 divisions 0.57 becomes 0.5, and the last step shows at
    // the full value alone.
    if (numDivisions > 0) share = std::floor(share * numDivisions) / numDivisions;
}

void FlxBar::drawOn(FlxCamera& camera) {
    FlxSprite::drawOn(camera);
    // In the bar's own unscaled pixels, as is the clip. A width of 100 at share 0.5, clipped from
    // 20 to 60, leaves 20 to 50.
    double left = 0, top = 0, right = barWidth * share, bottom = barHeight;
    if (const auto& clip = *clipRect) {
        left = std::max(left, clip->x);
        top = std::max(top, clip->y);
        right = std::min(right, clip->x + clip->width);
        bottom = std::min(bottom, clip->y + clip->height);
    }
    // Skips an empty bar and a clip that misses the filled part.
    if (left < right && top < bottom)
        camera.list().draw(brushFor(nullptr), {0, 0, float(right - left), float(bottom - top)},
                           placeOn(camera) * platform::Affine{1, 0, 0, 1, left, top}, tintOf(filledColor));
}

CLASS(FlxBar, "flixel.ui.FlxBar", FlxSprite) {
    MEMBERS(value, percent, setParent, setRange, createFilledBar, numDivisions, updateBar);
}
