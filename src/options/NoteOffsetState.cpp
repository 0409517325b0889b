/*
 * Lets the player place the rating and the combo numbers and set the delay of the notes, while
 * music plays and two characters dance. create builds the scene, and updateMode shows the half of
 * the controls that `onComboMenu` picks. update passes the input to that half. Places are written
 * to `comboOffset` in the preferences, from which repositionCombo lays everything out; delays go
 * through setDelay, which keeps `barPercent` and the preference together. The music's time drives
 * the beats, and beatHit starts the tweens that leave has to stop.
 */
#include "options/NoteOffsetState.hpp"

#include "backend/ClientPrefs.hpp"
#include "backend/Controls.hpp"
#include "backend/DiscordClient.hpp"
#include "backend/Paths.hpp"
#include "backend/VexilCamera.hpp"
#include "core/TextTools.hpp"
#include "engine/FlxG.hpp"
#include "engine/time/FlxTween.hpp"
#include "engine/values/FlxColor.hpp"
#include "objects/Alphabet.hpp"
#include "objects/Bar.hpp"
#include "objects/Character.hpp"
#include "objects/Menus.hpp"
#include "options/ControllerPointer.hpp"
#include "options/OptionsState.hpp"
#include "states/stages/StageWeek1.hpp"

#include <cmath>

