#pragma once

#include "states/stages/PixelStage.hpp"
#include "states/stages/objects/BackgroundGirls.hpp"

namespace states::stages {

// The heron prince's school in pixel art, with his admirers.
class School : public PixelStage {
public:
    void create() override;
    void beatHit() override;
    void onEvent(const backend::SongEvent& event) override;
    void schoolIntro();

    Ref<objects::BackgroundGirls> bgGirls; // none in low quality

private:
    void addScenery();
};

} // namespace states::stages
