/*
 * Runs a song from countdown to exit. startCountdown sets the clock below zero or to a chosen time
 * and lets a timer call countDown; startSong then starts the tracks and gives the clock the same
 * position. finishSong silences the music and, after the note offset, calls endCallback, normally
 * endSong, which charges for open notes, checks achievements, asks the scripts and leaves through
 * leaveSong. Dialogues can come before, within or after the song and lead back into startCountdown
 * or endSong. The flags startedCountdown, startingSong, endingSong and transitioning tell the
 * repeatable calls which stage the song has reached.
 */
#include "states/PlayState.hpp"

#include "backend/Achievements.hpp"
#include "backend/BaseStage.hpp"
#include "backend/ClientPrefs.hpp"
#include "backend/Difficulty.hpp"
#include "backend/DiscordClient.hpp"
#include "backend/Highscore.hpp"
#include "backend/Paths.hpp"
#include "backend/Song.hpp"
#include "core/TextTools.hpp"
#include "core/Trace.hpp"
#include "cutscenes/DialogueBoxVexil.hpp"
#include "engine/FlxG.hpp"
#include "engine/text/FlxText.hpp"
#include "engine/time/FlxTimer.hpp"
#include "engine/time/FlxTween.hpp"
#include "engine/values/FlxColor.hpp"
#include "objects/Bar.hpp"
#include "objects/Character.hpp"
#include "objects/HealthIcon.hpp"
#include "objects/Note.hpp"
#include "objects/StrumNote.hpp"
#include "states/LoadingState.hpp"
#include "states/StoryMenuState.hpp"
#include "vexillua/LuaUtils.hpp"

#include <cmath>

