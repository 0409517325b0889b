#pragma once

#include "backend/BaseStage.hpp"
#include "states/stages/objects/PhillyGlowGradient.hpp"
#include "states/stages/objects/PhillyGlowParticle.hpp"
#include "states/stages/objects/PhillyTrain.hpp"

namespace states::stages {

// A roof over the town, whose windows light up in ever new colours. An event drowns everything in one of them.
class Philly : public backend::BaseStage {
public:
    void create() override;
    void update(double elapsed) override;
    void beatHit() override;
    void openSubState(const Ref<FlxSubState>& dialog) override;
    void eventPushed(const Ref<Record>& event) override;
    void onEvent(const backend::SongEvent& event) override;

    void doFlash();

    List<int> phillyLightsColors{Null()};
    Ref<::objects::BGSprite> phillyWindow, phillyStreet;
    Ref<objects::PhillyTrain> phillyTrain;
    int curLight = -1; // in the list of colours

    // Only for songs with the event.
    Ref<FlxSprite> blammedLightsBlack;
    Ref<objects::PhillyGlowGradient> phillyGlowGradient;
    Ref<GroupFor<objects::PhillyGlowParticle>> phillyGlowParticles;
    Ref<::objects::BGSprite> phillyWindowEvent;
    int curLightEvent = -1;

private:
    int nextColor(int& light);
    void switchGlow(bool on);
    void showGlow(bool shown);
    void glowInNextColor();
    void stopGlow();
    void burst();
};

} // namespace states::stages
