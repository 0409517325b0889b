#include "backend/Tracks.hpp"

#include "backend/Paths.hpp"

namespace backend {

void Tracks::play() const {
    const double time = tracks.front()->play()->get_time();
    for (size_t i = 1; i < tracks.size(); ++i) {
        if (!tracks[i]) continue;
        tracks[i]->set_time(time);
        tracks[i]->play();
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
