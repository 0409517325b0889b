#include "substates/GameOverSubstate.hpp"

#include "core/TextTools.hpp"
#include "states/PlayState.hpp"

namespace substates {

void GameOverSubstate::resetVariables() {
    const auto choose = [](const std::string& ofChart, const char* usual) {
        return trim(ofChart).empty() ? usual : ofChart;
    };
    const auto& song = states::PlayState::SONG;
    characterName = choose(song.gameOverChar(), "bf-dead");
    deathSoundName = choose(song.gameOverSound(), "brk_loss_sfx");
    loopSoundName = choose(song.gameOverLoop(), "gameOver");
    endSoundName = choose(song.gameOverEnd(), "gameOverEnd");
}

} // namespace substates

CLASS(substates::GameOverSubstate, "substates.GameOverSubstate", backend::MusicBeatSubstate) {
    STATICS(characterName, deathSoundName, loopSoundName, endSoundName, instance, resetVariables);
}
