/*
 * Shows a character's icon, cut from one picture with two faces side by side. A change of
 * character finds the picture, splits it, works out the offsets and rebuilds a two-frame
 * animation. Those offsets are kept in a list, from which the overridden updateHitbox restores
 * them each time the hitbox is computed anew.
 */
#include "objects/HealthIcon.hpp"

#include "backend/ClientPrefs.hpp"
#include "backend/Paths.hpp"

namespace objects {

using backend::Paths;

void HealthIcon::construct(const Maybe<std::string>& character, bool ofPlayer, Or<bool, true> allowGPU) {
    FlxSprite::construct();
    const std::string name = character.value_or("bf");
    isOldIcon = name == "bf-old";
    isPlayer = ofPlayer;
    changeIcon(name, allowGPU);
    scrollFactor->set();
}

void HealthIcon::update(double elapsed) {
    FlxSprite::update(elapsed);
    if (sprTracker) setPosition(sprTracker->x + sprTracker->get_width() + 12, sprTracker->y - 30);
}

void HealthIcon::updateHitbox() {
    FlxSprite::updateHitbox();
    // The base class has just computed an offset of its own, which this replaces.
    offset->set(iconOffsets[0], iconOffsets[1]);
}

void HealthIcon::changeIcon(const std::string& character, Or<bool, true> allowGPU) {
    // The name is empty at first, so an empty one loads nothing.
    if (char_ == character) return;
    std::string image = "icons/icon-face";
    // The plain name wins over the one with the prefix; if neither exists, the general face stays
    // chosen.
    for (const std::string& name : {"icons/" + character, "icons/icon-" + character})
        if (Paths::fileExists("images/" + name + ".png", "IMAGE")) {
            image = name;
            break;
        }
    char_ = character;
    const auto graphic = Paths::image(image, "", allowGPU);
    if (!graphic) return; // it keeps its old face
    // Half the width makes one face: a picture of 400 by 200 gives two of 200 by 200, with offsets
    // of (200 - 150) / 2 = 25. They must be set before updateHitbox, which copies them.
    loadGraphic(graphic, true, graphic->get_width() / 2, graphic->get_height());
    iconOffsets.set(0, (width - 150) / 2);
    iconOffsets.set(1, (height - 150) / 2);
    updateHitbox();
    // At a rate of 0 the faces don't alternate by themselves.
    animation->add(character, {0, 1}, 0, false, isPlayer);
    animation->play(character);
    antialiasing = backend::ClientPrefs::data->antialiasing && !character.ends_with("-pixel");
}

} // namespace objects

CLASS(objects::HealthIcon, "objects.HealthIcon", FlxSprite) {
    MEMBERS(sprTracker, isOldIcon, isPlayer);
    const auto name = [](auto& self) -> decltype((self.char_)) { return self.char_; };
    table.add<Self, decltype(name), void*, void*, void*>("get_char", "set_char", false); // a word of C++
    MEMBERS(iconOffsets, update, changeIcon, updateHitbox, getCharacter);
}
