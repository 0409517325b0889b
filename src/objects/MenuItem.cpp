/*
 * Shows a week's title as an image or, without one, as drawn words. Each update moves it towards
 * the row given by targetY and, while it flashes, switches its tint.
 */
#include "objects/MenuItem.hpp"

#include "backend/ClientPrefs.hpp"
#include "backend/WeekData.hpp"
#include "core/TextTools.hpp"
#include "engine/FlxG.hpp"
#include "objects/Menus.hpp"

#include <cmath>

namespace objects {

void MenuItem::construct(double atX, double atY, const std::string& weekName) {
    FlxSprite::construct(atX, atY);
    const auto week = backend::WeekData::weeksLoaded.get(weekName);
    // A week that is unknown or has a blank name is shown under its key.
    const bool isNamed = week && !trim(week->weekName).empty();
    loadGraphic(menus::lettering("storymenu/" + weekName, isNamed ? week->weekName : weekName, 400));
    antialiasing = backend::ClientPrefs::data->antialiasing;
}

bool MenuItem::set_isFlashing(Or<bool, true> value) {
    isFlashing = value.value;
    _flashingElapsed = 0;
    // The tint changes at once, without waiting for an update; -1 is opaque white, which leaves
    // the picture's colours as they are.
    set_color(isFlashing ? _flashColor : -1);
    return isFlashing;
}

void MenuItem::update(double elapsed) {
    FlxSprite::update(elapsed);
    // exp gives the share of the distance that remains, so the speed doesn't depend on the frame
    // rate. With targetY 1 the goal is 600, and after 0.1 seconds about 36% of the way is left.
    set_y(std::lerp(targetY * 120 + 480, *y, std::exp(-elapsed * 10.2)));
    if (!isFlashing) return;
    _flashingElapsed += elapsed;
    const int flashes = toInt(std::floor(_flashingElapsed * FlxG::updateFramerate * flashes_ps));
    set_color(flashes % 2 ? -1 : _flashColor);
}

} // namespace objects

CLASS(objects::MenuItem, "objects.MenuItem", FlxSprite) {
    MEMBERS(targetY, isFlashing, _flashingElapsed, _flashColor, flashes_ps);
}
