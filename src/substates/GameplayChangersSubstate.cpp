#include "substates/GameplayChangersSubstate.hpp"

namespace substates {

bool GameplayChangersSubstate::wanted() {
    return FlxG::keys->justPressed->CONTROL() ||
           FlxG::gamepads->anyHasState(FlxGamepadInputID::Y, FlxInputState::JUST_PRESSED);
}

void GameplayChangersSubstate::create() { close(); }

} // namespace substates

CLASS(substates::GameplayChangersSubstate, "substates.GameplayChangersSubstate", backend::MusicBeatSubstate) {}
