/*
 * Takes the song to and from the screens around it: the pause menu, the main menus and the two
 * editors, and keeps the Discord presence in step. Pausing freezes the state through holdStill and
 * lays a substate over it, while leaving stops or replaces the music and switches the whole state.
 * giveUp is the way out after an error and ends in leaveForMenu like a normal exit.
 */
#include "states/PlayState.hpp"

#include "backend/ClientPrefs.hpp"
#include "backend/DiscordClient.hpp"
#include "backend/Mods.hpp"
#include "backend/Paths.hpp"
#include "core/Trace.hpp"
#include "engine/FlxG.hpp"
#include "objects/HealthIcon.hpp"
#include "objects/StrumNote.hpp"
#include "platform/Machine.hpp"
#include "states/FreeplayState.hpp"
#include "states/StoryMenuState.hpp"
#include "states/editors/CharacterEditorState.hpp"
#include "states/editors/ChartingState.hpp"
#include "substates/PauseSubState.hpp"

namespace states {

using backend::DiscordClient;
using backend::Paths;

void PlayState::holdStill() {
    FlxG::get_camera()->set_followLerp(0);
    // The first caller's value is kept: a second dialog would otherwise save the false written
    // below, and the song would stay frozen after both have closed.
    if (!updatedBeforePause) updatedBeforePause = persistentUpdate; // else it replaces another such dialog
    persistentUpdate = false;
    persistentDraw = paused = true;
}

void PlayState::openPauseMenu() {
    if (isLeaving()) return;
    holdStill();
    tracks().pause();
    if (!cpuControlled)
        for (const auto& strum : playerStrums->items)
            if (strum && strum->animation->curAnim && *strum->animation->curAnim->name != "static") {
                // A lane held down when the menu opens would stay lit behind it. With botplay on,
                // the strums are left as they are.
                strum->playAnim("static");
                strum->resetAnim = 0;
            }
    openSubState(make<substates::PauseSubState>());
    showPaused();
}

void PlayState::showPaused() {
    if (autoUpdateRPC) DiscordClient::changePresence(detailsPausedText, songAndDifficulty(), iconP2->getCharacter());
}

std::string PlayState::songAndDifficulty() const { return SONG.song() + " (" + storyDifficultyText + ")"; }

void PlayState::resetRPC(bool showTime) {
    if (!autoUpdateRPC) return;
    // In milliseconds: a song of 120000 at position 30000 with an offset of 0 has 90000 left.
    const double left = songLength - backend::Conductor::songPosition - backend::ClientPrefs::data->noteOffset;
    DiscordClient::changePresence(detailsText, songAndDifficulty(), iconP2->getCharacter(), showTime,
                                  showTime ? left : 0);
}

void PlayState::onFocus() {
    if (health > 0 && !paused) resetRPC(backend::Conductor::songPosition > 0);
    MusicBeatState::onFocus();
}

void PlayState::onFocusLost() {
    if (health > 0 && !paused) showPaused();
    MusicBeatState::onFocusLost();
}

void PlayState::leaveForMenu() {
    backend::Mods::loadTopMod();
    DiscordClient::resetClientID();
    if (isStoryMode) switchState(make<StoryMenuState>());
    else switchState(make<FreeplayState>());
    FlxG::sound->playMusic(Paths::music("freakyMenu"));
    deathCounter = 0;
    seenCutscene = changedDifficulty = chartingMode = false;
}

// At once: what broke the song would keep a wipe from coming to its end.
void PlayState::giveUp(const std::string& message) {
    // The flag is raised before anything else, so errors that follow the first one bring up no
    // second alert and no second switch.
    if (std::exchange(gaveUp, true)) return;
    trace(SONG.song() + " had to end: " + message);
    try {
        platform::Machine::current().alert(message, "Error in " + SONG.song());
        transitioning = skipNextTransIn = true;
        leaveForMenu();
    } catch (const std::exception&) { FlxG::switchState(make<FreeplayState>()); }
}

void PlayState::leaveForEditor() {
    FlxG::get_camera()->set_followLerp(0);
    persistentUpdate = false;
    paused = true;
    if (FlxG::sound->music) FlxG::sound->music->stop();
    DiscordClient::resetClientID();
}

void PlayState::openChartEditor() {
    leaveForEditor();
    // leaveSong reads this and returns to the chart editor instead of a menu; leaveForMenu takes
    // it back.
    chartingMode = true;
    DiscordClient::changePresence("Chart Editor", "", "", true);
    switchState(make<editors::ChartingState>());
}

void PlayState::openCharacterEditor() {
    leaveForEditor();
    switchState(make<editors::CharacterEditorState>(SONG.player2()));
}

} // namespace states
