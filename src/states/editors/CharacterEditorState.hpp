#pragma once

#include "backend/MusicBeatState.hpp"

namespace states::editors {

class CharacterEditorState : public backend::MusicBeatState {
public:
    void construct(const std::string& character = "", Or<bool, true> goToPlayState = {});
};

} // namespace states::editors