namespace states {

using backend::ClientPrefs;
using backend::Conductor;
using backend::Countdown;
using backend::DiscordClient;
using backend::Paths;
using vexillua::LuaUtils;

namespace {
// Other interfaces build their paths from the name: "abc" gives "abcUI/ready", "abcUI/set" and
// "abcUI/go".
List<std::string> countdownImages() {
    const std::string& ui = PlayState::stageUI;
    if (ui == "normal") return {"ready", "set", "go"};
    if (ui == "pixel") return {"pixelUI/ready-pixel", "pixelUI/set-pixel", "pixelUI/date-pixel"};
    return {ui + "UI/ready", ui + "UI/set", ui + "UI/go"};
}

// Indexed by the tick: 0 has a sound but no picture, so the pictures above lie one place lower.
constexpr const char* countdownSounds[] = {"intro3", "intro2", "intro1", "introGo"};

bool isPractice() {
    return ClientPrefs::getGameplaySetting("practice").to<bool>() ||
           ClientPrefs::getGameplaySetting("botplay").to<bool>();
}
} // namespace

void PlayState::cacheCountdown() {
    for (const std::string& image : countdownImages()) Paths::image(image);
    for (const char* sound : countdownSounds) Paths::sound(sound + introSoundsSuffix);
}

bool PlayState::startCountdown() {
    // A further call just tells the scripts again. Dialogues closing within the song rely on that,
    // as they call startCountdown too.
    if (startedCountdown) {
        callOnScripts("onStartCountdown");
        return false;
    }
    seenCutscene = true;
    inCutscene = false;
    // A script that stops it leaves startedCountdown false, so it can call again later, after its
    // own cutscene for example, and get the full countdown.
    if (callOnScripts("onStartCountdown", {}, true) == LuaUtils::Function_Stop) return true;

    // Has to be set before the strums are made, since showStrum reads it to choose between fading
    // in and showing at once.
    if (skipCountdown || startOnTime > 0) skipArrowStartTween = true;
    generateStaticArrows(0);
    generateStaticArrows(1);
    for (const auto& [side, strums] : {std::pair("Player", playerStrums), std::pair("Opponent", opponentStrums)})
        for (size_t lane = 0; lane < strums->items.size(); ++lane) {
            const std::string name = std::string("default") + side + "Strum";
            // Published under names such as "defaultPlayerStrumX0", with the positions the strums
            // have before any script moves them.
            setOnScripts(name + "X" + std::to_string(lane), *strums->items[lane]->x);
            setOnScripts(name + "Y" + std::to_string(lane), *strums->items[lane]->y);
        }

    startedCountdown = true;
    // Five beats ahead of the music: with a crochet of 500 the clock starts at -2500.
    Conductor::songPosition = -5 * Conductor::crochet;
    setOnScripts("startedCountdown", true);
    callOnScripts("onCountdownStarted");
    if (startOnTime > 0) {
        // Notes before the chosen time go first, as they would otherwise all be due at once. The
        // clock starts a little earlier than that time, at 9650 for 10000.
        clearNotesBefore(startOnTime);
        setSongTime(startOnTime - 350);
    } else if (skipCountdown) setSongTime(0);
    else {
        moveCameraSection();
        // The timer holds the screen weakly, so it can't keep it alive. The counter lives in the
        // function and runs from 0 to 4.
        const auto tick = [self = Weak(this), counter = 0](const Ref<FlxTimer>& timer) mutable {
            if (self) self->countDown(counter++, timer->get_loopsLeft());
        };
        // The rate shortens the real time per beat: a crochet of 500 at rate 2 gives 0.25 seconds.
        startTimer = make<FlxTimer>()->start(Conductor::crochet / 1000 / playbackRate, tick, 5);
        startTimer->active = !paused; // a script's dialog may hold the song already
    }
    return true;
}

void PlayState::countDown(int counter, int loopsLeft) {
    characterBopper(loopsLeft);
    const bool antialias = ClientPrefs::data->antialiasing && !get_isPixelStage();
    Ref<FlxSprite>* const sprites[] = {&countdownReady, &countdownSet, &countdownGo};
    // Ticks 1 to 3 bring a picture and 0 to 3 a sound; tick 4 does neither and goes to the
    // characters, stages and scripts alone.
    if (counter >= 1 && counter <= 3)
        *sprites[counter - 1] = createCountdownSprite(countdownImages()[size_t(counter - 1)], antialias);
    if (counter <= 3) FlxG::sound->play(Paths::sound(countdownSounds[counter] + introSoundsSuffix), 0.6);

    notes->forEachAlive([](const Ref<objects::Note>& note) {
        if (!note->mustPress && !ClientPrefs::data->opponentStrums) return;
        note->copyAlpha = false;
        note->set_alpha(note->multAlpha * (ClientPrefs::data->middleScroll && !note->mustPress ? 0.35 : 1));
    });
    const auto tick = Countdown(std::min(counter, 4));
    stagesFunc([&](const Ref<backend::BaseStage>& stage) { stage->countdownTick(tick, counter); });
    // Called one by one because the arguments differ. Unlike with callOnScripts, an answer from
    // Lua doesn't keep the hook from the others.
    callOnLuas("onCountdownTick", {counter});
    callOnHScript("onCountdownTick", {tick, counter});
}

Ref<FlxSprite> PlayState::createCountdownSprite(const std::string& image, bool antialias) {
    const auto sprite = make<FlxSprite>()->loadGraphic(Paths::image(image));
    sprite->cameras = {camHUD};
    sprite->scrollFactor->set();
    sprite->updateHitbox();
    if (get_isPixelStage()) sprite->setGraphicSize(int(sprite->width * daPixelZoom));
    sprite->screenCenter();
    sprite->antialiasing = antialias;
    // At the place of noteGroup, which moves up by one, so the picture lies just beneath the
    // notes.
    insert(members.indexOf(noteGroup), sprite);
    // The function holds both screen and sprite until the fade is over, and then takes the sprite
    // off the screen and destroys it.
    FlxTween::tween(sprite, {{"alpha", 0}}, Conductor::crochet / 1000,
                    {.ease = FlxEase::cubeInOut, .onComplete = [self = Ref(this), sprite] {
                         self->remove(sprite, true);
                         sprite->destroy();
                     }});
    return sprite;
}

void PlayState::showStrum(const Ref<objects::StrumNote>& strum, double alpha) {
    // The staggered fade is for freeplay: lane 0 starts after 0.5 seconds, lane 3 after 1.1.
    if (isStoryMode || skipArrowStartTween) return Playfield::showStrum(strum, alpha);
    strum->set_alpha(0);
    FlxTween::tween(strum, {{"alpha", alpha}}, 1,
                    {.ease = FlxEase::circOut, .startDelay = 0.5 + 0.2 * strum->noteData});
}

void PlayState::startSong() {
    startMusic([self = Weak(this)] {
        if (self) self->finishSong();
    });
    tracks().play();
    if (startOnTime > 0) setSongTime(startOnTime - 500);
    else Conductor::songPosition = 0; // reached within the frame; from here on notes and music go together
    startOnTime = 0;
    // The tracks have just been started above, so a song that is held already has to be paused
    // again.
    if (paused) tracks().pause();

    // No length means no music to end the song. A length found in another way lets endSilentSong
    // tell when it is over.
    if (songLength <= 0) {
        songLength = lengthWithoutMusic();
        addTextToDebug("The music of \"" + SONG.song() + "\" is missing", FlxColor::RED);
    }
    for (const Ref<FlxSprite>& part : {Ref<FlxSprite>(timeBar), Ref<FlxSprite>(timeTxt)})
        FlxTween::tween(part, {{"alpha", 1}}, 0.5, {.ease = FlxEase::circOut});
    // After the length is settled, because the presence shows it as the time left.
    if (autoUpdateRPC)
        DiscordClient::changePresence(detailsText, songAndDifficulty(), iconP2->getCharacter(), true, songLength);
    setOnScripts("songLength", songLength);
    callOnScripts("onSongStart");
}

// Before the song starts only the clock moves: the music slot still holds that of the menu.
void PlayState::setSongTime(double time) {
    time = std::max(time, 0.0);
    if (!startingSong) {
        tracks().set_pitch(playbackRate);
        tracks().set_time(time);
        tracks().play();
    }
    Conductor::songPosition = time;
    lastBeatHit = -1; // on the way back beats count again
    // Back to the song's own tempo first, then on to the one that holds at the new time, so a jump
    // back over a tempo change undoes it.
    Conductor::set_bpm(SONG.bpm());
    changeTempo(Conductor::tempoAt(time).bpm);
}

void PlayState::endSilentSong() {
    const bool isOver = generatedMusic && inst->get_length() <= 0 && !startingSong && !endingSong && !isLeaving() &&
                        Conductor::songPosition >= songLength;
    // Acts on the change from not over to over. Later calls, while finishTimer is still waiting,
    // don't finish the song again; a jump back arms it anew.
    if (!std::exchange(silentlyOver, isOver) && isOver) finishSong();
}

void PlayState::finishSong(bool ignoreNoteOffset) {
    updateTime = false;
    tracks().set_volume(0);
    backend::Tracks{vocals, opponentVocals}.pause();
    const int wait = ClientPrefs::data->noteOffset;
    // An offset of 250 delays the end by 0.25 seconds. Without one, or when told to ignore it, the
    // end comes within this call.
    if (wait <= 0 || ignoreNoteOffset) endCallback();
    else
        finishTimer = make<FlxTimer>()->start(wait / 1000.0, [self = Weak(this)] {
            if (self) self->endCallback();
        });
}

bool PlayState::endSong() {
    // Notes left open are charged before the end is settled, so skipping to the end can still be
    // lost. Before the song has started nothing is charged.
    if (!startingSong && chargeForNotesLeft() && doDeathCheck()) return false;
    timeBar->visible = timeTxt->visible = false;
    canPause = camZooming = inCutscene = updateTime = false;
    endingSong = true;
    deathCounter = 0;
    seenCutscene = false;
    checkForAchievement({backend::WeekData::getWeekFileName().value_or("") + "_nomiss", "ur_bad", "ur_good", "hype",
                         "two_keys", "toastie", "debugger"});
    // After a stop the screen stays with endingSong set, so startAndEnd will end the song again
    // rather than count down.
    if (callOnScripts("onEndSong", {}, true) == LuaUtils::Function_Stop || transitioning) return true;
    return leaveSong();
}

bool PlayState::chargeForNotesLeft() {
    // Notes within the last safe zone are spared, as the player may still have had time for them.
    const double end = songLength - Conductor::safeZoneOffset, before = health;
    for (const auto& list : {notes->items, unspawnNotes})
        for (const auto& note : list)
            if (note && note->strumTime < end && !note->wasGoodHit && !note->hitByOpponent)
                set_health(health - 0.05 * healthLoss);
    // Tells whether anything was lost: with a healthLoss of 1 four open notes cost 0.2, with 0
    // they cost nothing and no death check follows.
    return health < before;
}

bool PlayState::leaveSong() {
    // NaN must not reach the saved scores, so it counts as 0.
    const double rating = std::isnan(ratingPercent) ? 0 : ratingPercent;
    backend::Highscore::saveScore(SONG.song(), songScore, storyDifficulty, rating);
    set_playbackRate(1);
    // Before the story branch, so that a charting session leaves the week's playlist and totals
    // alone.
    if (chartingMode) {
        openChartEditor();
        return false;
    }
    if (isStoryMode) goOnWithWeek();
    else {
        trace("WENT BACK TO FREEPLAY??");
        leaveForMenu();
    }
    // endSong looks at this flag, so a second call doesn't save and leave again.
    transitioning = true;
    return true;
}

void PlayState::goOnWithWeek() {
    campaignScore += songScore;
    campaignMisses += songMisses;
    // The song just played stands first; what is left decides between the next song and the end of
    // the week.
    storyPlaylist.erase(0);
    if (!storyPlaylist.empty()) return startNextSong();
    if (!isPractice()) saveWeek();
    leaveForMenu();
}

void PlayState::saveWeek() {
    const auto completed = StoryMenuState::weekCompleted;
    completed.set(backend::WeekData::weeksList[size_t(storyWeek)], true);
    backend::Highscore::saveWeekScore(backend::WeekData::getWeekFileName().value_or(""), campaignScore,
                                      storyDifficulty);
    FlxG::save->data->set("weekCompleted", completed);
    FlxG::save->flush();
}

void PlayState::startNextSong() {
    const std::string next = storyPlaylist[0];
    trace("LOADING NEXT SONG");
    trace(backend::Highscore::formatSong(next, storyDifficulty));
    try {
        // SONG is replaced after loading has succeeded, so on an error giveUp still names the song
        // that was played.
        SONG = backend::Song::loadChart(next);
    } catch (const Error& error) { return giveUp("The next song, " + next + ", can't be loaded: " + error.message); }
    FlxTransitionableState::skipNextTransIn = FlxTransitionableState::skipNextTransOut = true;
    // Handed on to aimCamera of the next screen, which starts from this target instead of a new
    // one.
    prevCamFollow = camFollow;
    if (FlxG::sound->music) FlxG::sound->music->stop();
    LoadingState::loadAndSwitchState(make<PlayState>());
}

Value PlayState::checkForAchievement(const List<std::string>& names) {
    if (chartingMode || cpuControlled || !names) return {};
    const auto& settings = *ClientPrefs::data;
    const bool honest = !isPractice();
    const auto earned = [&](const std::string& name) {
        // Runs before goOnWithWeek, so this song's misses are added by hand and the last song of
        // the week is still in the playlist, hence a size of up to 1.
        if (name == backend::WeekData::getWeekFileName().value_or("") + "_nomiss")
            return isStoryMode && campaignMisses + songMisses < 1 && storyPlaylist.size() <= 1 && !changedDifficulty &&
                   honest && toUpper(backend::Difficulty::getString().value_or("")) == "HARD";
        if (name == "ur_bad") return ratingPercent < 0.2 && !practiceMode;
        if (name == "ur_good") return ratingPercent >= 1 && honest;
        if (name == "oversinging") return boyfriend->holdTimer >= 10 && honest;
        if (name == "hype") return !boyfriendIdled && honest;
        if (name == "two_keys") return honest && keysPressed.size() <= 2;
        if (name == "toastie")
            return !settings.cacheOnGPU && !settings.shaders && settings.lowQuality && !settings.antialiasing;
        return name == "debugger" && songName == "test" && honest;
    };
    for (const std::string& name : names)
        if (backend::Achievements::exists(name) && earned(name)) backend::Achievements::unlock(name);
    return {};
}

void PlayState::startAndEnd() { endingSong ? endSong() : startCountdown(); }

// Scripts call these in the midst of a hook and only then say that they did. So what follows waits for the next frame.
void PlayState::goOnLater() {
    make<FlxTimer>()->start(0, [self = Ref(this)] { self->startAndEnd(); });
}

void PlayState::startVideo(const std::string&) {
    FlxG::log->warn("Platform not supported!");
    // No video is played, so the countdown or the ending follows as if it were over.
    goOnLater();
}

void PlayState::startDialogue(const Ref<Record>& dialogue, const std::string& song) {
    if (vexilDialogue) return;
    const auto lines = dialogue ? dialogue->get("dialogue").to<Ref<ListData>>() : nullptr;
    // Without lines the song still has to go on. No dialogue at all is passed over quietly; one
    // without lines earns a warning.
    if (!lines || lines->items.empty()) {
        if (dialogue) FlxG::log->warn("Your dialogue file is badly formatted!");
        return goOnLater();
    }
    inCutscene = true;
    const bool inSong = !startingSong && !endingSong; // which goes on, with its own music
    vexilDialogue = make<cutscenes::DialogueBoxVexil>(dialogue, inSong ? "" : song);
    vexilDialogue->fadesMusic = !inSong;
    vexilDialogue->scrollFactor->set();
    // Whether this is the ending is fixed when the box opens and not when it closes.
    vexilDialogue->finishThing = [self = Weak(this), ending = endingSong, inSong] {
        if (!self) return;
        // Let go before going on, because startDialogue refuses a new box while this one is known
        // and the hooks below may ask for one.
        self->vexilDialogue = nullptr;
        self->inCutscene = false;
        if (inSong) self->clearNotesBefore(Conductor::songPosition); // nobody could sing them
        ending ? self->endSong() : self->startCountdown();
    };
    vexilDialogue->nextDialogueThing = [self = Weak(this)] { self->startNextDialogue(); };
    vexilDialogue->skipDialogueThing = [self = Weak(this)] { self->skipDialogue(); };
    vexilDialogue->cameras = {camHUD};
    add(vexilDialogue);
}

// Counted before the call, so skipDialogue later reports the line last announced here.
void PlayState::startNextDialogue() { callOnScripts("onNextDialogue", {++dialogueCount}); }

void PlayState::skipDialogue() { callOnScripts("onSkipDialogue", {dialogueCount}); }

} // namespace states
