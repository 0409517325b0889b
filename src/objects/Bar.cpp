/*
 * Draws a value as two coloured sprites under a frame, each clipped to its part of the inner area.
 * update turns the value into a percentage between the bounds, and a changed percentage moves the
 * clips. The size, direction and percentage setters all end in updateBar, which does nothing until
 * both sides exist.
 */
#include "objects/Bar.hpp"

#include "backend/ClientPrefs.hpp"
#include "backend/Paths.hpp"
#include "engine/values/FlxMath.hpp"

#include <cmath>

namespace objects {

void Bar::construct(double atX, double atY, const std::string& image, const Function& value, double min,
                    Or<double, 1.0> max) {
    FlxSpriteGroup::construct(atX, atY);
    const bool smooth = backend::ClientPrefs::data->antialiasing;
    valueFunction = value;
    setBounds(min, max);

    bg = make<FlxSprite>(0, 0, backend::Paths::image(image.empty() ? "healthBar" : image));
    bg->antialiasing = antialiasing = smooth;
    // Leaves 3 pixels on each side, matching the default barOffset. The sides don't exist yet, so
    // the clips are made at the end of construct.
    set_barWidth(int(bg->width - 6));
    set_barHeight(int(bg->height - 6));
    const auto fill = [&] {
        const auto side = make<FlxSprite>();
        side->makeGraphic(int(bg->width), int(bg->height));
        side->antialiasing = smooth;
        return side;
    };
    leftBar = fill();
    rightBar = fill();
    rightBar->set_color(int(0xFF000000));
    // The frame comes last so that it is drawn over both colours.
    for (const auto& part : {leftBar, rightBar, bg}) add(part);
    regenerateClips();
}

void Bar::update(double elapsed) {
    if (enabled) {
        const double min = bounds->get("min").to<double>(), max = bounds->get("max").to<double>();
        // Without a function the value is the lower bound, so update sets the bar to 0 percent;
        // turn `enabled` off to set the percentage by hand.
        const double value = valueFunction ? FlxMath::bound(valueFunction().to<double>(), min, max) : min;
        const double share = FlxMath::remapToRange(value, min, max, 0, 100);
        // Equal bounds would divide by zero, and the bar then shows 0. With bounds 0 and 2, a
        // value of 1.5 gives 75.
        set_percent(std::isfinite(share) ? share : 0);
    }
    FlxSpriteGroup::update(elapsed);
}

void Bar::setBounds(double min, double max) {
    bounds->set("min", min);
    bounds->set("max", max);
}

void Bar::setColors(const Maybe<int>& left, const Maybe<int>& right) {
    if (left) leftBar->set_color(*left);
    if (right) rightBar->set_color(*right);
}

void Bar::updateBar() {
    if (!leftBar || !rightBar) return;
    // At 25 percent of a width of 200 the left side is clipped to 50 and the right to the other
    // 150. With leftToRight off, the left side gets 150.
    const double share = leftToRight ? percent / 100 : 1 - percent / 100, filled = barWidth * share;
    const auto cut = [&](FlxSprite& side, double from, double length) {
        side.setPosition(bg->x, bg->y);
        side.clipRect->set(barOffset->x + from, barOffset->y, length, barHeight);
        // The rectangle was changed in place, which the sprite doesn't notice; setting it again
        // applies the clip.
        side.set_clipRect(side.clipRect);
    };
    cut(*leftBar, 0, filled);
    cut(*rightBar, filled, barWidth - filled);
    barCenter = leftBar->x + filled + barOffset->x;
}

void Bar::regenerateClips() {
    for (const auto& side : {leftBar, rightBar}) {
        if (!side) continue;
        side->setGraphicSize(int(bg->width), int(bg->height));
        side->updateHitbox();
        // updateBar alters this rectangle, so each side needs one of its own first.
        side->set_clipRect(make<FlxRect>(0, 0, int(bg->width), int(bg->height)));
    }
    updateBar();
}

double Bar::set_percent(double value) {
    const bool changed = value != percent;
    percent = value;
    if (changed) updateBar();
    return value;
}

bool Bar::set_leftToRight(bool value) {
    leftToRight = value;
    updateBar();
    return value;
}

int Bar::set_barWidth(int value) {
    // A negative size counts as 0.
    barWidth = std::max(value, 0);
    regenerateClips();
    return value;
}

int Bar::set_barHeight(int value) {
    barHeight = std::max(value, 0);
    regenerateClips();
    return value;
}

} // namespace objects

CLASS(objects::Bar, "objects.Bar", FlxSpriteGroup) {
    MEMBERS(leftBar, rightBar, bg, valueFunction, percent, bounds, leftToRight, barCenter, barWidth, barHeight,
            barOffset, enabled, update, setBounds, setColors, updateBar, regenerateClips);
}
