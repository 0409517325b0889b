#pragma once

#include "engine/FlxSpriteGroup.hpp"

namespace cutscenes {

// A dialogue before or after a song, with portraits of its speakers.
class DialogueBoxVexil : public FlxSpriteGroup {
public:
    void construct(const Ref<Record>& dialogue = {}, const std::string& song = "");
    void update(double elapsed) override;

    Function finishThing, nextDialogueThing, skipDialogueThing;
};

} // namespace cutscenes
