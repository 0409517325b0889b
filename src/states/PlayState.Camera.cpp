#include "states/PlayState.hpp"

namespace states {

void PlayState::stepHit() { MusicBeatState::stepHit(); }
void PlayState::beatHit() { MusicBeatState::beatHit(); }
void PlayState::sectionHit() { MusicBeatState::sectionHit(); }
void PlayState::characterBopper(int /*beat*/) {}
void PlayState::playerDance() {}
void PlayState::moveCameraSection(const Maybe<int>& /*section*/) {}
void PlayState::moveCamera(bool /*isDad*/) {}
void PlayState::tweenCamIn() {}
void PlayState::shrinkIcons(double /*elapsed*/) {}
void PlayState::placeIcons() {}

} // namespace states
