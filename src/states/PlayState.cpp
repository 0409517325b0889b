/*
 * Builds the play screen and takes it down again. create works in layers: settings, cameras and
 * chart, then stage and characters, then the displays and notes, and then the chart's scripts and
 * the countdown, with scripts starting at several points between. Later steps use what earlier
 * ones made, such as the stage's positions for the characters or the health bar's height for the
 * icons and the score. The callbacks for start, end and display are replaceable fields bound
 * weakly to the screen. destroy lets scripts say goodbye while the screen still stands and then
 * clears the state that would outlive it.
 */
#include "states/PlayState.hpp"

#include "backend/BaseStage.hpp"
#include "backend/ClientPrefs.hpp"
#include "backend/Difficulty.hpp"
#include "backend/NoteTypesConfig.hpp"
#include "backend/Paths.hpp"
#include "backend/Song.hpp"
#include "backend/VexilCamera.hpp"
#include "core/TextTools.hpp"
#include "core/Trace.hpp"
#include "cutscenes/DialogueBoxVexil.hpp"
#include "engine/animation/FlxAnimate.hpp"
#include "engine/objects/FlxSpriteGroup.hpp"
#include "engine/screens/FlxGame.hpp"
#include "engine/text/FlxText.hpp"
#include "engine/time/FlxTimer.hpp"
#include "engine/time/FlxTween.hpp"
#include "engine/values/FlxColor.hpp"
#include "objects/Bar.hpp"
#include "objects/Character.hpp"
#include "objects/HealthIcon.hpp"
#include "objects/Menus.hpp"
#include "objects/Note.hpp"
#include "objects/NoteSplash.hpp"
#include "objects/StrumNote.hpp"
#include "substates/GameOverSubstate.hpp"
#include "substates/PauseSubState.hpp"
#include "vexillua/BriskoLua.hpp"
#include "vexillua/HScript.hpp"
#include "vexillua/Lua_helper.hpp"

#include <set>

