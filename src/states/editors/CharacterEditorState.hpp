#pragma once

#include "states/ComingState.hpp"

namespace states::editors {

class CharacterEditorState : public ComingState {
public:
    void construct(const std::string& character = "", Or<bool, true> goToPlayState = {});
};

} // namespace states::editors
