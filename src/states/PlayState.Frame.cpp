/*
 * Runs a song frame by frame. update steers the camera, tells the scripts, answers the pause and
 * debug keys, advances the clock, eases the zoom, checks for death, and then spawns and moves
 * notes. Health changes go through set_health, which redraws the bar and icons, while doDeathCheck
 * judges the stored value later in the frame. The paused flag ties the substate methods together:
 * openSubState freezes tracks, timers and tweens if it is set, and closeSubState undoes that.
 */
#include "states/PlayState.hpp"

#include "backend/BaseStage.hpp"
#include "backend/ClientPrefs.hpp"
#include "backend/Controls.hpp"
#include "backend/CustomFadeTransition.hpp"
#include "backend/DiscordClient.hpp"
#include "core/Trace.hpp"
#include "engine/text/FlxText.hpp"
#include "engine/values/FlxStringUtil.hpp"
#include "objects/Bar.hpp"
#include "objects/Character.hpp"
#include "objects/HealthIcon.hpp"
#include "objects/Note.hpp"
#include "objects/StrumNote.hpp"
#include "substates/GameOverSubstate.hpp"
#include "vexillua/LuaUtils.hpp"

#include <cmath>
#include <numbers>

namespace states {

using backend::ClientPrefs, backend::Conductor, objects::Note, vexillua::LuaUtils;

void PlayState::update(double elapsed) {
    followSingers(elapsed);
    callOnScripts("onUpdate", {elapsed});
    MusicBeatState::update(elapsed);
    setOnScripts("curDecStep", curDecStep);
    setOnScripts("curDecBeat", curDecBeat);

    if (botplayTxt && botplayTxt->visible) {
        // botplaySine counts degrees, 180 a second. At 90 the sine is 1 and the text has alpha 0,
        // and at 180 it is back at alpha 1.
        botplaySine += 180 * elapsed;
        botplayTxt->set_alpha(1 - std::sin(std::numbers::pi * botplaySine / 180));
    }
    answerKeys();
    // The upper bound is a dynamic value, so it is tested for being a number first. Without one,
    // health has no ceiling here.
    if (const Value most = healthBar->bounds->get("max"); most.isNumber() && health > most.asNumber())
        set_health(most.asNumber());
    updateIconsScale(elapsed);
    updateIconsPosition();

    // The clock moves before the test for startSong, so a countdown that reaches 0 in this frame
    // also starts the song in this frame.
    if (startedCountdown && !paused) moveClock(FlxG::elapsed);
    if (startingSong) {
        // Until the countdown starts the position is pinned: with a crochet of 500 it stays at
        // -2500.
        if (!startedCountdown) Conductor::songPosition = -Conductor::crochet * 5;
        else if (Conductor::songPosition >= 0 && !isLeaving()) startSong();
    } else if (!paused && updateTime) showTime();
    if (camZooming) {
        // This is the share of the extra zoom that remains after the frame. With 0.016 seconds,
        // decay 1 and rate 1 it is exp(-0.05), about 0.951, so a zoom of 1.2 over a default of 1.0
        // becomes about 1.19. The exponential makes two short frames ease as far as one long one.
        const double left = std::exp(-elapsed * 3.125 * camZoomingDecay * playbackRate);
        FlxG::get_camera()->set_zoom(std::lerp(defaultCamZoom, FlxG::get_camera()->zoom, left));
        camHUD->set_zoom(std::lerp(1.0, camHUD->zoom, left));
    }
    if (!ClientPrefs::data->noReset && get_controls()->get_RESET() && canReset && !inCutscene && startedCountdown &&
        !endingSong) {
        // The key merely empties the health. The death itself comes from doDeathCheck below, so in
        // practice mode the song goes on.
        set_health(0);
        trace("RESET = True");
    }
    doDeathCheck();
    endSilentSong();

    spawnNotes();
    // Event notes are checked during a cutscene too, while the notes themselves stand still.
    if (generatedMusic) {
        if (!inCutscene) moveNotes();
        checkEventNote();
    }
    setOnScripts("cameraX", camFollow->x);
    setOnScripts("cameraY", camFollow->y);
    setOnScripts("botPlay", cpuControlled);
    callOnScripts("onUpdatePost", {elapsed});
}

// Sets how fast the camera follows and measures how long boyfriend has been idle. In a cutscene, a
// pause or a frozen camera the lerp is 0 and the idle time is neither raised nor reset.
void PlayState::followSingers(double elapsed) {
    const auto camera = FlxG::get_camera();
    if (inCutscene || paused || freezeCamera) {
        camera->set_followLerp(0);
        return;
    }
    camera->set_followLerp(cameraSpeed * 2.4 * playbackRate);
    const bool idle = !startingSong && !endingSong && boyfriend->getAnimationName().starts_with("idle");
    // Any animation not starting with "idle" puts the time back to 0, but boyfriendIdled, once set
    // below, stays set.
    boyfriendIdleTime = idle ? boyfriendIdleTime + elapsed : 0;
    if (boyfriendIdleTime >= 0.15) boyfriendIdled = true;
}

void PlayState::answerKeys() {
    if (isLeaving() || isDead) return;
    const auto controls = get_controls();
    // In controller mode a lost gamepad counts as a press of the pause key.
    const bool padGone = controls->controllerMode && FlxG::gamepads->lost;
    // The scripts are asked last, so onPause is called just when the other conditions hold, and
    // Function_Stop then keeps the menu shut.
    if ((controls->get_PAUSE() || padGone) && startedCountdown && canPause && !vexilDialogue &&
        callOnScripts("onPause", List<Value>(Null()), true) != LuaUtils::Function_Stop)
        openPauseMenu();
    if (endingSong || inCutscene || !allowDebugKeys) return;
    if (controls->justPressed("debug_1")) openChartEditor();
    else if (controls->justPressed("debug_2")) openCharacterEditor();
}

void PlayState::showTime() {
    const double now = std::max(0.0, Conductor::songPosition - ClientPrefs::data->noteOffset);
    // Worked out before the return below, so the percentage also moves when the text shows the
    // song's name. At 65000 of 125000 with no offset it is 0.52, and the text reads 1:05 elapsed
    // or 1:00 left.
    songPercent = songLength > 0 ? now / songLength : 0;
    const std::string& kind = ClientPrefs::data->timeBarType;
    if (kind == "Song Name") return;
    const double shown = kind == "Time Elapsed" ? now : songLength - now;
    timeTxt->set_text(FlxStringUtil::formatTime(std::max(0.0, std::floor(shown / 1000)), false));
}

// Returns true when this call opened the game over screen. skipHealthCheck counts just together
// with instakillOnMiss; otherwise health must be 0 or less.
bool PlayState::doDeathCheck(bool skipHealthCheck) {
    const bool dies = (skipHealthCheck && instakillOnMiss) || health <= 0;
    if (!dies || practiceMode || isDead || isLeaving()) return false;
    // isLeaving is asked a second time because the onGameOver hook may itself have begun to leave
    // the song.
    if (callOnScripts("onGameOver", List<Value>(Null()), true) == LuaUtils::Function_Stop || isLeaving()) return false;

    FlxG::animationTimeScale = 1;
    boyfriend->stunned = true;
    ++deathCounter;
    // Must be set before openSubState, which pauses the tracks and freezes time just when it finds
    // this flag.
    paused = true;
    tracks().stop();
    persistentUpdate = persistentDraw = false;
    // Timers and tweens go before the new screen opens, so none left from the song can fire behind
    // it.
    FlxTimer::globalManager->clear();
    FlxTween::globalManager->clear();
    modchartTimers.clear();
    modchartTweens.clear();
    openSubState(make<substates::GameOverSubstate>());
    if (autoUpdateRPC)
        backend::DiscordClient::changePresence("Game Over - " + detailsText, songAndDifficulty(),
                                               iconP2->getCharacter());
    return isDead = true;
}

// The health may lie outside of the bar: the next frame cuts what is above, and nothing below is harmless.
double PlayState::set_health(double value) {
    // Stored uncut and before the early return, so the value holds even when there is no bar to
    // draw. valueFunction is called after this.
    health = value;
    if (!iconsAnimations || !healthBar || !healthBar->enabled || !healthBar->valueFunction) return health;
    const auto bound = [&](const char* end, double otherwise) { return healthBar->bounds->get(end).or_(otherwise); };
    const double least = bound("min", -INFINITY), most = bound("max", INFINITY);
    const double shown = std::min(std::max(healthBar->valueFunction().to<double>(), least), most);
    // With bounds 0 and 2, a shown value of 0.3 gives 15 percent, which puts iconP1 on frame 1.
    // Equal bounds give 0 instead of a division by zero.
    healthBar->set_percent(most > least ? (shown - least) / (most - least) * 100 : 0);
    const auto show = [](const Ref<objects::HealthIcon>& icon, bool losing) {
        if (icon && icon->animation->curAnim) icon->animation->curAnim->set_curFrame(losing);
    };
    show(iconP1, healthBar->percent < 20);
    show(iconP2, healthBar->percent > 80);
    return health;
}

void PlayState::moveNotes() {
    // Input is judged before the notes move, so a press meets them where the last frame left them.
    if (cpuControlled) playerDance();
    else keysCheck();
    eachNote([this](const Ref<Note>& note) {
        if (startedCountdown) moveNote(note);
        else note->canBeHit = note->wasGoodHit = false;
    });
}

void PlayState::openSubState(const Ref<FlxSubState>& dialog) {
    // The stages hear of the dialog before it opens. Without paused set, the music and timers run
    // on beneath it.
    stagesFunc([&](const Ref<backend::BaseStage>& stage) { stage->openSubState(dialog); });
    if (paused) {
        tracks().pause();
        freezeTime(true);
    }
    MusicBeatState::openSubState(dialog);
}

void PlayState::closeSubState() {
    // Asked before the base class closes the substate, while it can still be looked at.
    const bool isWipe = bool((*subState).as<backend::CustomFadeTransition>());
    MusicBeatState::closeSubState();
    stagesFunc([](const Ref<backend::BaseStage>& stage) { stage->closeSubState(); });
    if (!paused) return;
    // Behind the wipe that leaves the song it must not be heard again.
    if (FlxG::sound->music && !startingSong && !isWipe) resyncVocals();
    freezeTime(false);
    paused = false;
    // The exchange also empties updatedBeforePause, so a later close does not restore the same
    // value twice.
    if (updatedBeforePause) persistentUpdate = *std::exchange(updatedBeforePause, {});
    callOnScripts("onResume");
    resetRPC(startTimer && startTimer->finished);
}

template <class T> static void freeze(TimedManager& all, bool frozen) {
    all.forEach([frozen](const Ref<T>& timed) {
        // Finished timers and tweens are skipped, or thawing would make them active again.
        if (!timed->finished) timed->active = !frozen;
    });
}

void PlayState::freezeTime(bool frozen) {
    freeze<FlxTimer>(*FlxTimer::globalManager, frozen);
    freeze<FlxTween>(*FlxTween::globalManager, frozen);
}

} // namespace states
