#pragma once

#include "backend/BaseStage.hpp"
#include "states/stages/objects/DadBattleFog.hpp"

class FlxTimer;
class FlxTween;

namespace states::stages {

// The plain stage, with a spotlight on whoever sings.
class StageWeek1 : public backend::BaseStage {
public:
    void create() override;
    void eventPushed(const Ref<Record>& event) override;
    void onEvent(const backend::SongEvent& event) override;

    // Only for songs with the event.
    Ref<::objects::BGSprite> dadbattleBlack, dadbattleLight;
    Ref<objects::DadBattleFog> dadbattleFog;

private:
    void lightUp(const ::objects::Character& singer);
    void turnOff();
    void fadeFog(double alpha, double seconds, const Function& ease, const Function& onComplete);

    Ref<FlxTween> fogFade;
};

} // namespace states::stages