namespace states {

using backend::ClientPrefs;
using backend::Conductor;
using backend::Paths;
using backend::StageFileData;
using objects::Character;

namespace {
// A missing or faulty stage file is traced and replaced by the dummy, so create can go on with a
// stage description in either case.
StageFileData stageFile(const std::string& stage) {
    try {
        if (const auto file = backend::StageData::getStageFile(stage)) return file;
        trace("There is no stages/" + stage + ".json");
    } catch (const Error& error) { trace("Stage " + stage + ": " + error.message); }
    return backend::StageData::dummy();
}

// A method as a function that doesn't hold its screen.
template <class R, class... A> Function bound(PlayState* state, R (PlayState::*method)(A...)) {
    // Once the screen is gone a call does nothing. The method's result is dropped, so the bool of
    // startCountdown or endSong doesn't come through.
    return [state = Weak(state), method](const std::decay_t<A>&... arguments) {
        if (const auto self = state.get()) (self.get()->*method)(arguments...);
    };
}
} // namespace

// The thresholds have to rise, since nameRating stops at the first one above the accuracy. The
// last isn't compared, but its row needs a name.
List<Value> PlayState::ratingStuff = {
    List<Value>{"You Suck!", 0.2}, List<Value>{"Shit", 0.4},    List<Value>{"Bad", 0.5},  List<Value>{"Bruh", 0.6},
    List<Value>{"Meh", 0.69},      List<Value>{"Nice", 0.7},    List<Value>{"Good", 0.8}, List<Value>{"Great", 0.9},
    List<Value>{"Sick!", 1},       List<Value>{"Perfect!!", 1},
};

bool PlayState::get_isPixelStage() { return stageUI == "pixel" || stageUI.ends_with("-pixel"); }

// RecalculateRating and others call these functions through the fields, so assigning one changes
// the behaviour without touching the method it was bound to.
PlayState::PlayState()
    : Playfield(*static_cast<Object*>(this))
    , updateScore(bound(this, &PlayState::writeScore))
    , fullComboFunction(bound(this, &PlayState::nameFullCombo))
    , updateIconsScale(bound(this, &PlayState::shrinkIcons))
    , updateIconsPosition(bound(this, &PlayState::placeIcons)) {}

PlayState::~PlayState() = default;

// In this order: scripts see what was made before them and may change it.
void PlayState::create() {
    Paths::clearStoredMemory();
    // Set before stages and scripts are opened, so that they can put in their own. The call
    // further down takes whatever stands there by then.
    startCallback = bound(this, &PlayState::startCountdown);
    endCallback = bound(this, &PlayState::endSong);
    instance = this;
    substates::PauseSubState::songName = nullptr;
    readSettings();
    makeCameras();
    readChart();

    const StageFileData stage = stageFile(curStage);
    placeStage(stage);
    // The general scripts start when the stage stands but the characters don't exist yet; those
    // that need them wait for onCreatePost.
    startScriptsIn("scripts/");
    startLuasNamed("stages/" + curStage + ".lua");
    startHScriptsNamed("stages/" + curStage + ".hx");
    makeCharacters(stage);
    // Measured after the characters are placed, because the view starts from the girlfriend's
    // middle.
    const auto start = cameraStart();
    stagesFunc([](const Ref<backend::BaseStage>& each) { each->createPost(); });

    add(comboGroup = make<FlxSpriteGroup>());
    add(noteGroup = make<FlxTypedGroup>());
    add(uiGroup = make<FlxSpriteGroup>());
    Conductor::songPosition = Conductor::songPosition > 0 ? -5000 / Conductor::songPosition : -5000;
    makeTimeDisplay();
    noteGroup->add(strumLineNotes);
    grpNoteSplashes->add(objects::NoteSplash::unseen());
    generateSong(SONG.song());
    noteGroup->add(grpNoteSplashes);
    aimCamera(start);
    makeHealthDisplay();
    for (const Ref<FlxBasic>& group : std::initializer_list<Ref<FlxBasic>>{uiGroup, noteGroup, comboGroup})
        group->cameras = {camHUD};

    startingSong = true;
    startChartScripts();
    orderEvents();
    startScriptsIn("data/" + Paths::songFolder(SONG.song()) + "/");
    // After the song's own scripts have started, so that they can hold the countdown back through
    // onStartCountdown.
    startCallback();
    // Nothing has been played yet, so the name becomes "?"; this call also gives the scripts their
    // first counters and ratings.
    RecalculateRating();
    listenToKeys(true);
    loadAhead();
    resetRPC();
    callOnScripts("onCreatePost");
    cacheCountdown();
    cachePopUpScore();
    MusicBeatState::create();
    Paths::clearUnusedMemory();
}

void PlayState::readSettings() {
    const auto setting = [](const char* name) { return ClientPrefs::getGameplaySetting(name); };
    set_playbackRate(setting("songspeed").to<double>());
    keysArray = {"note_left", "note_down", "note_up", "note_right"};
    if (FlxG::sound->music) FlxG::sound->music->stop();
    healthGain = setting("healthgain").to<double>();
    healthLoss = setting("healthloss").to<double>();
    instakillOnMiss = setting("instakill").to<bool>();
    practiceMode = setting("practice").to<bool>();
    cpuControlled = setting("botplay").to<bool>();
    guitarHeroSustains = ClientPrefs::data->guitarHeroSustains;
}

void PlayState::makeCameras() {
    camGame = initVexilCamera();
    // Both lie over the game's camera, camOther on top. Clearing the alpha byte of the background
    // lets what is beneath show through.
    for (Ref<FlxCamera>* camera : {&camHUD, &camOther}) {
        *camera = make<FlxCamera>();
        (*camera)->bgColor &= 0x00FFFFFF;
        // With false they don't become default cameras, so objects without cameras of their own
        // stay in the game's view.
        FlxG::cameras->add(*camera, false);
    }
    persistentUpdate = persistentDraw = true;
}

void PlayState::readChart() {
    if (!SONG) SONG = backend::Song::loadFromJson("tutorial");
    // Tempo changes are mapped from the chart before the notes are made from it.
    Conductor::mapBPMChanges(SONG);
    Conductor::set_bpm(SONG.bpm());

    storyDifficultyText = backend::Difficulty::list[size_t(storyDifficulty)];
    const auto week = isStoryMode ? backend::WeekData::getCurrentWeek() : nullptr;
    detailsText = isStoryMode ? "Story Mode: " + (week ? week->weekName : "") : "Freeplay";
    detailsPausedText = "Paused - " + detailsText;

    substates::GameOverSubstate::resetVariables();
    songName = Paths::formatToSongPath(SONG.song());
    // Written back into the chart, so what reads SONG later finds the same stage.
    if (SONG.stage().empty()) SONG.set("stage", backend::StageData::vanillaSongStage(songName));
    curStage = SONG.stage();
}

void PlayState::placeStage(const StageFileData& stage) {
    defaultCamZoom = stage.defaultZoom();
    // A name that isn't blank wins over the pixel flag, which just chooses between "pixel" and
    // "normal". get_isPixelStage reads this, so it has to be set before the suffix below.
    stageUI = !trim(stage.stageUI()).empty() ? stage.stageUI() : stage.isPixelStage() ? "pixel" : "normal";
    cameraSpeed = stage.camera_speed();
    boyfriendCameraOffset = stage.camera_boyfriend();
    opponentCameraOffset = stage.camera_opponent();
    girlfriendCameraOffset = stage.camera_girlfriend();

    const auto groupAt = [](const List<double>& place, double& x, double& y) {
        // Stores the place in the fields while passing it on; startCharacterPos uses GF_X and GF_Y
        // again later.
        return make<FlxSpriteGroup>(x = place[0], y = place[1]);
    };
    boyfriendGroup = groupAt(stage.boyfriend(), BF_X, BF_Y);
    gfGroup = groupAt(stage.girlfriend(), GF_X, GF_Y);
    dadGroup = groupAt(stage.opponent(), DAD_X, DAD_Y);

    // Opened before the groups are added, so that what a stage adds here lies behind the
    // characters. The order after it puts the girlfriend at the back and the player in front.
    backend::BaseStage::open(curStage);
    if (get_isPixelStage()) introSoundsSuffix = "-pixel";
    add(gfGroup);
    add(dadGroup);
    add(boyfriendGroup);
    luaDebugGroup = make<FlxTypedGroup>();
    luaDebugGroup->cameras = {camOther};
    add(luaDebugGroup);
}

void PlayState::makeCharacters(const StageFileData& stage) {
    const auto enter = [this](const char* role, const Ref<FlxSpriteGroup>& group, bool isPlayer, bool gfCheck) {
        const auto name = SONG.get<Value>(role).to<Maybe<std::string>>(); // none is the usual one
        const auto character = make<Character>(0, 0, name, isPlayer);
        startCharacterPos(character, gfCheck);
        group->add(character);
        return character;
    };
    // A stage that hides her leaves gf null, which is why the code after this asks for gf before
    // using it.
    if (!stage.hide_girlfriend()) {
        if (SONG.gfVersion().empty()) SONG.set("gfVersion", "gf");
        gf = enter("gfVersion", gfGroup, false, false);
        startCharacterScripts(gf->curCharacter);
    }
    dad = enter("player2", dadGroup, false, true);
    startCharacterScripts(dad->curCharacter);
    boyfriend = enter("player1", boyfriendGroup, true, false);
    startCharacterScripts(boyfriend->curCharacter);

    // The opponent then is the girlfriend, so she stands in her place and the other one is hidden.
    if (!dad->curCharacter.starts_with("gf")) return;
    dad->setPosition(GF_X, GF_Y);
    if (gf) gf->visible = false;
}

Ref<FlxPoint> PlayState::cameraStart() const {
    const auto start = make<FlxPoint>(girlfriendCameraOffset[0], girlfriendCameraOffset[1]);
    // Her middle, her camera offset and the stage's offset add up: 400 + 10 + 0 gives an x of 410.
    // Without her the stage's offset stands alone.
    if (!gf) return start;
    const auto middle = gf->getGraphicMidpoint();
    return start->set(start->x + middle->x + gf->cameraPosition[0], start->y + middle->y + gf->cameraPosition[1]);
}

// A girlfriend who sings as the opponent takes her own place.
void PlayState::startCharacterPos(const Ref<Character>& character, bool gfCheck) {
    if (gfCheck && character->curCharacter.starts_with("gf")) {
        character->setPosition(GF_X, GF_Y);
        character->scrollFactor->set(0.95, 0.95);
        character->danceEveryNumBeats = 2;
    }
    // Added to the position the character already has, so calling this twice would shift it twice.
    character->set_x(character->x + character->positionArray[0]);
    character->set_y(character->y + character->positionArray[1]);
}

// Loads somebody for a later change: 0 for the player, 1 for the opponent, 2 for the girlfriend.
void PlayState::addCharacterToList(const std::string& name, int type) {
    // Other types are ignored, and so is a girlfriend on a stage without one.
    if (type < 0 || type > 2 || (type == 2 && !gf)) return;
    const Map<Ref<Character>> known[] = {boyfriendMap, dadMap, gfMap};
    if (known[type].has(name)) return;
    const Ref<FlxSpriteGroup> groups[] = {boyfriendGroup, dadGroup, gfGroup};
    const auto character = make<Character>(0, 0, name, type == 0);
    // Known by the name asked for, so that a second request for it loads nothing.
    known[type].set(name, character);
    groups[type]->add(character);
    startCharacterPos(character, type == 1);
    // Nearly invisible but not 0, because Flixel doesn't draw a sprite of alpha 0 and the first
    // real drawing would then fall into the song.
    character->set_alpha(0.00001);
    make<objects::HealthIcon>(character->healthIcon); // its picture stays
    startCharacterScripts(character->curCharacter);
}

// The object takes the group's index and the group moves up by one: from 5 to 6, with the object
// at 5. What is drawn first lies behind.
void PlayState::addBehindGF(const Ref<FlxBasic>& object) { insert(members.indexOf(gfGroup), object); }
void PlayState::addBehindBF(const Ref<FlxBasic>& object) { insert(members.indexOf(boyfriendGroup), object); }
void PlayState::addBehindDad(const Ref<FlxBasic>& object) { insert(members.indexOf(dadGroup), object); }

void PlayState::makeTimeDisplay() {
    const std::string kind = ClientPrefs::data->timeBarType;
    // "Disabled" hides the display but still builds it, as makeHealthDisplay places botplayTxt by
    // the bar.
    updateTime = kind != "Disabled";
    timeTxt = objects::menus::outlined(STRUM_X + FlxG::width / 2 - 248, 19, 400, 32, "center", "", 2);
    timeTxt->set_alpha(0);
    timeTxt->visible = updateTime;
    if (ClientPrefs::data->downScroll) timeTxt->set_y(FlxG::height - 44);
    if (kind == "Song Name") timeTxt->set_text(SONG.song());

    timeBar = make<objects::Bar>(
        0, timeTxt->y + timeTxt->height / 4, "timeBar", [state = Weak(this)] { return state ? state->songPercent : 0; },
        0, 1);
    timeBar->setColors(int(0xFF7652B8), int(0xFF2B1238)); // behind white digits
    timeBar->scrollFactor->set();
    timeBar->screenCenter(FlxAxes::X);
    // Bar and text wait at alpha 0 until startSong fades them in.
    timeBar->set_alpha(0);
    timeBar->visible = updateTime;
    uiGroup->add(timeBar);
    uiGroup->add(timeTxt);
    if (kind == "Song Name") {
        timeTxt->set_size(24);
        timeTxt->set_y(timeTxt->y + 3);
    }
}

void PlayState::aimCamera(const Ref<FlxPoint>& start) {
    // In a week the target of the last song is taken over once and then forgotten, so the camera
    // goes on from where it was.
    camFollow = std::exchange(prevCamFollow, nullptr);
    if (!camFollow) camFollow = make<FlxObject>(start->x, start->y, 1, 1);
    add(camFollow);
    const auto camera = FlxG::get_camera();
    camera->follow(camFollow, FlxCamera::LOCKON, 0.0);
    camera->set_zoom(defaultCamZoom);
    // Jumps to the target at once, so the song doesn't open with a move from the corner.
    camera->snapToTarget();
    FlxG::worldBounds = make<FlxRect>(0, 0, FlxG::width, FlxG::height);
    moveCameraSection();
}

void PlayState::makeHealthDisplay() {
    const auto& settings = *ClientPrefs::data;
    const auto show = [&](const Ref<FlxSprite>& part) {
        part->visible = !settings.hideHud;
        part->set_alpha(settings.healthBarAlpha);
    };
    // Health runs from 0 to 2, so 1 fills half of the bar. The bar asks for the value through a
    // weak reference and shows 0 when the screen is gone.
    healthBar = make<objects::Bar>(
        0, FlxG::height * (settings.downScroll ? 0.11 : 0.89), "healthBar",
        [state = Weak(this)] { return state ? *state->health : 0; }, 0, 2);
    healthBar->screenCenter(FlxAxes::X);
    // It fills from the right, the player's side, so the left colour is the opponent's.
    healthBar->set_leftToRight(false);
    healthBar->scrollFactor->set();
    show(healthBar);
    iconP1 = make<objects::HealthIcon>(boyfriend->healthIcon, true);
    iconP2 = make<objects::HealthIcon>(dad->healthIcon, false);
    reloadHealthBarColors();
    uiGroup->add(healthBar);
    for (const auto& icon : {iconP1, iconP2}) {
        icon->set_y(healthBar->y - 75);
        show(icon);
        uiGroup->add(icon);
    }

    scoreTxt = objects::menus::outlined(0, healthBar->y + 40, FlxG::width, 20, "center", "", 1.25);
    scoreTxt->visible = !settings.hideHud;
    // scoreTxt has to exist by now, since writeScore sets its text and, with zoom on, its scale.
    updateScore(false);
    uiGroup->add(scoreTxt);

    botplayTxt = objects::menus::outlined(400, timeBar->y + (settings.downScroll ? -78 : 55), FlxG::width - 800, 32,
                                          "center", "BOTPLAY", 1.25);
    botplayTxt->visible = cpuControlled;
    uiGroup->add(botplayTxt);
}

void PlayState::reloadHealthBarColors() {
    const auto colorOf = [](const Character& character) {
        const List<int> color = character.healthColorArray;
        return FlxColor::fromRGB(color[0], color[1], color[2]);
    };
    healthBar->setColors(colorOf(*dad), colorOf(*boyfriend));
}

void PlayState::startChartScripts() {
    // Taking the lists out leaves the fields null, so their names are used for one start. A null
    // list is simply skipped below.
    const List<std::string> types = std::exchange(noteTypes, Null()), events = std::exchange(eventsPushed, Null());
    const auto each = [](const List<std::string>& names, const auto& start) {
        if (names)
            for (const std::string& name : names) start(name);
    };
    each(types, [this](const std::string& name) { startLuasNamed("custom_notetypes/" + name + ".lua"); });
    each(events, [this](const std::string& name) { startLuasNamed("custom_events/" + name + ".lua"); });
    // The Haxe-syntax scripts follow once the Lua ones for types and events have all started.
    each(types, [this](const std::string& name) { startHScriptsNamed("custom_notetypes/" + name + ".hx"); });
    each(events, [this](const std::string& name) { startHScriptsNamed("custom_events/" + name + ".hx"); });
}

// What a song needs at first use is there before it starts.
void PlayState::loadAhead() {
    if (ClientPrefs::data->hitsoundVolume > 0) Paths::sound("hitsound");
    for (const char* sound : {"missnote1", "missnote2", "missnote3"}) Paths::sound(sound);
    Paths::image("alphabet");
    if (const auto music = substates::PauseSubState::getPauseSong()) Paths::music(*music);
    // A set, because many notes share a picture and each needs loading once. Notes without one of
    // their own give "", which is taken out.
    std::set<std::string> bursts; // of notes with one of their own
    for (const auto& note : unspawnNotes)
        if (note) bursts.insert(note->noteSplashData->texture.value_or(""));
    bursts.erase("");
    for (const std::string& picture : bursts) Paths::image(picture);

    using substates::GameOverSubstate;
    make<Character>(0, 0, GameOverSubstate::characterName, true); // its picture stays
    Paths::sound(GameOverSubstate::deathSoundName);
    for (const std::string& music : {GameOverSubstate::loopSoundName, GameOverSubstate::endSoundName})
        Paths::music(music);
}

void PlayState::destroy() {
    listenToKeys(false); // before a script or what it has broken can keep it from doing so
    for (const auto& script : luaArray) {
        if (!script) continue;
        // Called while the screen is still whole, so that onDestroy can use its objects; the
        // script is stopped right after.
        script->call("onDestroy", {});
        script->stop();
    }
    luaArray.clear();
    vexillua::BriskoLua::customFunctions.clear();
    Lua_helper::callbacks.clear();
    for (const auto& script : hscriptArray) {
        if (!script) continue;
        script->call("onDestroy");
        script->destroy();
    }
    hscriptArray.clear();
    // This and the music's pitch belong to the engine and would carry this song's rate over into
    // the menus.
    FlxG::animationTimeScale = 1;
    if (FlxG::sound->music) FlxG::sound->music->set_pitch(1);
    objects::Note::globalRgbShaders = {};
    backend::NoteTypesConfig::clearNoteTypesData();
    // The next play screen may have put itself there already and must not be wiped out by the old
    // one.
    if (instance == this) instance = nullptr;
    // Notes that hadn't yet come onto the screen are destroyed here one by one.
    for (const auto& note : unspawnNotes)
        if (note) note->destroy();
    unspawnNotes.clear();
    startCallback = endCallback = [] {}; // those of stages and scripts may hold this screen
    // The entries are cleared in place, so that a script or function still holding one of these
    // maps lets go of the objects too.
    for (const Ref<MapData>& made : {variables.data, modchartSprites.data, modchartTexts.data, modchartTweens.data,
                                     modchartTimers.data, modchartSounds.data, modchartSaves.data})
        made->entries.clear();
    MusicBeatState::destroy();
}

} // namespace states
