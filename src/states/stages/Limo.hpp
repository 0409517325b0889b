#pragma once

#include "backend/BaseStage.hpp"
#include "states/stages/objects/BackgroundDancer.hpp"

class FlxTimer;

namespace states::stages {

// What happens to the dancers on the other limousine.
enum class HenchmenKillState { WAIT, KILLING, SPEEDING_OFFSCREEN, SPEEDING, STOPPING };

// The roof of a moving limousine. Dolls dance on a second one, until an event drives them against a barrier.
class Limo : public backend::BaseStage {
public:
    void create() override;
    void createPost() override;
    void update(double elapsed) override;
    void beatHit() override;
    void openSubState(const Ref<FlxSubState>& dialog) override;
    void closeSubState() override;
    void onEvent(const backend::SongEvent& event) override;

    void killHenchmen();
    void resetLimoKill();
    void dancersParenting(); // puts them back on their limousine
    void fastCarDrive();
    void resetFastCar();

    Ref<::objects::BGSprite> fastCar; // races past now and then
    bool fastCarCanDrive = true;
    Ref<FlxTimer> carTimer; // until it may come again

    // Not there in low quality.
    Ref<GroupFor<objects::BackgroundDancer>> grpLimoDancers;
    Ref<GroupFor<::objects::BGSprite>> grpLimoParticles;
    Ref<::objects::BGSprite> bgLimo, limoMetalPole, limoLight, limoCorpse, limoCorpseTwo;
    HenchmenKillState limoKillingState = HenchmenKillState::WAIT;
    double dancersDiff = 320, limoSpeed = 0;

private:
    void makeDancers();
    void sweep(double elapsed);
    void hit(int index, const objects::BackgroundDancer& dancer);
    void burst(const objects::BackgroundDancer& dancer, const std::string& variant);
    void clearParticles();
};

} // namespace states::stages
