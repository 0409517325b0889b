/*
 * Starts a song's tracks together and finds the sound files of its voices, by singer where there
 * is such a file.
 */
#include "backend/Tracks.hpp"

#include "backend/Paths.hpp"

namespace backend {

void Tracks::play() const {
    Ref<FlxSound> first;
    for (const auto& track : tracks) {
        if (!track) continue;
        // The first track present sets the time. Later ones are moved to it before they start, so
        // they begin in step.
        if (first) track->set_time(first->get_time());
        else first = track;
        track->play();
    }
}

Ref<Sound> Tracks::ownVoice(const std::string& song, const std::string& ending) {
    const auto own = Paths::voices(song, ending.empty() ? "Player" : ending);
    return own ? own : Paths::voices(song);
}

Ref<Sound> Tracks::opponentVoice(const std::string& song, const std::string& ending) {
    return Paths::voices(song, ending.empty() ? "Opponent" : ending);
}

} // namespace backend
