#include "states/FreeplayState.hpp"

namespace states {

void FreeplayState::destroyFreeplayVocals() {
    if (!vocals) return;
    vocals->stop();
    vocals->destroy();
    vocals = nullptr;
}

} // namespace states

CLASS(states::FreeplayState, "states.FreeplayState", backend::MusicBeatState) {
    STATICS(vocals, destroyFreeplayVocals);
}
