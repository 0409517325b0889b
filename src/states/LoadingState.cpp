#include "states/LoadingState.hpp"

namespace states {

void LoadingState::loadAndSwitchState(const Ref<FlxState>& target, bool stopMusic) {
    if (stopMusic && FlxG::sound->music) FlxG::sound->music->stop();
    switchState(target);
}

} // namespace states

CLASS(states::LoadingState, "states.LoadingState", backend::MusicBeatState) { STATICS(loadAndSwitchState); }
