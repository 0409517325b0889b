/*
 * Gives stages in pixel style their common ground: game over sounds and character, the first
 * camera position and the dialogue box. create fills the shared fields of GameOverSubstate,
 * createPost needs the girlfriend to exist, and initDoof has to be called by someone else when a
 * dialogue is wanted.
 */
#include "states/stages/PixelStage.hpp"

#include "backend/CoolUtil.hpp"
#include "backend/Paths.hpp"
#include "core/TextTools.hpp"
#include "cutscenes/DialogueBox.hpp"
#include "engine/FlxG.hpp"
#include "objects/Character.hpp"
#include "states/PlayState.hpp"
#include "substates/GameOverSubstate.hpp"

namespace states::stages {

using substates::GameOverSubstate;

void PixelStage::create() {
    const auto& song = PlayState::SONG;
    const auto choose = [](std::string& used, const std::string& own, const char* inPixels) {
        // The song's own choice wins and leaves the field untouched; a name of blanks alone counts
        // as none.
        if (trim(own).empty()) used = inPixels;
    };
    choose(GameOverSubstate::deathSoundName, song.gameOverSound(), "brk_loss_sfx-pixel");
    choose(GameOverSubstate::loopSoundName, song.gameOverLoop(), "gameOver-pixel");
    choose(GameOverSubstate::endSoundName, song.gameOverEnd(), "gameOverEnd-pixel");
    choose(GameOverSubstate::characterName, song.gameOverChar(), "bf-pixel-dead");
}

// The first view is at the girlfriend, though not above the sky. By itself the screen would take her for as small as
// her picture.
void PixelStage::createPost() {
    if (PlayState::prevCamFollow || !get_gf()) return;
    const auto middle = get_gf()->getMidpoint();
    // At a height of 720, a middle at 250 is moved down to 360.
    PlayState::prevCamFollow = make<FlxObject>(middle->x, std::max<double>(middle->y, FlxG::height / 2.0), 1, 1);
}

void PixelStage::initDoof() {
    const std::string song = get_songName();
    // The song "roses" reads "roses/rosesDialogue". Without lines doof isn't set.
    const auto lines = backend::CoolUtil::coolTextFile(backend::Paths::txt(song + "/" + song + "Dialogue"));
    if (lines.empty()) return;
    doof = make<cutscenes::DialogueBox>(false, lines);
    doof->cameras = {get_camHUD()};
    doof->scrollFactor->set();
    // The stage holds the box, so the box refers back weakly; otherwise the two would keep each
    // other alive.
    doof->finishThing = [self = Weak(this)] { self->startCountdown(); };
    doof->nextDialogueThing = [] { PlayState::instance->startNextDialogue(); };
    doof->skipDialogueThing = [] { PlayState::instance->skipDialogue(); };
}

} // namespace states::stages

CLASS(states::stages::PixelStage, "states.stages.PixelStage", backend::BaseStage) { MEMBERS(doof, initDoof); }
