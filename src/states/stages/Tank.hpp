#pragma once

#include "backend/BaseStage.hpp"
#include "objects/BGSprite.hpp"
#include "states/stages/objects/BackgroundTank.hpp"
#include "states/stages/objects/TankmenBG.hpp"

class FlxAnimate;
class FlxSound;

namespace cutscenes {
class CutsceneHandler;
}

namespace states::stages {

// A parade ground with its band, and the captain's speeches before the songs of his week (in Tank.Scenes.cpp).
class Tank : public backend::BaseStage {
public:
    Tank();
    ~Tank() override;

    void create() override;
    void createPost() override;
    void countdownTick(backend::Countdown tick, int number) override;
    void beatHit() override { everyoneDance(); }
    Ref<Sound> lastWords() override;
    void everyoneDance();

    void prepareCutscene();
    void ughIntro();
    void gunsIntro();
    void stressIntro();
    void zoomBack();

    Ref<::objects::BGSprite> tankWatchtower; // none in low quality
    Ref<objects::BackgroundTank> tankGround;
    Ref<GroupFor<objects::TankmenBG>> tankmanRun;
    Ref<GroupFor<::objects::BGSprite>> foregroundSprites;
    Ref<cutscenes::CutsceneHandler> cutsceneHandler;
    Ref<FlxAnimate> tankman, pico;
    Ref<FlxSprite> boyfriendCutscene;
    int dualWieldAnimPlayed = 0; // for scripts

private:
    void addScenery(bool detailed);
    void addBandsmen();

    // Of the scenes.
    void endCutscene();
    void lookAt(const FlxObject& who, double x, double y);
    void addFriends();
    void threaten();
    void rescue();
    void celebrate();
    void takeOver();
    void playThen(const char* animation, void (Tank::*next)()); // pico's
    void gasp();
};

} // namespace states::stages
