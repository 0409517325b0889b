/*
 * Stretches a gradient to its full height on bop and lets update shrink it from the top until it
 * is hidden.
 */
#include "states/stages/objects/PhillyGlowGradient.hpp"

#include "backend/ClientPrefs.hpp"
#include "backend/Paths.hpp"
#include "engine/FlxG.hpp"

#include <cmath>

namespace states::stages::objects {

void PhillyGlowGradient::construct(double atX, double atY) {
    FlxSprite::construct(atX, atY);
    originalY = atY;
    loadGraphic(backend::Paths::image("philly/gradient"));
    scrollFactor->set(0, 0.75);
    rise(originalHeight);
    antialiasing = backend::ClientPrefs::data->antialiasing;
}

// Its lower edge stays where it is.
void PhillyGlowGradient::rise(double newHeight) {
    setGraphicSize(FlxG::width + 720, newHeight);
    // Makes height match the new size; update reads it back as the starting point of its next
    // step.
    updateHitbox();
    // With a height of 384, y is originalY + 16, and 16 + 384 gives 400 again.
    set_y(originalY + originalHeight - newHeight);
}

void PhillyGlowGradient::bop() {
    rise(originalHeight);
    set_alpha(intendedAlpha);
}

void PhillyGlowGradient::update(double elapsed) {
    // Shrinks by 1000 pixels a second, rounded to whole pixels: 400 after a 0.016 s frame is 384.
    const double newHeight = std::floor(height - 1000 * elapsed + 0.5);
    if (newHeight > 0) {
        rise(newHeight);
        set_alpha(intendedAlpha);
    } else {
        set_alpha(0);
        set_y(-5000);
    }
    FlxSprite::update(elapsed);
}

} // namespace states::stages::objects

CLASS(states::stages::objects::PhillyGlowGradient, "states.stages.objects.PhillyGlowGradient", FlxSprite) {
    MEMBERS(originalY, originalHeight, intendedAlpha, bop);
}
