#include "cutscenes/DialogueBoxVexil.hpp"

namespace cutscenes {

void DialogueBoxVexil::construct(const Ref<Record>&, const std::string&) { FlxSpriteGroup::construct(); }

void DialogueBoxVexil::update(double elapsed) {
    FlxSpriteGroup::update(elapsed);
    if (finishThing) finishThing();
    kill();
}

} // namespace cutscenes

CLASS(cutscenes::DialogueBoxVexil, "cutscenes.DialogueBoxVexil", FlxSpriteGroup) {
    MEMBERS(finishThing, nextDialogueThing, skipDialogueThing);
}
