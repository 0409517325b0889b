#include "states/PlayState.hpp"

#include "backend/ClientPrefs.hpp"
#include "backend/DiscordClient.hpp"
#include "backend/Mods.hpp"
#include "backend/Paths.hpp"
#include "core/Trace.hpp"
#include "engine/FlxG.hpp"
#include "engine/window/Application.hpp"
#include "objects/HealthIcon.hpp"
#include "objects/StrumNote.hpp"
#include "states/FreeplayState.hpp"
#include "states/StoryMenuState.hpp"
#include "states/editors/CharacterEditorState.hpp"
#include "states/editors/ChartingState.hpp"
#include "substates/PauseSubState.hpp"

namespace states {

using backend::DiscordClient;
using backend::Paths;

void PlayState::openPauseMenu() {
    FlxG::get_camera()->set_followLerp(0);
    updatedBeforePause = std::exchange(persistentUpdate, false);
    persistentDraw = true;
    paused = true;
    if (const auto music = FlxG::sound->music)
        for (const auto& track : {music, vocals, opponentVocals}) track->pause();
    if (!cpuControlled)
        for (const auto& strum : playerStrums->items)
            if (strum && strum->animation->curAnim && *strum->animation->curAnim->name != "static") {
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

void PlayState::giveUp(const std::string& message) {
    constexpr int mostErrors = 60; // after which the wipe to the menu won't come to its end, either
    if (errors++ == 0) trace(SONG.song() + " had to end: " + message);
    if (!std::exchange(transitioning, true)) try {
            if (Application::current && Application::current->window)
                Application::current->window->alert(message, "Error in " + SONG.song());
            return leaveForMenu();
        } catch (const std::exception&) { errors = mostErrors; }
    if (errors >= mostErrors) FlxG::switchState(make<FreeplayState>());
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
    chartingMode = true;
    DiscordClient::changePresence("Chart Editor", "", "", true);
    switchState(make<editors::ChartingState>());
}

void PlayState::openCharacterEditor() {
    leaveForEditor();
    switchState(make<editors::CharacterEditorState>(SONG.player2()));
}

} // namespace states
