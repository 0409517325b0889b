/*
 * Shows a piece of scenery, either from an atlas with named animations or as a single picture. The
 * first animation named becomes the idle one, which dance plays again; without one, dance does
 * nothing.
 */
#include "objects/BGSprite.hpp"

#include "backend/ClientPrefs.hpp"
#include "backend/Paths.hpp"
#include "engine/screens/FlxCamera.hpp"

namespace objects {

using backend::Paths;

void BGSprite::construct(const std::string& image, double atX, double atY, Or<double, 1.0> scrollX,
                         Or<double, 1.0> scrollY, const List<std::string>& animations, bool looped) {
    FlxSprite::construct(atX, atY);
    if (animations) {
        set_frames(Paths::getSparrowAtlas(image));
        for (const std::string& name : animations) {
            animation->addByPrefix(name, name, 24, looped);
            if (idleAnim) continue;
            idleAnim = name;
            animation->play(name);
        }
    } else {
        if (!image.empty()) loadGraphic(Paths::image(image));
        // A still picture has nothing to update, so it is taken out of the update loop.
        active = false;
    }
    scrollFactor->set(scrollX, scrollY);
    antialiasing = backend::ClientPrefs::data->antialiasing;
}

void BGSprite::dance(bool force) {
    if (idleAnim) animation->play(*idleAnim, force);
}

void BGSprite::drawOn(FlxCamera& camera) {
    FlxSprite::drawOn(camera);
    if (!endless) return;
    const platform::Affine place = placeOn(camera);
    for (const int edge : {0, *frameWidth}) {
        // Mirrors x to 2 * edge - x. In a frame 400 wide, a point at 10 also appears at -10 and at
        // 790, so the seams match on both sides.
        const auto beyond = place * platform::Affine{-1, 0, 0, 1, 2.0 * edge, 0};
        if (camera.sees(beyond, frameWidth, frameHeight)) drawAt(camera, beyond);
    }
}

} // namespace objects

CLASS(objects::BGSprite, "objects.BGSprite", FlxSprite) { MEMBERS(idleAnim, dance); }
