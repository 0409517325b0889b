/*
 * Plays a haunted house where lightning strikes at random beats: thunder, a lit backdrop,
 * frightened characters, and a camera jolt and flash if the settings allow them. beatHit decides
 * when a strike may come, and lightningStrikeShit then draws the length of the next quiet spell.
 * In story mode the song "monster" first gets a cutscene of its own, which starts the countdown
 * when its white sheet has faded.
 */
#include "states/stages/Spooky.hpp"

#include "backend/ClientPrefs.hpp"
#include "backend/Paths.hpp"
#include "engine/FlxG.hpp"
#include "engine/time/FlxTween.hpp"
#include "engine/values/FlxColor.hpp"
#include "objects/Character.hpp"

namespace states::stages {

using backend::ClientPrefs;
using backend::Paths;

namespace {
constexpr const char* strike = "halloweem bg lightning strike";

void thunder() { FlxG::sound->play(Paths::soundRandom("thunder_", 1, 2)); }
} // namespace

void Spooky::create() {
    halloweenBG = ClientPrefs::data->lowQuality
                      ? addBackdrop("halloween_bg_low", -200, -100)
                      : addBackdrop("halloween_bg", -200, -100, 1, 1, 1, {"halloweem bg0", strike});
    // thunder picks one of these two, so both are asked for before the first strike.
    for (const char* sound : {"thunder_1", "thunder_2"}) Paths::sound(sound);
    if (get_isStoryMode() && !get_seenCutscene() && get_songName() == "monster")
        setStartCallback([self = Ref(this)] { self->monsterCutscene(); });
}

void Spooky::createPost() {
    halloweenWhite = addSheet(FlxColor::WHITE);
    // The sheet stays in place for the whole song; with additive blending and an alpha of 0 it
    // adds no light until flash raises it.
    halloweenWhite->set_alpha(0);
    halloweenWhite->set_blend(BlendMode::ADD);
}

void Spooky::beatHit() {
    // One beat in ten passes the roll, and the quiet spell must be over as well. After a strike at
    // beat 40 with an offset of 12, the next can come at beat 53 at the earliest; at the song's
    // start, that is beat 9.
    if (FlxG::random->bool_(10) && curBeat > lightningStrikeBeat + lightningOffset) lightningStrikeShit();
}

void Spooky::lightningStrikeShit() {
    thunder();
    // The low quality backdrop was loaded without this animation.
    if (!ClientPrefs::data->lowQuality) halloweenBG->animation->play(strike);
    lightningStrikeBeat = curBeat;
    lightningOffset = FlxG::random->int_(8, 24);
    // A character may be absent or have no "scared" pose, and is then passed over.
    for (const auto& witness : {get_boyfriend(), get_dad(), get_gf()})
        if (witness && witness->animOffsets.has("scared")) witness->playAnim("scared", true);
    if (ClientPrefs::data->camZooms) shakeCameras();
    if (ClientPrefs::data->flashing) flash();
}

void Spooky::shakeCameras() {
    const auto scene = FlxG::get_camera(), hud = get_camHUD();
    scene->set_zoom(scene->zoom + 0.015);
    hud->set_zoom(hud->zoom + 0.03);
    // Two things pulling at the same zoom would fight, so the tweens run only when the song
    // doesn't do it.
    if (ofGame<bool>("camZooming")) return; // then the song brings them back
    FlxTween::tween(scene, {{"zoom", get_defaultCamZoom()}}, 0.5);
    FlxTween::tween(hud, {{"zoom", 1}}, 0.5);
}

void Spooky::flash() {
    halloweenWhite->set_alpha(0.4);
    // The rise from 0.4 to 0.5 is over after 0.075 seconds and the fall waits until 0.15, so the
    // two tweens never write the alpha at the same time.
    FlxTween::tween(halloweenWhite, {{"alpha", 0.5}}, 0.075);
    FlxTween::tween(halloweenWhite, {{"alpha", 0}}, 0.25, {.startDelay = 0.15});
}

void Spooky::monsterCutscene() {
    set_inCutscene(true);
    get_camHUD()->visible = false;
    const auto middle = get_dad()->getMidpoint();
    FlxG::get_camera()->focusOn(make<FlxPoint>(middle->x + 150, middle->y - 100));
    thunder();
    for (const auto& witness : {get_gf(), get_boyfriend()})
        if (witness) witness->playAnim("scared", true);

    const auto white = addSheet(FlxColor::WHITE);
    white->set_blend(BlendMode::ADD);
    // The sheet holds for 0.1 seconds and fades for 1, so the HUD and the countdown come back 1.1
    // seconds after the thunder.
    FlxTween::tween(white, {{"alpha", 0}}, 1, {.startDelay = 0.1, .onComplete = [self = Ref(this), white] {
                                                   self->remove(white);
                                                   white->destroy();
                                                   self->get_camHUD()->visible = true;
                                                   self->startCountdown();
                                               }});
}

STAGE("spooky", Spooky)

} // namespace states::stages

CLASS(states::stages::Spooky, "states.stages.Spooky", backend::BaseStage) {
    MEMBERS(halloweenBG, halloweenWhite, lightningStrikeBeat, lightningOffset, lightningStrikeShit, monsterCutscene);
}
