#pragma once

#include "backend/Chart.hpp"
#include "backend/MusicBeatState.hpp"
#include "backend/StageData.hpp"
#include "engine/objects/FlxObject.hpp"

class FlxCamera;
class FlxSave;
class FlxSound;
class FlxSprite;
class FlxSpriteGroup;
class FlxText;
class FlxTimer;
class FlxTween;
class KeyboardEvent;

namespace backend {
class Rating;
}
namespace cutscenes {
class DialogueBoxVexil;
}
namespace objects {
class Bar;
class Character;
class HealthIcon;
class Note;
class NoteSplash;
class StrumNote;
} // namespace objects
namespace vexillua {
class BriskoLua;
class DebugLuaText;
class HScript;
} // namespace vexillua

namespace states {

// Plays one song. Its static fields carry a play-through from screen to screen.
//
// One class over several files: PlayState.cpp (set-up and end of the screen), .Chart (its notes and events), .Song
// (from the first count to the score), .Screens (pausing and leaving), .Frame (the frame update), .Input (keys and
// which note they hit), .Hits (hits and misses), .Score (ratings, popups, the score line), .Events (chart events),
// .Camera (camera and beat hooks), .Scripts (hooks to both script hosts), .Names (the table of all of it).
class PlayState : public backend::MusicBeatState {
public:
    static inline int STRUM_X = 42, STRUM_X_MIDDLESCROLL = -278;
    static List<Value> ratingStuff; // [name, below this accuracy]
    static inline std::string curStage, stageUI = "normal";
    static bool get_isPixelStage();

    static inline backend::ChartSong SONG; // the chart being played or about to be
    static inline bool isStoryMode = false;
    static inline int storyWeek = 0;
    static inline List<std::string> storyPlaylist;
    static inline int storyDifficulty = 1;
    static inline Ref<FlxObject> prevCamFollow;
    static inline bool changedDifficulty = false, chartingMode = false, seenCutscene = false;
    static inline int campaignScore = 0, campaignMisses = 0, deathCounter = 0;
    static inline double daPixelZoom = 6;
    static inline Ref<PlayState> instance;
    static inline double startOnTime = 0;

    static int sortByTime(const Value& a, const Value& b);
    static int sortHitNotes(const Ref<objects::Note>& a, const Ref<objects::Note>& b);
    static int getKeyFromEvent(const List<std::string>& names, int key);

    PlayState();
    ~PlayState() override;

    void create() override;
    void update(double elapsed) override;
    void destroy() override;
    void openSubState(const Ref<FlxSubState>& dialog) override;
    void closeSubState() override;
    void onFocus() override;
    void onFocusLost() override;
    void stepHit() override;
    void beatHit() override;
    void sectionHit() override;

    // Health, score and rating
    Watched<double, PlayState> health{1};
    double healthGain = 1, healthLoss = 1;
    int combo = 0, songScore = 0, songHits = 0, songMisses = 0, totalPlayed = 0;
    double totalNotesHit = 0;
    List<Ref<backend::Rating>> ratingsData;
    std::string ratingName = "?";
    double ratingPercent = 0;
    Maybe<std::string> ratingFC;
    bool instakillOnMiss = false, practiceMode = false, cpuControlled = false, guitarHeroSustains = false;
    double set_health(double value);
    void RecalculateRating(bool badHit = false);
    void doScoreBop();

    // Timing, speed and sound
    Watched<double, PlayState> songSpeed{1}, playbackRate{1};
    std::string songSpeedType = "multiplicative";
    Ref<FlxTween> songSpeedTween;
    double noteKillOffset = 350, spawnTime = 2000; // ms after and before a note's time
    double songLength = 0, songPercent = 0;
    bool updateTime = true;
    std::string curSong, songName, introSoundsSuffix;
    Ref<FlxSound> inst, vocals, opponentVocals;
    int lastStepHit = -1, lastBeatHit = -1;
    double set_songSpeed(double value);
    double set_playbackRate(double value);
    void resyncVocals();
    void setSongTime(double time);

    // Characters
    Ref<objects::Character> boyfriend, dad, gf;
    Ref<FlxSpriteGroup> boyfriendGroup, dadGroup, gfGroup;
    Map<Ref<objects::Character>> boyfriendMap, dadMap, gfMap;
    double BF_X = 770, BF_Y = 100, DAD_X = 100, DAD_Y = 100, GF_X = 400, GF_Y = 130;
    List<double> boyfriendCameraOffset{Null()}, opponentCameraOffset{Null()}, girlfriendCameraOffset{Null()};
    List<std::string> singAnimations{"singLEFT", "singDOWN", "singUP", "singRIGHT"};
    int gfSpeed = 1;
    double boyfriendIdleTime = 0;
    bool boyfriendIdled = false;
    void addCharacterToList(const std::string& name, int type);
    void startCharacterPos(const Ref<objects::Character>& character, bool gfCheck = false);
    void startCharacterScripts(const std::string& name);
    void characterBopper(int beat);
    void playerDance();

