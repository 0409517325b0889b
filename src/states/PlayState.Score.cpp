#include "states/PlayState.hpp"

#include "objects/Note.hpp"

namespace states {

void PlayState::RecalculateRating(bool /*badHit*/) {}
void PlayState::doScoreBop() {}
void PlayState::noteMiss(const Ref<objects::Note>& /*note*/) {}
void PlayState::noteMissPress(Or<int, 1> /*lane*/) {}
void PlayState::noteMissCommon(int /*lane*/, const Ref<objects::Note>& /*note*/) {}
void PlayState::opponentNoteHit(const Ref<objects::Note>& /*note*/) {}
void PlayState::goodNoteHit(const Ref<objects::Note>& /*note*/) {}
void PlayState::invalidateNote(const Ref<objects::Note>& note) {
    note->kill();
    notes->remove(note, true);
    note->destroy();
}
void PlayState::spawnNoteSplashOnNote(const Ref<objects::Note>& /*note*/) {}
void PlayState::spawnNoteSplash(double /*x*/, double /*y*/, int /*lane*/, const Ref<objects::Note>& /*note*/) {}
void PlayState::strumPlayAnim(bool /*isDad*/, int /*lane*/, double /*seconds*/) {}
void PlayState::cachePopUpScore() {}
void PlayState::popUpScore(const Ref<objects::Note>& /*note*/) {}
void PlayState::writeScore(bool /*miss*/) {}
void PlayState::nameFullCombo() {}

} // namespace states
