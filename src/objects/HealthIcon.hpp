#pragma once

#include "engine/objects/FlxSprite.hpp"

namespace objects {

// The head of a character: the usual face and the losing one.
class HealthIcon : public FlxSprite {
public:
    void construct(const Maybe<std::string>& character = {}, bool isPlayer = false, Or<bool, true> allowGPU = {});
    void update(double elapsed) override;
    void updateHitbox() override;

    void changeIcon(const std::string& character, Or<bool, true> allowGPU = {});
    std::string getCharacter() const { return char_; }

    Ref<FlxSprite> sprTracker; // it stays at this sprite's side
    bool isOldIcon = false, isPlayer = false;
    std::string char_; // `char` to scripts
    List<double> iconOffsets{0, 0};
};

} // namespace objects
