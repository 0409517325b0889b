/*
 * Builds a battlefield in layers from the sky to the heads in front, makes them dance on the beat
 * and chooses the intro for each song in story mode. create makes the scenery along with two
 * groups that are completed later: createPost puts the front row on top and, where the girlfriend
 * is "pico-speaker", fills the runners from her notes. Low quality leaves out the tower, the
 * runners and part of the layers, so code that uses the tower tests for it.
 */
#include "states/stages/Tank.hpp"

#include "backend/ClientPrefs.hpp"
#include "backend/Paths.hpp"
#include "cutscenes/CutsceneHandler.hpp"
#include "engine/FlxG.hpp"
#include "engine/animation/FlxAnimate.hpp"
#include "engine/objects/FlxSpriteGroup.hpp"
#include "objects/Character.hpp"

namespace states::stages {

// The header only declares some of the classes its references point to. They are complete here, so
// this is where the references can be built and released.
Tank::Tank() = default;
Tank::~Tank() = default;

void Tank::create() {
    addScenery(!backend::ClientPrefs::data->lowQuality);
    setDefaultGF(get_songName() == "stress" ? "pico-speaker" : "gf-tankmen");
    if (!get_isStoryMode() || get_seenCutscene()) return;
    constexpr std::pair<std::string_view, void (Tank::*)()> intros[] = {
        {"ugh", &Tank::ughIntro}, {"guns", &Tank::gunsIntro}, {"stress", &Tank::stressIntro}};
    // A song that isn't in the table gets no callback and starts as usual.
    for (const auto& [song, intro] : intros)
        if (get_songName() == song) setStartCallback([self = Ref(this), intro] { (self.get()->*intro)(); });
}

void Tank::addScenery(bool detailed) {
    const auto random = FlxG::random;
    addBackdrop("tankSky", -400, -400, 0, 0);
    if (detailed) {
        const int x = random->int_(-700, -100), y = random->int_(-20, 20);
        const auto clouds = addBackdrop("tankClouds", x, y, 0.1, 0.1);
        // Velocity moves a sprite only while it is active, so the clouds would hang still without
        // this.
        clouds->active = true;
        clouds->velocity->set_x(random->float_(5, 15));
        addBackdrop("tankMountains", -300, -20, 0.2, 0.2, 1.2);
        addBackdrop("tankBuildings", -200, 0, 0.3, 0.3, 1.1);
    }
    addBackdrop("tankRuins", -200, 0, 0.35, 0.35, 1.1);
    if (detailed) {
        addProp("smokeLeft", -200, -100, 0.4, 0.4, 1, {"SmokeBlurLeft"}, true);
        addProp("smokeRight", 1100, -100, 0.4, 0.4, 1, {"SmokeRight"}, true);
        tankWatchtower = addProp("tankWatchtower", 100, 50, 0.5, 0.5, 1, {"watchtower gradient color"});
    }
    // The tank and the runners go in before the ground picture, so the ground covers their lower
    // parts.
    add(tankGround = make<objects::BackgroundTank>());
    add(tankmanRun = make<GroupFor<objects::TankmenBG>>());
    addBackdrop("tankGround", -420, -150, 1, 1, 1.15);

    // Low quality keeps the three entries whose last field is false: tank0, tank2 and tank5.
    constexpr struct {
        const char* image;
        double x, y, scrollX, scrollY;
        const char* frames;
        bool detail;
    } heads[] = {{"tank0", -500, 650, 1.7, 1.5, "fg", false},        {"tank1", -300, 750, 2, 0.2, "fg", true},
                 {"tank2", 450, 940, 1.5, 1.5, "foreground", false}, {"tank4", 1300, 900, 1.5, 1.5, "fg", true},
                 {"tank5", 1620, 700, 1.5, 1.5, "fg", false},        {"tank3", 1300, 1200, 3.5, 2.5, "fg", true}};
    // Filled here but not added to the stage until createPost, so that it lies over what has been
    // added by then.
    foregroundSprites = make<GroupFor<::objects::BGSprite>>();
    for (const auto& each : heads)
        if (detailed || !each.detail)
            foregroundSprites->add(make<::objects::BGSprite>(each.image, each.x, each.y, each.scrollX, each.scrollY,
                                                             List<std::string>{each.frames}));
}

void Tank::createPost() {
    add(foregroundSprites);
    if (backend::ClientPrefs::data->lowQuality) return;
    // Members that aren't characters give null and are skipped. The first match returns, so the
    // runners are made once at most.
    for (const auto& member : get_gfGroup()->members)
        if (const auto girl = member.as<::objects::Character>(); girl && girl->curCharacter == "pico-speaker")
            return addBandsmen();
}

// One for every sixth shot or so. Those who were never needed stay out of sight.
void Tank::addBandsmen() {
    const auto first = make<objects::TankmenBG>(20, 500, true);
    first->resetShit(20, 1500, true);
    first->strumTime = 10;
    first->visible = false;
    tankmanRun->add(first);
    for (const Value& shot : objects::TankmenBG::animationNotes) {
        // Each shot has a 16 percent chance, so 100 shots give about 16 men.
        if (!FlxG::random->bool_(16)) continue;
        const auto man = make<objects::TankmenBG>();
        // A shot is a list with its time first and a number second, and the man keeps the time as
        // his strumTime.
        man->strumTime = shot.at(0).to<double>();
        const double y = 200 + FlxG::random->int_(50, 100);
        // The last argument is true for a second entry below 2: a shot of (1200, 1) gives true,
        // (1200, 3) false, and one with null there false. The height lies between 250 and 300.
        man->resetShit(500, y, !shot.at(1).isNull() && shot.at(1).to<double>() < 2);
        tankmanRun->add(man);
    }
}

void Tank::countdownTick(backend::Countdown, int number) {
    // Even numbers alone count, so 0, 2 and 4 dance while 1 and 3 don't.
    if (number % 2 == 0) everyoneDance();
}

Ref<Sound> Tank::lastWords() { return backend::Paths::soundRandom("zorvaGameover/zorvaGameover-", 1, 25); }

void Tank::everyoneDance() {
    // The tower is null in low quality, whereas the front row exists in both, if with fewer heads.
    if (tankWatchtower) tankWatchtower->dance();
    for (const auto& heads : foregroundSprites->items)
        if (heads) heads->dance();
}

STAGE("tank", Tank)

} // namespace states::stages

CLASS(states::stages::Tank, "states.stages.Tank", backend::BaseStage) {
    MEMBERS(tankWatchtower, tankGround, tankmanRun, foregroundSprites, cutsceneHandler, tankman, pico,
            boyfriendCutscene, dualWieldAnimPlayed, everyoneDance, prepareCutscene, ughIntro, gunsIntro, stressIntro,
            zoomBack);
}
