/*
 * Runs the screen after the player's death as a small sequence. create puts the dead figure where
 * the living one stood and plays its fall; update watches that animation, and showDeath starts the
 * camera and then the looping music through startLoop. From there endBullshit restarts the song or
 * giveUp leaves for the menu. The names of the figure and sounds are static, so they have to be
 * set before create runs. PlayState::instance must exist meanwhile, as scripts, stages and the
 * living figure are reached through it.
 */
#include "substates/GameOverSubstate.hpp"

#include "backend/BaseStage.hpp"
#include "backend/Conductor.hpp"
#include "backend/Controls.hpp"
#include "backend/Paths.hpp"
#include "core/TextTools.hpp"
#include "engine/animation/FlxAnimate.hpp"
#include "engine/screens/FlxCamera.hpp"
#include "engine/values/FlxColor.hpp"
#include "objects/Character.hpp"
#include "states/PlayState.hpp"

namespace substates {

using backend::Conductor, backend::Paths;
using states::PlayState;

namespace {
int frameOf(const objects::Character& character) {
    return character.isAnimateAtlas ? character.atlas->anim->curFrame : character.animation->curAnim->curFrame;
}
} // namespace

GameOverSubstate::GameOverSubstate() = default;
GameOverSubstate::~GameOverSubstate() = default;

void GameOverSubstate::resetVariables() {
    const auto choose = [](const std::string& ofChart, const char* usual) {
        // A name of spaces alone counts as blank, but a name that is kept goes on untrimmed.
        return trim(ofChart).empty() ? usual : ofChart;
    };
    const auto& song = PlayState::SONG;
    characterName = choose(song.gameOverChar(), "bf-dead");
    deathSoundName = choose(song.gameOverSound(), "brk_loss_sfx");
    loopSoundName = choose(song.gameOverLoop(), "gameOver");
    endSoundName = choose(song.gameOverEnd(), "gameOverEnd");
}

void GameOverSubstate::create() {
    instance = this;
    Conductor::songPosition = 0;
    // Has to come before the scroll is reset below, because it asks for the living figure's screen
    // position under the old scroll.
    placeBoyfriend();
    FlxG::sound->play(Paths::sound(deathSoundName));
    const auto camera = FlxG::get_camera();
    camera->scroll->set();
    camera->target = nullptr;
    boyfriend->playAnim("firstDeath");

    const auto middle = boyfriend->getGraphicMidpoint();
    const List<double> shift = boyfriend->cameraPosition;
    add(camFollow = make<FlxObject>(middle->x + shift[0], middle->y + shift[1], 1, 1));
    PlayState::instance->setOnScripts("inGameOver", true);
    PlayState::instance->callOnScripts("onGameOverStart");
    MusicBeatSubstate::create();
}

// Where the living one stands on the screen. Each figure's file shifts it in its own way.
void GameOverSubstate::placeBoyfriend() {
    const auto alive = PlayState::instance->boyfriend;
    const auto place = alive->getScreenPosition();
    boyfriend = make<objects::Character>(place->x, place->y, characterName, true);
    // With x at 500, a shift of 10 for the dead figure and 30 for the living one, x becomes 500 +
    // 10 - 30 = 480.
    boyfriend->setPosition(boyfriend->x + boyfriend->positionArray[0] - alive->positionArray[0],
                           boyfriend->y + boyfriend->positionArray[1] - alive->positionArray[1]);
    add(boyfriend);
}

void GameOverSubstate::update(double elapsed) {
    MusicBeatSubstate::update(elapsed);
    const auto state = PlayState::instance;
    state->callOnScripts("onUpdate", {elapsed});
    if (get_controls()->get_ACCEPT()) endBullshit();
    if (get_controls()->get_BACK()) giveUp();
    if (boyfriend->getAnimationName() == "firstDeath") showDeath();
    if (const auto music = FlxG::sound->music; music && music->get_playing())
        Conductor::songPosition = music->get_time();
    state->callOnScripts("onUpdatePost", {elapsed});
}

void GameOverSubstate::showDeath() {
    const bool over = boyfriend->isAnimationFinished();
    // Holds from the frame after startLoop on; deathLoop then replaces firstDeath, so update stops
    // calling showDeath.
    if (over && startedDeath) return boyfriend->playAnim("deathLoop");
    if (frameOf(*boyfriend) >= 12 && !moveCamera) {
        FlxG::get_camera()->follow(camFollow, FlxCamera::LOCKON, 0.6);
        moveCamera = true;
    }
    if (over && !playingDeathSound) startLoop();
}

void GameOverSubstate::startLoop() {
    startedDeath = true;
    Ref<Sound> words;
    PlayState::instance->stagesFunc([&](const Ref<backend::BaseStage>& stage) {
        if (!words) words = stage->lastWords();
    });
    if (!words) return coolStartDeath();
    playingDeathSound = true;
    // Quiet under the words; the callback brings the music up afterwards, unless the player has
    // already confirmed and stopped it.
    coolStartDeath(0.2);
    FlxG::sound->play(words, 1, false, {}, true, [self = Ref(this)] {
        if (!self->isEnding) FlxG::sound->music->fadeIn(0.2, 1);
    });
}

void GameOverSubstate::coolStartDeath(Or<double, 1.0> volume) {
    FlxG::sound->playMusic(Paths::music(loopSoundName), volume);
}

void GameOverSubstate::endBullshit() {
    // A second press must not start the timers twice.
    if (std::exchange(isEnding, true)) return;
    boyfriend->playAnim("deathConfirm", true);
    if (FlxG::sound->music) FlxG::sound->music->stop();
    FlxG::sound->play(Paths::music(endSoundName));
    // The fade starts at 0.7 s and lasts 2, so it is done at 2.7, when the state is reset.
    make<FlxTimer>()->start(0.7, [] { FlxG::get_camera()->fade(FlxColor::BLACK, 2); });
    make<FlxTimer>()->start(2.7, [] {
        // The player may still go back to the menu while the fade runs, and the reset must not
        // override that.
        if (!PlayState::instance->isLeaving()) backend::MusicBeatState::resetState();
    });
    PlayState::instance->callOnScripts("onGameOverConfirm", {true});
}

void GameOverSubstate::giveUp() {
    if (FlxG::sound->music) FlxG::sound->music->stop();
    PlayState::leaveForMenu();
    PlayState::instance->callOnScripts("onGameOverConfirm", {false});
}

void GameOverSubstate::destroy() {
    // The static reference would otherwise keep this object alive.
    instance = nullptr;
    MusicBeatSubstate::destroy();
}

} // namespace substates

CLASS(substates::GameOverSubstate, "substates.GameOverSubstate", backend::MusicBeatSubstate) {
    MEMBERS(boyfriend, camFollow, moveCamera, playingDeathSound, stageSuffix, charX, charY, startedDeath, isEnding,
            coolStartDeath, endBullshit);
    STATICS(characterName, deathSoundName, loopSoundName, endSoundName, instance, resetVariables);
}