    // Cameras
    Ref<FlxCamera> camGame, camHUD, camOther;
    Ref<FlxObject> camFollow;
    bool isCameraOnForcedPos = false, camZooming = false, freezeCamera = false;
    double cameraSpeed = 1, defaultCamZoom = 1.05, camZoomingMult = 1, camZoomingDecay = 1;
    Ref<FlxTween> cameraTwn;
    void moveCameraSection(const Maybe<int>& section = {});
    void moveCamera(bool isDad);
    void tweenCamIn();

    // What lies over the stage
    Ref<objects::Bar> healthBar, timeBar;
    Ref<objects::HealthIcon> iconP1, iconP2;
    bool iconsAnimations = true;
    Ref<FlxText> scoreTxt, timeTxt, botplayTxt;
    Ref<FlxTween> scoreTxtTween;
    double botplaySine = 0;
    Ref<FlxSpriteGroup> comboGroup, uiGroup;
    Ref<FlxTypedGroup> noteGroup;
    bool showCombo = false, showComboNum = true, showRating = true;
    Ref<FlxSprite> countdownReady, countdownSet, countdownGo;
    Ref<FlxTypedGroup> luaDebugGroup;
    void reloadHealthBarColors();
    void addBehindGF(const Ref<FlxBasic>& object);
    void addBehindBF(const Ref<FlxBasic>& object);
    void addBehindDad(const Ref<FlxBasic>& object);

    // Notes and keys
    Ref<GroupFor<objects::Note>> notes;
    List<Ref<objects::Note>> unspawnNotes;
    List<Ref<Record>> eventNotes; // strumTime, event, value1, value2
    Ref<GroupFor<objects::StrumNote>> strumLineNotes, opponentStrums, playerStrums;
    Ref<GroupFor<objects::NoteSplash>> grpNoteSplashes;
    List<std::string> noteTypes, eventsPushed, keysArray{Null()};
    List<int> keysPressed;
    List<bool> strumsBlocked;
    void onKeyPress(const Ref<KeyboardEvent>& event);
    void keyPressed(int lane);
    void onKeyRelease(const Ref<KeyboardEvent>& event);
    void keyReleased(int lane);
    void keysCheck();
    void noteMiss(const Ref<objects::Note>& note);
    void noteMissPress(Or<int, 1> lane = {});
    void noteMissCommon(int lane, const Ref<objects::Note>& note = {});
    void opponentNoteHit(const Ref<objects::Note>& note);
    void goodNoteHit(const Ref<objects::Note>& note);
    void invalidateNote(const Ref<objects::Note>& note);
    void spawnNoteSplashOnNote(const Ref<objects::Note>& note);
    void spawnNoteSplash(double x, double y, int lane, const Ref<objects::Note>& note = {});
    void strumPlayAnim(bool isDad, int lane, double seconds);
    void KillNotes();
    void clearNotesBefore(double time);
    void cachePopUpScore();
    void popUpScore(const Ref<objects::Note>& note = {});

    // From the first count to the last note
    bool generatedMusic = false, startingSong = false, startedCountdown = false, endingSong = false;
    bool inCutscene = false, skipCountdown = false, skipArrowStartTween = false;
    bool paused = false, canPause = true, canReset = true, isDead = false, transitioning = false;
    Maybe<bool> updatedBeforePause; // `persistentUpdate`, to be brought back after a pause
    bool allowDebugKeys = true, autoUpdateRPC = true;
    Ref<FlxTimer> startTimer, finishTimer;
    int dialogueCount = 0;
    Ref<cutscenes::DialogueBoxVexil> vexilDialogue;
    std::string storyDifficultyText, detailsText, detailsPausedText;
    void generateSong(const Value& ignored = {});
    void generateStaticArrows(int player);
    void cacheCountdown();
    bool startCountdown();
    Ref<FlxSprite> createCountdownSprite(const std::string& image, bool antialias);
    void startSong();
    void finishSong(bool ignoreNoteOffset = false);
    bool endSong();
    void openPauseMenu();
    static void leaveForMenu(); // gives up the play-through
    // The song can't go on, mostly because a script emptied a field: says why and returns to the menu.
    void giveUp(const std::string& message);
    void openChartEditor();
    void openCharacterEditor();
    bool doDeathCheck(bool skipHealthCheck = false);
    void startVideo(const std::string& name);
    void startAndEnd();
    void startDialogue(const Ref<Record>& dialogue, const std::string& song = "");
    void startNextDialogue();
    void skipDialogue();
    void resetRPC(bool showTime = false);
    Value checkForAchievement(const List<std::string>& names = List<std::string>(Null()));

    // Chart events
    void eventPushed(const Ref<Record>& event);
    void eventPushedUnique(const Ref<Record>& event);
    double eventEarlyTrigger(const Ref<Record>& event);
    void makeEvent(const List<Value>& event, int index);
    void checkEventNote();
    void triggerEvent(const std::string& name, const Value& value1, const Value& value2,
                      const Maybe<double>& time = {});

