/*
 * Fills in a song's entry for a list and notes the mod directory that is current at that moment,
 * so the song's mod must be set before construct is called.
 */
#include "states/SongMetadata.hpp"

#include "backend/Mods.hpp"

namespace states {

void SongMetadata::construct(const std::string& song, int ofWeek, const Maybe<std::string>& character,
                             Or<int, standardColor> tint) {
    songName = song;
    week = ofWeek;
    songCharacter = character;
    color = tint;
    folder = backend::Mods::currentModDirectory;
}

} // namespace states

CLASS(states::SongMetadata, "states.SongMetadata", Object) {
    MEMBERS(songName, week, songCharacter, color, folder, lastDifficulty);
}
