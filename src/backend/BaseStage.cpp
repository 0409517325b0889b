#include "backend/BaseStage.hpp"

#include "backend/MusicBeatState.hpp"
#include "engine/FlxG.hpp"

namespace backend {

void BaseStage::construct() {
    game = MusicBeatState::getState();
    if (!game) {
        FlxG::log->warn("Invalid state for the stage added!");
        return destroy();
    }
    game->stages.push(this);
    create();
}

} // namespace backend

CLASS(backend::BaseStage, "backend.BaseStage", FlxBasic) {
    MEMBERS(game, curBeat, curDecBeat, curStep, curDecStep, curSection, create, beatHit, stepHit, sectionHit);
}