    // Scripts
    List<Ref<vexillua::BriskoLua>> luaArray;
    List<Ref<vexillua::HScript>> hscriptArray;
    List<std::string> instancesExclude;
    Map<Value> variables;
    Map<Ref<FlxSprite>> modchartSprites;
    Map<Ref<FlxText>> modchartTexts;
    Map<Ref<FlxTween>> modchartTweens;
    Map<Ref<FlxTimer>> modchartTimers;
    Map<Ref<FlxSound>> modchartSounds;
    Map<Ref<FlxSave>> modchartSaves;
    Map<List<Value>> runtimeShaders; // fragment and vertex source by name
    int debugNum = 0;
    void addTextToDebug(const std::string& text, int color);
    Value getLuaObject(const std::string& tag, Or<bool, true> text = {});
    bool startLuasNamed(const std::string& file);
    bool startHScriptsNamed(const std::string& file);
    void initHScript(const std::string& file);
    Value callOnScripts(const std::string& hook, const List<Value>& arguments = List<Value>(Null()),
                        bool ignoreStops = false, const List<std::string>& exclusions = List<std::string>(Null()),
                        const List<Value>& excludedValues = List<Value>(Null()));
    Value callOnLuas(const std::string& hook, const List<Value>& arguments = List<Value>(Null()),
                     bool ignoreStops = false, const List<std::string>& exclusions = List<std::string>(Null()),
                     const List<Value>& excludedValues = List<Value>(Null()));
    Value callOnHScript(const std::string& hook, const List<Value>& arguments = List<Value>(Null()),
                        bool ignoreStops = false, const List<std::string>& exclusions = List<std::string>(Null()),
                        const List<Value>& excludedValues = List<Value>(Null()));
    void setOnScripts(const std::string& name, const Value& value,
                      const List<std::string>& exclusions = List<std::string>(Null()));
    void setOnLuas(const std::string& name, const Value& value,
                   const List<std::string>& exclusions = List<std::string>(Null()));
    void setOnHScript(const std::string& name, const Value& value,
                      const List<std::string>& exclusions = List<std::string>(Null()));
    Value createRuntimeShader(const std::string& name);
    bool initLuaShader(const std::string& name, Or<int, 120> glslVersion = {});

    // Behaviour that stages and scripts may replace
    Function startCallback, endCallback, updateScore, fullComboFunction, updateIconsScale, updateIconsPosition;

private:
    // What these do at first.
    void writeScore(bool miss);
    void nameFullCombo();
    void shrinkIcons(double elapsed);
    void placeIcons();

    // The parts of `create`.
    void readSettings();
    void makeCameras();
    void readChart();
    void placeStage(const backend::StageFileData& stage);
    void startScriptsIn(const std::string& folder);
    void makeCharacters(const backend::StageFileData& stage);
    Ref<FlxPoint> cameraStart() const;
    void makeTimeDisplay();
    void aimCamera(const Ref<FlxPoint>& start);
    void makeHealthDisplay();
    void startChartScripts();
    void orderEvents();
    void loadAhead();
    void listenToKeys(bool listen);

    // The parts of `generateSong`.
    void readSpeed();
    void loadTracks();
    void makeNotes();
    void makeNote(const backend::ChartNote& entry, const backend::ChartSection& section, double end);
    void makePiece(const Ref<objects::Note>& head, double time);
    static void moveToSide(objects::Note& note);
    void makeEvents(const List<Value>& events);
    static List<Value> argumentsOf(const Record& event);
    void resizeNotes(double ratio);
    // To the end of the voices, or a second after the last note.
    double lengthWithoutMusic() const;
    double drawnSpeed = 1; // the last scroll speed that notes could follow

    // The parts of `update`.
    void playFrame(double elapsed);
    void followSingers(double elapsed);
    void answerKeys();
    void showTime();
    void spawnNotes();
    void moveNotes();
    void moveNote(const Ref<objects::Note>& note);
    static void freezeTime(bool frozen); // all timers and tweens
    // Every living note, also when notes come and go meanwhile.
    void eachNote(const std::function<void(const Ref<objects::Note>&)>& call);

    // What a press and a note do to each other.
    Ref<objects::Note> noteFor(int lane);
    void dropDouble(const Ref<objects::Note>& note);
    void hitHurtfulNote(const Ref<objects::Note>& note);
    void tellOfNote(const char* hook, const Ref<objects::Note>& note);
    void nameRating();
    void count(backend::Rating& rating, const Ref<objects::Note>& note);
    void showPopUp(const std::string& image);
    void clearPopUps();

    // The camera and the beat.
    bool hasDrifted() const;
    void zoomLesson(double zoom);
    void lookAt(const Ref<objects::Character>& character, double x, double y, int side, const List<double>& offset);

    void countDown(int counter, int loopsLeft);
    void endSilentSong(); // music that is missing doesn't end by itself
    void chargeForNotesLeft();
    bool leaveSong();
    void goOnWithWeek();
    void saveWeek();
    void startNextSong();
    void leaveForEditor();
    int errors = 0; // that kept it from going on
    void goOnLater();
    void showPaused();
    std::string songAndDifficulty() const;
};

} // namespace states
