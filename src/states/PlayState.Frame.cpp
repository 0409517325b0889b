#include "states/PlayState.hpp"

namespace states {

void PlayState::update(double elapsed) {
    MusicBeatState::update(elapsed);
    if (startedCountdown && !paused) backend::Conductor::songPosition += elapsed * 1000 * playbackRate;
    if (startingSong && startedCountdown && backend::Conductor::songPosition >= 0) startSong();
    else if (startingSong && !startedCountdown) backend::Conductor::songPosition = -5 * backend::Conductor::crochet;
    endSilentSong();
    if (generatedMusic) checkEventNote();
}

void PlayState::openSubState(const Ref<FlxSubState>& dialog) { MusicBeatState::openSubState(dialog); }
void PlayState::closeSubState() { MusicBeatState::closeSubState(); }
double PlayState::set_health(double value) { return health = value; }
void PlayState::resyncVocals() {}
bool PlayState::doDeathCheck(bool /*skipHealthCheck*/) { return {}; }

} // namespace states
