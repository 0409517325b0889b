#pragma once

#include "engine/objects/FlxSprite.hpp"

namespace objects {

// One of the three figures that stand for a week in the story menu.
class MenuCharacter : public FlxSprite {
public:
    static inline std::string DEFAULT_CHARACTER = "bf";

    void construct(double x = 0, const Maybe<std::string>& character = {});
    // Without a name the default one; an empty name leaves the place empty.
    void changeCharacter(const Maybe<std::string>& character = {});

    Maybe<std::string> character;
    bool hasConfirmAnimation = false;

private:
    bool load(const std::string& file);
};

} // namespace objects
