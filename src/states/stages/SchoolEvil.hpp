#pragma once

#include "objects/BGSprite.hpp"
#include "states/stages/PixelStage.hpp"

namespace states::stages {

// The same school, torn, after the prince's mask broke.
class SchoolEvil : public PixelStage {
public:
    void create() override;
    void createPost() override;
    void eventPushed(const Ref<Record>& event) override;
    void onEvent(const backend::SongEvent& event) override;
    void schoolIntro();

    Ref<::objects::BGSprite> bgGhouls; // only for songs with their event

private:
    void breakMask(const Ref<FlxSprite>& senpai, const Ref<FlxSprite>& red);
    void openDialogue();
};

} // namespace states::stages
