/*
 * Plays the story scenes before the three songs of the tank stage. Each intro calls
 * prepareCutscene first, which makes the handler and the speaking captain that the rest relies on,
 * and then hangs sounds, poses and camera moves on the handler's clock. In the longest scene,
 * pico's animations also start one another through playThen, apart from that clock. Whichever
 * scene ran, the handler's finish callback leads to endCutscene, which shows the characters and
 * HUD again and starts the countdown.
 */
#include "states/stages/Tank.hpp"
#include "backend/ClientPrefs.hpp"
#include "backend/Conductor.hpp"
#include "backend/Paths.hpp"
#include "cutscenes/CutsceneHandler.hpp"
#include "engine/FlxG.hpp"
#include "engine/animation/FlxAnimate.hpp"
#include "engine/objects/FlxSpriteGroup.hpp"
#include "engine/time/FlxTween.hpp"
#include "objects/Character.hpp"
#include "states/PlayState.hpp"

namespace states::stages {

using backend::Paths;
using ::objects::Character;

namespace {
constexpr double hidden = 0.00001; // so that its picture is there when it shows again

// The second is the first times 1.2.
constexpr double close = 1.08, closer = 1.296;

void zoomTo(double zoom, double seconds, const Function& ease = FlxEase::quadInOut, double delay = 0) {
    FlxTween::tween(FlxG::get_camera(), {{"zoom", zoom}}, seconds, {.ease = ease, .startDelay = delay});
}

// Jumping to the last frame of idle leaves the character in a resting pose without movement.
void standStill(Character& who) {
    who.playAnim("idle", true);
    who.finishAnimation();
}

Ref<FlxAnimate> figure(const std::string& folder, double x, double y) {
    const auto made = make<FlxAnimate>(x, y);
    made->showPivot = false;
    made->antialiasing = backend::ClientPrefs::data->antialiasing;
    // An atlas that fails to load leaves a warning and a figure without its pictures, so the scene
    // can still run through.
    try {
        Paths::loadAnimateAtlas(made, folder);
    } catch (const Error& error) { FlxG::log->warn("Could not load atlas " + folder + ": " + error.message, true); }
    return made;
}
} // namespace

// The captain speaks where his singing self stands. The songs' screen isn't told of the scene, so that its camera goes
// on following.
void Tank::prepareCutscene() {
    cutsceneHandler = make<cutscenes::CutsceneHandler>();
    get_dadGroup()->set_alpha(hidden);
    get_camHUD()->visible = false;
    const auto captain = get_dad();
    tankman = figure("cutscenes/tankman", captain->x + 419, captain->y + 225);
    constexpr std::pair<const char*, const char*> speeches[] = {{"wellWell", "TANK TALK 1 P1"},
                                                                {"killYou", "TANK TALK 1 P2"},
                                                                {"tightBars", "TANK TALK 2"},
                                                                {"godEffingDamnIt", "TANK TALK 3 P1 UNCUT"},
                                                                {"lookWhoItIs", "TANK TALK 3 P2 UNCUT"}};
    // All three songs' speeches are registered here, and each intro plays its own. They don't
    // loop, so the captain stops at the end of a speech.
    for (const auto& [name, symbol] : speeches) tankman->anim->addBySymbol(name, symbol, 24, false);
    addBehindDad(tankman);
    cutsceneHandler->push(tankman);
    cutsceneHandler->finishCallback = [self = Ref(this)] { self->endCutscene(); };
    lookAt(*captain, 280, 170);
}

void Tank::endCutscene() {
    // The crochet is one beat in milliseconds, so this is four and a half beats: at 120 beats a
    // minute, 0.5 × 4.5 = 2.25 seconds.
    const double seconds = backend::Conductor::crochet / 1000 * 4.5;
    if (FlxG::sound->music) FlxG::sound->music->fadeOut(seconds);
    zoomTo(get_defaultCamZoom(), seconds);
    startCountdown();
    // Scenes hide different groups, one of them all three, so all are shown again whatever was
    // played.
    for (const auto& group : {get_dadGroup(), get_gfGroup(), get_boyfriendGroup()}) group->set_alpha(1);
    get_camHUD()->visible = true;
    // The scenes leave callbacks on the player and the girlfriend. If they stayed, the end of an
    // animation during the song would still force a pose from the scene.
    get_boyfriend()->animation->finishCallback = nullptr;
    if (const auto gf = get_gf()) {
        gf->animation->finishCallback = nullptr;
        gf->dance();
    }
}

void Tank::ughIntro() {
    prepareCutscene();
    cutsceneHandler->endTime = 12;
    cutsceneHandler->music = "DISTORTO";
    // The sounds are loaded before the clock runs, so that the timers below have only to play
    // them.
    const auto greeting = FlxG::sound->load(Paths::sound("wellWellWell"));
    const auto threat = FlxG::sound->load(Paths::sound("killYou")), answer = FlxG::sound->load(Paths::sound("bfBeep"));
    tankman->anim->play("wellWell", true);
    FlxG::get_camera()->set_zoom(FlxG::get_camera()->zoom * 1.2);

    // Moves relative to where the eye is, so 1 and -1 cancel out: from (500, 300) it goes to
    // (1250, 400) and back. A turn one way needs its opposite for the captain to be in view again.
    const auto turn = [eye = get_camFollow()](int towardsPlayer) {
        eye->setPosition(eye->x + towardsPlayer * 750, eye->y + towardsPlayer * 100);
    };
    cutsceneHandler->timer(0.1, [greeting] { greeting->play(true); });
    cutsceneHandler->timer(3, [turn] { turn(1); });
    cutsceneHandler->timer(4.5, [player = get_boyfriend(), answer] {
        player->pose("singUP");
        answer->play(true);
    });
    cutsceneHandler->timer(6, [turn, captain = tankman, threat] {
        turn(-1);
        captain->anim->play("killYou", true);
        threat->play(true);
    });
}

void Tank::gunsIntro() {
    prepareCutscene();
    cutsceneHandler->endTime = 11.5;
    cutsceneHandler->music = "DISTORTO";
    const auto speech = FlxG::sound->load(Paths::sound("tankSong2"));
    tankman->anim->play("tightBars", true);
    get_boyfriend()->finishAnimation();

    cutsceneHandler->onStart = [self = Ref(this), speech] {
        const double zoom = self->get_defaultCamZoom() * 1.2;
        speech->play(true);
        // Each tween's delay is the moment the one before it ends. With a default zoom of 0.9, the
        // camera reaches 1.08 after 4 seconds, 1.296 at 4.5 and 1.08 again at 5.5.
        zoomTo(zoom, 4);
        zoomTo(zoom * 1.2, 0.5, FlxEase::quadInOut, 4);
        zoomTo(zoom, 1, FlxEase::quadInOut, 4.5);
    };
    // There may be no girlfriend, and the callback is kept in her own animation; the weak
    // reference serves both cases.
    cutsceneHandler->timer(4, [girl = Weak(get_gf().get())] {
        const auto sob = [girl] {
            if (girl) girl->playAnim("sad", true);
        };
        sob();
        // Starts the sobbing anew whenever it ends, until endCutscene takes the callback away.
        if (girl) girl->animation->finishCallback = sob;
    });
}

// The band surrounds the girlfriend's loudspeaker until the courier drops in and takes her place on it.
void Tank::stressIntro() {
    prepareCutscene();
    cutsceneHandler->endTime = 35.5;
    // The opponent's group is already hidden by prepareCutscene; figures from addFriends stand in
    // for these two.
    for (const auto& group : {get_gfGroup(), get_boyfriendGroup()}) group->set_alpha(hidden);
    lookAt(*get_dad(), 400, 170);
    zoomTo(close, 1);
    for (const auto& heads : foregroundSprites->items)
        if (heads) heads->set_y(heads->y + 100);
    addFriends();
    const auto sound = FlxG::sound->load(Paths::sound("stressCutscene"));
    tankman->anim->play("godEffingDamnIt", true);

    const auto self = Ref(this);
    cutsceneHandler->onStart = [sound] { sound->play(true); };
    // The times are fitted to the tweens. The zoom begun in threaten takes 2.25 seconds and ends
    // at 17.45, just before zoomBack sets its own value at 17.5; were it longer, it would
    // overwrite that value. The one in gasp is over at 31.45, well before 32.2.
    cutsceneHandler->timer(15.2, [self] { self->threaten(); });
    cutsceneHandler->timer(17.5, [self] { self->zoomBack(); });
    cutsceneHandler->timer(19.5, [self] { self->tankman->anim->play("lookWhoItIs", true); });
    cutsceneHandler->timer(20, [self] { self->lookAt(*self->get_dad(), 500, 170); });
    cutsceneHandler->timer(31.2, [self] { self->gasp(); });
    cutsceneHandler->timer(32.2, [self] { self->zoomBack(); });
}

void Tank::addFriends() {
    // Without a girlfriend, the group's own position serves as the anchor.
    const Ref<FlxSprite> girl = get_gf() ? Ref<FlxSprite>(get_gf()) : get_gfGroup();
    pico = figure("cutscenes/picoAppears", girl->x + 150, girl->y + 450);
    pico->anim->addBySymbol("dance", "GF Dancing at Gunpoint", 24);
    // This and the next two don't loop: playThen waits for their end, and a looping one would
    // never hand over.
    pico->anim->addBySymbol("dieBitch", "GF Time to Die sequence", 24, false);
    pico->anim->addBySymbol("picoAppears", "Pico Saves them sequence", 24, false);
    pico->anim->addBySymbol("picoEnd", "Pico Dual Wield on Speaker idle", 24, false);
    pico->anim->play("dance", true);
    addBehindGF(pico);
    cutsceneHandler->push(pico);

    const auto player = get_boyfriend();
    boyfriendCutscene = make<FlxSprite>(player->x + 5, player->y + 20);
    boyfriendCutscene->antialiasing = backend::ClientPrefs::data->antialiasing;
    boyfriendCutscene->set_frames(Paths::getSparrowAtlas("characters/BOYFRIEND"));
    boyfriendCutscene->animation->addByPrefix("idle", "BF idle dance", 24, false);
    boyfriendCutscene->animation->play("idle", true);
    boyfriendCutscene->animation->finish();
    addBehindBF(boyfriendCutscene);
    cutsceneHandler->push(boyfriendCutscene);
}

void Tank::threaten() {
    FlxTween::tween(get_camFollow(), {{"x", 650}, {"y", 300}}, 1, {.ease = FlxEase::sineOut});
    zoomTo(closer, 2.25);
    playThen("dieBitch", &Tank::rescue);
}

void Tank::rescue() {
    // This is the middle of a chain: threaten plays "dieBitch", its end calls rescue, the end of
    // "picoAppears" calls celebrate, and the end of "picoEnd" calls takeOver.
    playThen("picoAppears", &Tank::celebrate);
    get_boyfriendGroup()->set_alpha(1);
    boyfriendCutscene->visible = false;
    const auto player = get_boyfriend();
    player->playAnim("bfCatch", true);
    player->animation->finishCallback = [player = Weak(player)](const std::string& finished) {
        // standStill itself brings idle to its end, so without this test the callback could set
        // itself off again and again.
        if (finished != "idle") standStill(*player.get());
    };
}

void Tank::celebrate() { playThen("picoEnd", &Tank::takeOver); }

void Tank::takeOver() {
    get_gfGroup()->set_alpha(1);
    pico->visible = false;
    // Ends the chain, as no animation is to follow.
    pico->anim->onComplete = nullptr;
}

void Tank::playThen(const char* animation, void (Tank::*next)()) {
    pico->anim->play(animation, true);
    // pico belongs to the stage and holds this callback, so a strong reference back would keep
    // both alive. If the stage is gone by then, the step is dropped.
    pico->anim->onComplete = [self = Weak(this), next] {
        if (const auto stage = self.get()) (stage.get()->*next)();
    };
}

void Tank::gasp() {
    const auto player = get_boyfriend();
    player->playAnim("singUPmiss", true);
    player->animation->finishCallback = [player = Weak(player)](const std::string& finished) {
        // Here just the gasp leads to the resting pose, so the idle it brings about passes without
        // effect.
        if (finished == "singUPmiss") standStill(*player.get());
    };
    lookAt(*player, 280, 200);
    // The target has to be moved first, as the camera jumps to wherever it is now.
    FlxG::get_camera()->snapToTarget();
    PlayState::instance->cameraSpeed = 12;
    zoomTo(closer, 0.25, FlxEase::elasticOut);
}

// Ends both close-ups, at 17.5 and 32.2 seconds, with a hard cut: target, position and zoom change
// at once. It also undoes the camera speed of 12 that gasp sets, which would otherwise last into
// the song.
void Tank::zoomBack() {
    get_camFollow()->setPosition(630, 425);
    FlxG::get_camera()->snapToTarget();
    FlxG::get_camera()->set_zoom(0.8);
    PlayState::instance->cameraSpeed = 1;
}

void Tank::lookAt(const FlxObject& who, double x, double y) { get_camFollow()->setPosition(who.x + x, who.y + y); }

} // namespace states::stages
