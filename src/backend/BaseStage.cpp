/*
 * Connects stages with the screen they decorate. Stage files announce a name and a function, open
 * looks the name up, and construct ties the new stage to the present screen before its create hook
 * runs. From then on the stage keeps no characters or cameras of its own: the getters fetch them
 * from the screen by name at each call. What belongs to the song's play goes to
 * PlayState::instance, guarded by onPlayState.
 */
#include "backend/BaseStage.hpp"

#include "engine/FlxG.hpp"
#include "engine/objects/FlxSpriteGroup.hpp"
#include "objects/Character.hpp"
#include "states/PlayState.hpp"

#include <cmath>
#include <map>

namespace backend {

using objects::BGSprite;
using objects::Character;
using states::PlayState;

// The map lives inside the function because STAGE announces from static initializers, whose order
// across source files isn't fixed. The first call creates it, whichever file comes first.
static std::map<std::string, void (*)()>& known() {
    static std::map<std::string, void (*)()> stages;
    return stages;
}

// A name announced twice keeps its first function, and the second call returns false. The result
// also gives STAGE a value to initialize its constant with.
bool BaseStage::announce(const std::string& name, void (*open)()) { return known().emplace(name, open).second; }

// A name that nobody announced does nothing.
void BaseStage::open(const std::string& name) {
    if (const auto stage = known().find(name); stage != known().end()) stage->second();
}

void BaseStage::construct() {
    set_game(MusicBeatState::getState());
    if (!game) {
        FlxG::log->warn("Invalid state for the stage added!");
        // Leaves before create, whose calls to add would need a screen.
        return destroy();
    }
    // The stage is listed, and onPlayState settled by set_game, before create runs, so create may
    // use both.
    game->stages.push(this);
    create();
}

// Sets onPlayState along with the screen; assigning one without the other would let the guards
// below pass on the wrong screen.
Ref<MusicBeatState> BaseStage::set_game(const Ref<MusicBeatState>& value) {
    onPlayState = bool(value.as<PlayState>());
    return game = value;
}

// Needs game to be set, and so do the getters that go through ofGame.
Value BaseStage::screen() const { return *game; }

// Halves round up: 1.5 gives 2, 2.4 gives 2 and -0.5 gives 0.
int SongEvent::mode() const { return toInt(std::floor(number1.value_or(0) + 0.5)); }

// Packs loose arguments into a SongEvent, so stages have just onEvent to override.
void BaseStage::eventCalled(const std::string& name, const std::string& value1, const std::string& value2,
                            const Maybe<double>& number1, const Maybe<double>& number2, double time) {
    onEvent({name, value1, value2, number1, number2, time});
}

Ref<BGSprite> BaseStage::addProp(const std::string& image, double x, double y, double scrollX, double scrollY,
                                 double size, const List<std::string>& animations, bool looped) {
    const auto prop = make<BGSprite>(image, x, y, scrollX, scrollY, animations, looped);
    // The new width is cut to whole pixels: 333 at size 1.5 becomes 499. updateHitbox must follow,
    // as scaling alone leaves width, height and offset at the old size.
    prop->setGraphicSize(int(prop->width * size));
    prop->updateHitbox();
    add(prop);
    return prop;
}

Ref<BGSprite> BaseStage::addBackdrop(const std::string& image, double x, double y, double scrollX, double scrollY,
                                     double size, const List<std::string>& animations) {
    const auto backdrop = addProp(image, x, y, scrollX, scrollY, size, animations);
    backdrop->endless = true;
    return backdrop;
}

Ref<BGSprite> BaseStage::addSheet(int color) {
    // Scroll factors of 0 keep it in place while the camera moves. In a game of 1280 by 720 it
    // reaches from -800 to 1760 across and from -400 to 1040 down.
    const auto sheet = make<BGSprite>("", -800, -400, 0, 0);
    sheet->makeGraphic(FlxG::width * 2, FlxG::height * 2, color);
    add(sheet);
    return sheet;
}

void BaseStage::add(const Ref<FlxBasic>& object) { game->add(object); }
void BaseStage::remove(const Ref<FlxBasic>& object) { game->remove(object); }
void BaseStage::insert(int position, const Ref<FlxBasic>& object) { game->insert(position, object); }

void BaseStage::addBehind(const char* group, const Ref<FlxBasic>& object) {
    // Taking the group's own index pushes the group one place up, so it is drawn after the object.
    // Of several objects added this way, the last is nearest to the group.
    insert(game->members.indexOf(ofGame<Ref<FlxBasic>>(group)), object);
}

void BaseStage::setDefaultGF(const std::string& name) {
    // Fills the field only while it is empty; without a song nothing happens.
    if (PlayState::SONG && PlayState::SONG.gfVersion().empty()) PlayState::SONG.set("gfVersion", name);
}

void BaseStage::setStartCallback(const Function& call) {
    if (onPlayState) PlayState::instance->startCallback = call;
}

void BaseStage::setEndCallback(const Function& call) {
    if (onPlayState) PlayState::instance->endCallback = call;
}

// Off the play state this is false, and the instance isn't touched.
bool BaseStage::startCountdown() { return onPlayState && PlayState::instance->startCountdown(); }
bool BaseStage::endSong() { return onPlayState && PlayState::instance->endSong(); }

void BaseStage::moveCamera(bool isDad) {
    if (onPlayState) PlayState::instance->moveCamera(isDad);
}

void BaseStage::moveCameraSection() {
    if (onPlayState) PlayState::instance->moveCameraSection();
}

// These two come from PlayState's static fields, whatever screen the stage is on.
bool BaseStage::get_isStoryMode() const { return PlayState::isStoryMode; }
bool BaseStage::get_seenCutscene() const { return PlayState::seenCutscene; }

bool BaseStage::set_inCutscene(bool value) {
    screen().set("inCutscene", value);
    return value;
}

bool BaseStage::set_canPause(bool value) {
    screen().set("canPause", value);
    return value;
}

double BaseStage::set_defaultCamZoom(double value) {
    screen().set("defaultCamZoom", value);
    // Reads the zoom back, so the caller gets what the screen now holds and not simply the value
    // passed.
    return get_defaultCamZoom();
}

List<Ref<FlxBasic>> BaseStage::get_members() const { return game->members; }
Ref<Character> BaseStage::get_boyfriend() const { return ofGame<Ref<Character>>("boyfriend"); }
Ref<Character> BaseStage::get_dad() const { return ofGame<Ref<Character>>("dad"); }
Ref<Character> BaseStage::get_gf() const { return ofGame<Ref<Character>>("gf"); }
Ref<FlxSpriteGroup> BaseStage::get_boyfriendGroup() const { return ofGame<Ref<FlxSpriteGroup>>("boyfriendGroup"); }
Ref<FlxSpriteGroup> BaseStage::get_dadGroup() const { return ofGame<Ref<FlxSpriteGroup>>("dadGroup"); }
Ref<FlxSpriteGroup> BaseStage::get_gfGroup() const { return ofGame<Ref<FlxSpriteGroup>>("gfGroup"); }
Ref<FlxCamera> BaseStage::get_camGame() const { return ofGame<Ref<FlxCamera>>("camGame"); }
Ref<FlxCamera> BaseStage::get_camHUD() const { return ofGame<Ref<FlxCamera>>("camHUD"); }
Ref<FlxCamera> BaseStage::get_camOther() const { return ofGame<Ref<FlxCamera>>("camOther"); }
Ref<FlxObject> BaseStage::get_camFollow() const { return ofGame<Ref<FlxObject>>("camFollow"); }

} // namespace backend

ENUM(backend::Countdown, "backend.Countdown", THREE, TWO, ONE, GO, START)

CLASS(backend::BaseStage, "backend.BaseStage", FlxBasic) {
    MEMBERS(game, onPlayState, paused, songName, isStoryMode, seenCutscene, inCutscene, canPause, members, boyfriend,
            dad, gf, boyfriendGroup, dadGroup, gfGroup, camGame, camHUD, camOther, defaultCamZoom, camFollow);
    MEMBERS(curBeat, curDecBeat, curStep, curDecStep, curSection, create, createPost, countdownTick, beatHit, stepHit,
            sectionHit, closeSubState, openSubState, eventCalled, eventPushed, eventPushedUnique);
    MEMBERS(add, remove, insert, addBehindGF, addBehindBF, addBehindDad, setDefaultGF, setStartCallback, setEndCallback,
            startCountdown, endSong, moveCamera, moveCameraSection);
}
