#pragma once

#include "backend/Chart.hpp"
#include "backend/MusicBeatState.hpp"
#include "backend/StageData.hpp"
#include "engine/objects/FlxObject.hpp"
#include "states/Playfield.hpp"

#include <set>

class FlxCamera;
class FlxSave;
class FlxSprite;
class FlxText;
class FlxTween;

namespace cutscenes {
class DialogueBoxVexil;
}
namespace objects {
class Bar;
class Character;
class HealthIcon;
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
// (from the first count to the score), .Screens (pausing and leaving), .Frame (the frame update), .Hits (keys, hits and
// misses), .Score (the score line), .Events (chart events), .Camera (camera and beat hooks), .Scripts (hooks to both
// script hosts), .Names (the table of all of it). How notes are made, scroll and are judged stands in Playfield.
class PlayState : public backend::MusicBeatState, public Playfield {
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
    std::string ratingName = "?";
    bool instakillOnMiss = false;
    double set_health(double value);
    void RecalculateRating(bool badHit = false) override;
    void doScoreBop();

    // Timing, speed and sound
    Ref<FlxTween> songSpeedTween;
    double songPercent = 0;
    bool updateTime = true;
    std::string curSong, songName, introSoundsSuffix;
    double set_playbackRate(double value) override;
    void setSongTime(double time);

    // Characters
    Ref<objects::Character> boyfriend, dad, gf;
    Ref<FlxSpriteGroup> boyfriendGroup, dadGroup, gfGroup;
    Map<Ref<objects::Character>> boyfriendMap, dadMap, gfMap;
    double BF_X = 770, BF_Y = 100, DAD_X = 100, DAD_Y = 100, GF_X = 400, GF_Y = 130;
    MaybeList<double> boyfriendCameraOffset, opponentCameraOffset, girlfriendCameraOffset;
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
    Ref<FlxSpriteGroup> uiGroup;
    Ref<FlxTypedGroup> noteGroup;
    Ref<FlxSprite> countdownReady, countdownSet, countdownGo;
    Ref<FlxTypedGroup> luaDebugGroup;
    void reloadHealthBarColors();
    void addBehindGF(const Ref<FlxBasic>& object);
    void addBehindBF(const Ref<FlxBasic>& object);
    void addBehindDad(const Ref<FlxBasic>& object);

    // Notes and keys
    List<Ref<Record>> eventNotes;   // strumTime, event, value1, value2
    List<std::string> eventsPushed; // names, until their scripts have started
    List<int> keysPressed;
    void keyPressed(int lane) override;
    void keyReleased(int lane) override;
    void noteMissPress(Or<int, 1> lane = {});
    void noteMissCommon(int lane, const Ref<objects::Note>& note = {}) override;
    void KillNotes();
    void clearNotesBefore(double time);

    // From the first count to the last note
    bool generatedMusic = false, startedCountdown = false;
    bool inCutscene = false, skipCountdown = false, skipArrowStartTween = false;
    bool paused = false, canPause = true, canReset = true, isDead = false, transitioning = false;
    Maybe<bool> updatedBeforePause; // `persistentUpdate`, to be brought back after a pause
    bool allowDebugKeys = true, autoUpdateRPC = true;
    Ref<FlxTimer> startTimer;
    int dialogueCount = 0;
    Ref<cutscenes::DialogueBoxVexil> vexilDialogue;
    std::string storyDifficultyText, detailsText, detailsPausedText;
    void generateSong(const Value& ignored = {});
    void cacheCountdown();
    bool startCountdown();
    Ref<FlxSprite> createCountdownSprite(const std::string& image, bool antialias);
    void startSong();
    void finishSong(bool ignoreNoteOffset = false);
    bool endSong();
    void openPauseMenu();
    void holdStill();           // until the dialog that comes now is closed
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

    void makeEvents(const List<Value>& events);
    std::set<std::string> eventsAnnounced; // to the stages
    static List<Value> argumentsOf(const Record& event);

    // The parts of `update`.
    void followSingers(double elapsed);
    void answerKeys();
    void showTime();
    void moveNotes();
    static void freezeTime(bool frozen); // all timers and tweens

    // What notes do beside what they do everywhere.
    void tellOfNote(const char* hook, const Ref<objects::Note>& note) override;
    void noteSpawned(const Ref<objects::Note>& note) override;
    void showStrum(const Ref<objects::StrumNote>& strum, double alpha) override;
    void playerSings(const Ref<objects::Note>& note) override;
    void opponentSings(const Ref<objects::Note>& note) override;
    void reward(const Ref<objects::Note>& note) override;
    void pressedNothing(int lane) override;
    void holdNotes(const std::vector<char>& held) override;
    void nameRating();

    void zoomLesson(double zoom);
    void lookAt(const Ref<objects::Character>& character, double x, double y, int side, const List<double>& offset);

    void countDown(int counter, int loopsLeft);
    void changeTempo(double bpm);
    void endSilentSong(); // music that is missing doesn't end by itself
    bool silentlyOver = false;
    bool chargeForNotesLeft();
    bool leaveSong();
    void goOnWithWeek();
    void saveWeek();
    void startNextSong();
    void leaveForEditor();
    bool gaveUp = false;
    void goOnLater();
    void showPaused();
    std::string songAndDifficulty() const;
};

} // namespace states
