#include "states/PlayState.hpp"

namespace states {

int PlayState::sortHitNotes(const Ref<objects::Note>& /*a*/, const Ref<objects::Note>& /*b*/) { return {}; }
int PlayState::getKeyFromEvent(const List<std::string>& /*names*/, int /*key*/) { return {}; }
void PlayState::onKeyPress(const Ref<KeyboardEvent>& /*event*/) {}
void PlayState::keyPressed(int /*lane*/) {}
void PlayState::onKeyRelease(const Ref<KeyboardEvent>& /*event*/) {}
void PlayState::keyReleased(int /*lane*/) {}
void PlayState::keysCheck() {}

} // namespace states
