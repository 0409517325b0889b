/*
 * Registers the play state and its note groups under the dotted names by which scripts know them.
 * It holds no game logic, just tables: CLASS ties a C++ type to its name and base, MEMBERS lists
 * fields and methods of an object, and STATICS lists what belongs to the class itself. The lists
 * are the link between scripts and the state's methods, so a name changed in the class has to be
 * changed here too.
 */
#include "states/PlayState.hpp"
#include "backend/Rating.hpp"
#include "cutscenes/DialogueBoxVexil.hpp"
#include "engine/objects/FlxSpriteGroup.hpp"
#include "engine/screens/FlxCamera.hpp"
#include "engine/sound/FlxSound.hpp"
#include "engine/text/FlxText.hpp"
#include "engine/time/FlxTimer.hpp"
#include "engine/time/FlxTween.hpp"
#include "engine/values/FlxSave.hpp"
#include "objects/Bar.hpp"
#include "objects/Character.hpp"
#include "objects/HealthIcon.hpp"
#include "objects/Note.hpp"
#include "objects/NoteSplash.hpp"
#include "objects/StrumNote.hpp"
#include "vexillua/BriskoLua.hpp"
#include "vexillua/DebugLuaText.hpp"
#include "vexillua/HScript.hpp"

// What the groups of the play state are to scripts.
CLASS(GroupFor<objects::Note>, "flixel.group.FlxTypedGroup<objects.Note>", FlxTypedGroup) {}
// Each GroupFor type is a C++ type of its own and so has its own entry, with the element type
// spelled out in the name. A group of a further type would need another such line.
CLASS(GroupFor<objects::StrumNote>, "flixel.group.FlxTypedGroup<objects.StrumNote>", FlxTypedGroup) {}
// The element is named in full as "objects.NoteSplash", in the same form as the class name of the
// play state below.
CLASS(GroupFor<objects::NoteSplash>, "flixel.group.FlxTypedGroup<objects.NoteSplash>", FlxTypedGroup) {}

// The base given here matches the C++ one, whose update, openSubState and closeSubState the play
// state calls from its own.
CLASS(states::PlayState, "states.PlayState", backend::MusicBeatState) {
    // These fields are live state that the frame and input code reads. A true entry in
    // strumsBlocked makes canHit refuse notes of that lane, canPause set to false keeps answerKeys
    // from opening the pause menu, and cpuControlled turns away presses and releases.
    MEMBERS(isCameraOnForcedPos, boyfriendMap, dadMap, gfMap, variables, hscriptArray, instancesExclude, modchartTweens,
            modchartSprites, modchartTimers, modchartSounds, modchartTexts, modchartSaves, BF_X, BF_Y, DAD_X, DAD_Y,
            GF_X, GF_Y, songSpeedTween, songSpeed, songSpeedType, noteKillOffset, playbackRate, boyfriendGroup,
            dadGroup, gfGroup, spawnTime, inst, vocals, opponentVocals, dad, gf, boyfriend, notes, unspawnNotes,
            eventNotes, camFollow, strumLineNotes, opponentStrums, playerStrums, grpNoteSplashes, camZooming,
            camZoomingMult, camZoomingDecay, curSong, gfSpeed, health, combo, healthBar, timeBar, songPercent,
            ratingsData, generatedMusic, endingSong, startingSong, updateTime, healthGain, healthLoss,
            guitarHeroSustains, instakillOnMiss, cpuControlled, practiceMode, botplaySine, botplayTxt, iconP1, iconP2,
            camHUD, camGame, camOther, cameraSpeed, songScore, songHits, songMisses, scoreTxt, timeTxt, scoreTxtTween,
            defaultCamZoom, singAnimations, inCutscene, skipCountdown, songLength, boyfriendCameraOffset,
            opponentCameraOffset, girlfriendCameraOffset, storyDifficultyText, detailsText, detailsPausedText,
            keysPressed, boyfriendIdleTime, boyfriendIdled, luaArray, luaDebugGroup, introSoundsSuffix, keysArray,
            songName, dialogueCount, vexilDialogue, startTimer, finishTimer, countdownReady, countdownSet, countdownGo,
            debugNum, noteTypes, eventsPushed, skipArrowStartTween, autoUpdateRPC, paused, canReset, startedCountdown,
            canPause, freezeCamera, allowDebugKeys, iconsAnimations, isDead, cameraTwn, transitioning, totalPlayed,
            totalNotesHit, showCombo, showComboNum, showRating, comboGroup, uiGroup, noteGroup, strumsBlocked,
            lastStepHit, lastBeatHit, ratingName, ratingPercent, ratingFC, runtimeShaders);
    // update calls updateIconsScale with the frame's time and then updateIconsPosition with
    // nothing, after health has been cut to the bar's maximum. Whatever stands under these names
    // must accept those arguments.
    MEMBERS(startCallback, endCallback, updateScore, fullComboFunction, updateIconsScale, updateIconsPosition);
    // Methods called by name keep their own guards. keyPressed ignores a lane outside of
    // playerStrums, noteMissPress does nothing under ghost tapping, and doDeathCheck returns false
    // once isDead is set.
    MEMBERS(addTextToDebug, reloadHealthBarColors, addCharacterToList, startCharacterScripts, getLuaObject,
            startCharacterPos, startVideo, startAndEnd, startDialogue, cacheCountdown, startCountdown,
            createCountdownSprite, addBehindGF, addBehindBF, addBehindDad, clearNotesBefore, doScoreBop, setSongTime,
            startNextDialogue, skipDialogue, startSong, generateSong, eventPushed, eventPushedUnique, eventEarlyTrigger,
            makeEvent, generateStaticArrows, resetRPC, resyncVocals, openPauseMenu, openChartEditor,
            openCharacterEditor, doDeathCheck, checkEventNote, triggerEvent, moveCameraSection, moveCamera, tweenCamIn,
            finishSong, endSong, KillNotes, cachePopUpScore, popUpScore, onKeyPress, keyPressed, onKeyRelease,
            keyReleased, keysCheck, noteMiss, noteMissPress, noteMissCommon, opponentNoteHit, goodNoteHit,
            invalidateNote, spawnNoteSplashOnNote, spawnNoteSplash, characterBopper, playerDance, startLuasNamed,
            startHScriptsNamed, initHScript, callOnScripts, callOnLuas, callOnHScript, setOnScripts, setOnLuas,
            setOnHScript, strumPlayAnim, RecalculateRating, checkForAchievement, createRuntimeShader, initLuaShader);
    // These names are the state's life cycle. openSubState and closeSubState do more than show a
    // dialog: depending on paused they also freeze or thaw the song's timers and tweens.
    MEMBERS(create, update, destroy, openSubState, closeSubState, onFocus, onFocusLost, stepHit, beatHit, sectionHit);
    // Statics do not belong to one play state, so deathCounter, raised by doDeathCheck, keeps its
    // count when a new state is made. sortHitNotes and getKeyFromEvent stand here because they
    // work without an object: noteFor's sort calls the first from a lambda that captures nothing.
    STATICS(STRUM_X, STRUM_X_MIDDLESCROLL, ratingStuff, curStage, stageUI, isPixelStage, SONG, isStoryMode, storyWeek,
            storyPlaylist, storyDifficulty, prevCamFollow, changedDifficulty, chartingMode, campaignScore,
            campaignMisses, seenCutscene, deathCounter, daPixelZoom, instance, startOnTime, sortByTime, sortHitNotes,
            getKeyFromEvent);
}
