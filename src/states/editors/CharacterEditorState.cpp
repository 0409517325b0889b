#include "states/editors/CharacterEditorState.hpp"

namespace states::editors {

void CharacterEditorState::construct(const std::string&, Or<bool, true>) { ComingState::construct(); }

} // namespace states::editors

CLASS(states::editors::CharacterEditorState, "states.editors.CharacterEditorState", states::ComingState) {}
