/*
 * Launches a spark with random speed, size and lifetime, lets it fly until lifeTime runs out, then
 * fades and shrinks it together. A spark at alpha 0 is not removed here.
 */
#include "states/stages/objects/PhillyGlowParticle.hpp"

#include "backend/ClientPrefs.hpp"
#include "backend/Paths.hpp"
#include "engine/FlxG.hpp"

namespace states::stages::objects {

void PhillyGlowParticle::construct(double atX, double atY, int newColor) {
    FlxSprite::construct(atX, atY);
    set_color(newColor);
    loadGraphic(backend::Paths::image("philly/particle"));
    const auto random = [](double from, double to) { return FlxG::random->float_(from, to); };
    lifeTime = random(0.6, 0.9);
    decay = random(0.8, 1);
    // Without flashing the spark starts half as bright and fades half as fast, so the fade takes
    // as long: 1 / 0.8 and 0.5 / 0.4 are both 1.25 s.
    if (!backend::ClientPrefs::data->flashing) {
        decay *= 0.5;
        set_alpha(0.5);
    }
    originalScale = random(0.75, 1);
    scale->set(originalScale, originalScale);
    scrollFactor->set_x(random(0.3, 0.75));
    scrollFactor->set_y(random(0.65, 0.75));
    velocity->set_x(random(-40, 40));
    velocity->set_y(random(-175, -250));
    acceleration->set_x(random(-10, 10));
    acceleration->set_y(25);
    antialiasing = backend::ClientPrefs::data->antialiasing;
}

void PhillyGlowParticle::update(double elapsed) {
    lifeTime -= elapsed;
    if (lifeTime < 0) {
        // Held at 0, so the next frame takes it below 0 again and the fade goes on.
        lifeTime = 0;
        set_alpha(alpha - decay * elapsed);
        if (alpha > 0) scale->set(originalScale * alpha, originalScale * alpha);
    }
    FlxSprite::update(elapsed);
}

} // namespace states::stages::objects

CLASS(states::stages::objects::PhillyGlowParticle, "states.stages.objects.PhillyGlowParticle", FlxSprite) {
    MEMBERS(lifeTime, decay, originalScale);
}
