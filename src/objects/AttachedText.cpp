/*
 * Makes a text or a sprite follow another sprite by copying its position on each update, and its
 * visibility, alpha or angle where the flags ask for it. While something is tracked, a position
 * set from outside lasts only until the next update, so the added offsets are what to change.
 * Without a tracked sprite both behave like their base classes.
 */
#include "objects/AttachedText.hpp"

#include "backend/ClientPrefs.hpp"
#include "backend/Paths.hpp"

namespace objects {

using backend::Paths;

void AttachedText::construct(const std::string& newText, double atX, double atY, bool isBold, Or<double, 1.0> size) {
    // The place given is not a position but the distance from the tracked sprite, so the text
    // itself starts at 0.
    Alphabet::construct(0, 0, newText, isBold);
    setScale(size);
    offsetX = atX;
    offsetY = atY;
}

void AttachedText::update(double elapsed) {
    if (sprTracker) {
        setPosition(sprTracker->x + offsetX, sprTracker->y + offsetY);
        if (copyVisible) visible = sprTracker->visible;
        if (copyAlpha) set_alpha(sprTracker->alpha);
    }
    Alphabet::update(elapsed);
}

void AttachedText::destroy() {
    sprTracker = nullptr;
    Alphabet::destroy();
}

void AttachedSprite::construct(const std::string& file, const Maybe<std::string>& anim, const std::string& library,
                               bool loop) {
    FlxSprite::construct();
    if (anim) {
        set_frames(Paths::getSparrowAtlas(file, library));
        animation->addByPrefix("idle", *anim, 24, loop);
        animation->play("idle");
    } else if (!file.empty()) loadGraphic(Paths::image(file));
    antialiasing = backend::ClientPrefs::data->antialiasing;
    // Fixed to the screen until a tracked sprite lends its own scroll factor.
    scrollFactor->set();
}

void AttachedSprite::update(double elapsed) {
    FlxSprite::update(elapsed);
    if (!sprTracker) return;
    setPosition(sprTracker->x + xAdd, sprTracker->y + yAdd);
    scrollFactor->copyFrom(sprTracker->scrollFactor);
    if (copyAngle) angle = sprTracker->angle + angleAdd;
    // A tracked alpha of 0.6 with an alphaMult of 0.5 gives 0.3.
    if (copyAlpha) set_alpha(sprTracker->alpha * alphaMult);
    if (copyVisible) visible = sprTracker->visible;
}

void AttachedSprite::destroy() {
    // Only the reference is dropped; the tracked sprite is left alone.
    sprTracker = nullptr;
    FlxSprite::destroy();
}

} // namespace objects

CLASS(objects::AttachedText, "objects.AttachedText", objects::Alphabet) {
    MEMBERS(offsetX, offsetY, sprTracker, copyVisible, copyAlpha);
}
CLASS(objects::AttachedSprite, "objects.AttachedSprite", FlxSprite) {
    MEMBERS(sprTracker, xAdd, yAdd, angleAdd, alphaMult, copyAngle, copyAlpha, copyVisible);
}
