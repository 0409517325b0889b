#pragma once

#include "backend/BaseStage.hpp"
#include "states/stages/objects/MallCrowd.hpp"

namespace states::stages {

// A shopping arcade in winter, full of people. Its lights go out before the last song of the week.
class Mall : public backend::BaseStage {
public:
    void create() override;
    void countdownTick(backend::Countdown, int) override { everyoneDance(); }
    void beatHit() override { everyoneDance(); }
    void onEvent(const backend::SongEvent& event) override;
    void everyoneDance();
    void eggnogEndCutscene();

    Ref<::objects::BGSprite> upperBoppers; // none in low quality
    Ref<objects::MallCrowd> bottomBoppers;
    Ref<::objects::BGSprite> santa;
};

} // namespace states::stages
