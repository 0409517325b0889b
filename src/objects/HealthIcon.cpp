#include "objects/HealthIcon.hpp"

namespace objects {

void HealthIcon::construct(const Maybe<std::string>& character, bool ofPlayer, Or<bool, true>) {
    FlxSprite::construct();
    char_ = character.value_or("bf");
    isPlayer = ofPlayer;
}

void HealthIcon::update(double elapsed) { FlxSprite::update(elapsed); }
void HealthIcon::updateHitbox() { FlxSprite::updateHitbox(); }
void HealthIcon::changeIcon(const std::string& character, Or<bool, true>) { char_ = character; }

} // namespace objects

CLASS(objects::HealthIcon, "objects.HealthIcon", FlxSprite) {
    MEMBERS(sprTracker, isOldIcon, isPlayer);
    const auto name = [](auto& self) -> decltype((self.char_)) { return self.char_; };
    table.add<Self, decltype(name), void*, void*, void*>("char", false); // no name for C++
    MEMBERS(iconOffsets, update, changeIcon, updateHitbox, getCharacter);
}
