#pragma once

#include "backend/BaseStage.hpp"

namespace cutscenes {
class DialogueBox;
}

namespace states::stages {

// What both school stages share: the player falls in pixels, and in story mode a dialogue comes before the song.
class PixelStage : public backend::BaseStage {
public:
    void create() override;
    void createPost() override;
    void initDoof(); // makes the box, when the song has a text dialogue

    Ref<cutscenes::DialogueBox> doof;
};

} // namespace states::stages