namespace options {

using backend::ClientPrefs, backend::Conductor, backend::Paths;
using objects::Character;
using Pad = FlxGamepadInputID;
namespace menus = objects::menus;

namespace {
constexpr int justPressed = FlxInputState::JUST_PRESSED;

// Halves go up below zero, too: 2.5 gives 3 and -2.5 gives -2.
int rounded(double value) { return int(std::floor(value + 0.5)); }

Ref<FlxSprite> popup(double x, const std::string& picture, double size) {
    const auto sprite = make<FlxSprite>(x, 0, Paths::image(picture));
    sprite->setGraphicSize(int(sprite->width * size));
    sprite->updateHitbox();
    sprite->antialiasing = ClientPrefs::data->antialiasing;
    return sprite;
}

// Takes the field itself, so that it's emptied along with the cancelling.
void stop(Ref<FlxTween>& tween) {
    if (tween) tween->cancel();
    tween = nullptr;
}
} // namespace

NoteOffsetState::NoteOffsetState() = default;
NoteOffsetState::~NoteOffsetState() = default;

void NoteOffsetState::create() {
    backend::DiscordClient::changePresence("Delay/Combo Offset Menu");
    camGame = initVexilCamera();
    // Their clear background lets the stage show through. With false they aren't default cameras,
    // so objects without cameras of their own stay on `camGame`.
    for (Ref<FlxCamera>* camera : {&camHUD, &camOther}) {
        *camera = make<FlxCamera>();
        (*camera)->bgColor = 0;
        FlxG::cameras->add(*camera, false);
    }
    // The scroll is the upper left corner: on 1280 by 720 it's 120, 130, which puts 760, 490 in
    // the middle.
    camGame->scroll->set(760 - FlxG::width / 2.0, 490 - FlxG::height / 2.0); // the same middle on every screen
    persistentUpdate = true;
    FlxG::sound->pause();

    addStage();
    addCombo();
    addDelay();
    addTitle();
    // Touches objects from all the steps above, so it can't come earlier.
    updateMode();
    _lastControllerMode = true;

    Conductor::bpmChangeMap = {}; // those of the last song
    // Has to match the music below. A beat lasts 60 / 128, about 0.47 seconds.
    Conductor::set_bpm(128);
    FlxG::sound->playMusic(Paths::music("offsetSong"), 1, true);
    MusicBeatState::create();
}

void NoteOffsetState::addStage() {
    Paths::setCurrentLevel(stageDirectory);
    make<states::stages::StageWeek1>();
    const auto place = [this](double x, double y, const char* name, bool isPlayer) {
        const auto character = make<Character>(x, y, name, isPlayer);
        // Each character brings an offset of its own, which is added to the place given here.
        character->setPosition(x + character->positionArray[0], y + character->positionArray[1]);
        add(character);
        return character;
    };
    // Added first, so that she stands behind the other one. The scroll factor below 1 makes her
    // move a little less than the camera, as if farther away.
    gf = place(400, 130, "gf", false);
    gf->scrollFactor->set(0.95, 0.95);
    boyfriend = place(770, 100, "bf", true);
}

void NoteOffsetState::addToHud(const Ref<FlxBasic>& object) {
    // On this camera it stays in place while the stage zooms with the beat.
    object->cameras = {camHUD};
    add(object);
}

void NoteOffsetState::addCombo() {
    // Never added to the state: its x, 448 on a screen 1280 wide, is the mark from which rating
    // and numbers are placed.
    coolText = make<FlxText>(0, 0, 0, "", 32);
    coolText->set_x(FlxG::width * 0.35);
    addToHud(rating = popup(0, "sick", 0.7));
    comboNums = make<FlxSpriteGroup>();
    // The digits start at 0, 43 and 86 within the group, which is then moved as a whole.
    for (int i = 0; i < 3; ++i) comboNums->add(popup(43 * i, "num" + std::to_string(FlxG::random->int_(0, 9)), 0.5));
    addToHud(comboNums);
    addToHud(dumbTexts = make<GroupFor<FlxText>>());
    // repositionCombo ends by filling these texts, so they have to exist before it runs.
    createTexts();
    repositionCombo();
}

void NoteOffsetState::createTexts() {
    // Two pairs of a heading and its numbers. There must be as many as reloadTexts has lines.
    for (const double y : {48, 78, 132, 162}) dumbTexts->add(menus::outlined(10, y, 0, 24, "left", "", 2));
}

void NoteOffsetState::reloadTexts() {
    // Places 0 and 1 are x and y of the rating, 2 and 3 those of the numbers.
    const auto& offset = ClientPrefs::data->comboOffset;
    const auto pair = [&](size_t i) {
        return "[" + std::to_string(offset[i]) + ", " + std::to_string(offset[i + 1]) + "]";
    };
    const std::string lines[] = {"Rating Offset:", pair(0), "Numbers Offset:", pair(2)};
    for (size_t i = 0; i < std::size(lines); ++i) dumbTexts->items[i]->set_text(lines[i]);
}

void NoteOffsetState::repositionCombo() {
    const auto& offset = ClientPrefs::data->comboOffset;
    // Centering first gives the same starting y at each call; otherwise the shifts below would add
    // up. The y offset is subtracted, so 10 lifts the rating by 10 pixels.
    rating->screenCenter();
    rating->setPosition(coolText->x - 40 + offset[0], rating->y - 60 - offset[1]);
    comboNums->screenCenter();
    comboNums->setPosition(coolText->x - 90 + offset[2], comboNums->y + 80 - offset[3]);
    reloadTexts();
}

void NoteOffsetState::addDelay() {
    beatText = make<objects::Alphabet>(0, 0, "Beat Hit!", true);
    beatText->setScale(0.6);
    beatText->set_x(beatText->x + 260);
    beatText->set_alpha(0);
    beatText->acceleration->set_y(250);
    addToHud(beatText);

    timeTxt = menus::outlined(0, 600, FlxG::width, 32, "center", "", 2);
    // Set before the bar is made, which reads it through its function. The reference there is
    // weak, so the bar doesn't keep the state alive.
    barPercent = ClientPrefs::data->noteOffset;
    updateNoteDelay();
    timeBar = make<objects::Bar>(
        0, 0, "healthBar", [self = Weak(this)] { return self->barPercent; }, delayMin, delayMax);
    timeBar->scrollFactor->set();
    timeBar->screenCenter(FlxAxes::X);
    timeBar->set_y(timeTxt->y + timeTxt->height / 3);
    timeBar->leftBar->set_color(FlxColor::LIME);
    // Before the text, which is drawn across it.
    addToHud(timeBar);
    addToHud(timeTxt);
}

void NoteOffsetState::addTitle() {
    const auto strip = menus::shade(0, 0, FlxG::width, 40);
    strip->scrollFactor->set();
    addToHud(strip);
    changeModeText = menus::text(0, 4, FlxG::width, 32, "center");
    changeModeText->scrollFactor->set();
    addToHud(changeModeText);
    // Last, so that it's drawn over everything else.
    addToHud(controllerPointer = make<ControllerPointer>());
}

void NoteOffsetState::updateMode() {
    const bool gamepad = get_controls()->controllerMode;
    rating->visible = comboNums->visible = dumbTexts->visible = onComboMenu;
    timeBar->visible = timeTxt->visible = beatText->visible = !onComboMenu;
    // At most one pointer shows: this one for gamepads, the mouse otherwise, and neither while the
    // delay is set.
    controllerPointer->visible = onComboMenu && gamepad;
    FlxG::mouse->set_visible(onComboMenu && !gamepad);
    const std::string title = onComboMenu ? "Combo Offset" : "Note/Beat Delay";
    const std::string hint = gamepad ? "(Press Start to Switch)" : "(Press Accept to Switch)";
    changeModeText->set_text("< " + toUpper(title + " " + hint) + " >");
}

void NoteOffsetState::updateNoteDelay() {
    ClientPrefs::data->noteOffset = rounded(barPercent);
    timeTxt->set_text("Current offset: " + std::to_string(int(std::floor(barPercent))) + " ms");
}

void NoteOffsetState::update(double elapsed) {
    const auto controls = get_controls();
    const bool fast =
        FlxG::keys->pressed->SHIFT() || FlxG::gamepads->anyHasState(Pad::LEFT_SHOULDER, FlxInputState::PRESSED);
    // The hint and the pointers depend on the device, so a change of it needs the same refresh as
    // a change of mode.
    if (controllerPointer->switches(_lastControllerMode,
                                    FlxG::mouse->get_justPressed() || FlxG::keys->justPressed->ANY()))
        updateMode();
    if (onComboMenu) {
        moveByKeys(fast ? 10 : 1);
        moveByPointer(elapsed);
    } else changeDelay(elapsed, fast ? 3 : 1);

    // With a gamepad, accept is what grabs objects, so Start switches instead.
    if (controls->controllerMode ? FlxG::gamepads->anyHasState(Pad::START, justPressed) : controls->get_ACCEPT()) {
        onComboMenu = !onComboMenu;
        updateMode();
    }
    if (controls->get_BACK()) leave();
    // Before the base's update, so that the beats are counted from the current time.
    if (FlxG::sound->music) Conductor::songPosition = FlxG::sound->music->get_time();
    MusicBeatState::update(elapsed);
}

// Larger is to the right and up.
void NoteOffsetState::moveByKeys(int step) {
    // `place` is an index into `comboOffset`: the first four rows move the rating, the others the
    // numbers. A fast step to the left takes 5 to -5.
    static constexpr struct {
        int key, button;
        size_t place;
        int direction;
    } moves[] = {
        {FlxKey::LEFT, Pad::DPAD_LEFT, 0, -1},
        {FlxKey::RIGHT, Pad::DPAD_RIGHT, 0, 1},
        {FlxKey::UP, Pad::DPAD_UP, 1, 1},
        {FlxKey::DOWN, Pad::DPAD_DOWN, 1, -1},
        {FlxKey::A, Pad::RIGHT_STICK_DIGITAL_LEFT, 2, -1},
        {FlxKey::D, Pad::RIGHT_STICK_DIGITAL_RIGHT, 2, 1},
        {FlxKey::W, Pad::RIGHT_STICK_DIGITAL_UP, 3, 1},
        {FlxKey::S, Pad::RIGHT_STICK_DIGITAL_DOWN, 3, -1},
    };
    const bool gamepad = get_controls()->controllerMode;
    const auto& offset = ClientPrefs::data->comboOffset;
    bool moved = false;
    for (const auto& move : moves) {
        if (gamepad ? !FlxG::gamepads->anyHasState(move.button, justPressed)
                    : !FlxG::keys->checkStatus(move.key, justPressed))
            continue;
        offset.set(move.place, offset[move.place] + move.direction * step);
        moved = true;
    }
    // Once for all moves of the frame, as two directions can be pressed together.
    if (moved) repositionCombo();
}

void NoteOffsetState::moveByPointer(double elapsed) {
    const auto controls = get_controls();
    const auto& offset = ClientPrefs::data->comboOffset;
    const bool gamepad = controls->controllerMode;
    // Start may be bound to accept as well; it switches the mode and so mustn't grab or let go.
    const auto acts = [](int state, bool accept) { return accept && !FlxG::gamepads->anyHasState(Pad::START, state); };
    const bool stickMoved = controllerPointer->follow(elapsed);
    const auto pointer =
        gamepad ? controllerPointer->getScreenPosition(camHUD) : FlxG::mouse->getScreenPosition(camHUD);

    if (FlxG::mouse->get_justPressed() || acts(justPressed, gamepad && controls->get_ACCEPT())) {
        // True stands for the numbers, false for the rating, empty for nothing.
        holdingObjectType = {};
        // The numbers are drawn over the rating, so they're tried first where the two overlap.
        if (grabs(*comboNums, *pointer)) holdingObjectType = true;
        else if (grabs(*rating, *pointer)) holdingObjectType = false;
        const size_t place = holdingObjectType.value_or(false) ? 2 : 0;
        startMousePos = pointer;
        startComboOffset = make<FlxPoint>(offset[place], offset[place + 1]);
    }
    if (FlxG::mouse->get_justReleased() ||
        acts(FlxInputState::JUST_RELEASED, gamepad && controls->justReleased("accept")))
        holdingObjectType = {};
    else if (holdingObjectType && (stickMoved || FlxG::mouse->get_moved())) {
        const size_t place = *holdingObjectType ? 2 : 0;
        // Reckoned from where the drag began, not from the last frame, so rounding doesn't add up.
        offset.set(place, rounded(pointer->x - startMousePos->x + startComboOffset->x));
        // Screen y grows downwards and the offset upwards: if it began at 10 and the pointer goes
        // from 300 to 280, the result is -(-20 - 10) = 30.
        offset.set(place + 1, -rounded(pointer->y - startMousePos->y - startComboOffset->y));
        repositionCombo();
    }
    if (!controls->get_RESET()) return;
    for (size_t i = 0; i < offset.size(); ++i) offset.set(i, 0);
    repositionCombo();
}

// The point has to be in the coordinates of the object's camera. The edges belong to the object.
bool NoteOffsetState::grabs(const FlxSprite& object, const FlxPoint& point) const {
    const double x = point.x - object.x, y = point.y - object.y;
    return x >= 0 && x <= object.get_width() && y >= 0 && y <= object.get_height();
}

void NoteOffsetState::changeDelay(double elapsed, int step) {
    const auto controls = get_controls();
    const int delay = ClientPrefs::data->noteOffset;
    // A tap moves by one millisecond, whether or not the fast key is held.
    if (controls->get_UI_LEFT_P()) setDelay(delay - 1);
    else if (controls->get_UI_RIGHT_P()) setDelay(delay + 1);

    const bool left = controls->get_UI_LEFT();
    if (left || controls->get_UI_RIGHT()) holdTime += elapsed;
    // Before the check below, so that letting go ends the run in the same frame.
    if (controls->get_UI_LEFT_R() || controls->get_UI_RIGHT_R()) holdTime = 0;
    // After half a second of holding it runs at 100 ms a second, or 300 when fast. `barPercent`
    // keeps the fractions, so small steps aren't lost. Left wins if both are held.
    if (holdTime > 0.5) setDelay(barPercent + 100 * step * elapsed * (left ? -1 : 1));
    if (!controls->get_RESET()) return;
    // Otherwise a direction still held would carry the delay away from 0 in the next frame.
    holdTime = 0;
    setDelay(0);
}

void NoteOffsetState::setDelay(double value) {
    barPercent = std::clamp<double>(value, delayMin, delayMax);
    updateNoteDelay();
}

void NoteOffsetState::leave() {
    // The tweens' callbacks hold a reference to this state.
    stop(zoomTween);
    stop(beatTween);
    persistentUpdate = false;
    switchState(make<OptionsState>());
    const std::string& song = ClientPrefs::data->pauseMusic;
    // From the menu, its music returns. From a song, the pause music plays, or with "None" the
    // present music goes on unheard.
    if (!OptionsState::onPlayState) FlxG::sound->playMusic(Paths::music("freakyMenu"), 1, true);
    else if (song != "None") FlxG::sound->playMusic(Paths::music(Paths::formatToSongPath(song)), 1, true);
    else FlxG::sound->music->set_volume(0);
    FlxG::mouse->set_visible(false);
}

void NoteOffsetState::beatHit() {
    MusicBeatState::beatHit();
    // A beat that is reported again must not restart the dance or the tweens.
    if (curBeat == lastBeatHit) return;
    lastBeatHit = curBeat;
    boyfriend->dance();
    gf->dance();
    // Goes on at beats 2, 6, 10 and so on. That's about 1.9 seconds apart, so the tweens of one
    // second are over by then.
    if (curBeat % 4 != 2) return;

    camGame->set_zoom(1.15);
    run(&NoteOffsetState::zoomTween, camGame, "zoom", 1, FlxEase::circOut);
    beatText->set_alpha(1);
    beatText->set_y(320);
    // Against the pull of 250 set in addDelay, the text rises for 0.6 seconds, 45 pixels high, and
    // then falls while it fades.
    beatText->velocity->set_y(-150);
    run(&NoteOffsetState::beatTween, beatText, "alpha", 0, FlxEase::sineIn);
}

// Within a second, instead of the one before. The field is empty while none runs.
void NoteOffsetState::run(Ref<FlxTween> NoteOffsetState::*tween, const Ref<FlxBasic>& object, const char* field,
                          double target, const Function& ease) {
    // Two tweens on the same field would work against each other.
    stop(this->*tween);
    // Takes a pointer to the member, so that one function can empty either field.
    const auto done = [self = Ref(this), tween] { self.get()->*tween = nullptr; };
    this->*tween = FlxTween::tween(object, {{field, target}}, 1, {.ease = ease, .onComplete = done});
}

} // namespace options

CLASS(options::NoteOffsetState, "options.NoteOffsetState", backend::MusicBeatState) {
    MEMBERS(stageDirectory, boyfriend, gf, camHUD, camGame, camOther, coolText, rating, comboNums, dumbTexts,
            barPercent, delayMin, delayMax, timeBar, timeTxt, beatText, beatTween, changeModeText, controllerPointer,
            _lastControllerMode, holdTime, onComboMenu, holdingObjectType, startMousePos, startComboOffset, zoomTween,
            lastBeatHit, repositionCombo, createTexts, reloadTexts, updateMode, updateNoteDelay);
}
