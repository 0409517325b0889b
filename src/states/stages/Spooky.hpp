#pragma once

#include "backend/BaseStage.hpp"

namespace states::stages {

// The attic of the twins. Lightning strikes now and then, and everybody flinches.
class Spooky : public backend::BaseStage {
public:
    void create() override;
    void createPost() override;
    void beatHit() override;

    void lightningStrikeShit();
    void monsterCutscene(); // thunder, before the song begins

    Ref<::objects::BGSprite> halloweenBG, halloweenWhite;
    int lightningStrikeBeat = 0, lightningOffset = 8; // the last strike, and how many beats then stay quiet

private:
    void shakeCameras();
    void flash();
};

} // namespace states::stages
