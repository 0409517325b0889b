#pragma once

#include "engine/sound/FlxSound.hpp"

#include <functional>

namespace backend {

// A song's music and its voices, handled like one sound. Screens keep each in a field of its own, where scripts find
// and replace it, and put them together here whenever all are meant. Who is missing is left out.
class Tracks {
public:
    Tracks(std::initializer_list<Ref<FlxSound>> tracks)
        : tracks(tracks) {}

    void play() const; // all from where the first is, which is the music
    void pause() const { each(&FlxSound::pause); }
    void stop() const { each(&FlxSound::stop); }
    void set_time(double value) const { each(&FlxSound::set_time, value); }
    void set_pitch(double value) const { each(&FlxSound::set_pitch, value); }
    void set_volume(double value) const { each(&FlxSound::set_volume, value); }

    // A singer may name the ending of the voice's file. The player's may lie in the one that holds all voices.
    static Ref<Sound> ownVoice(const std::string& song, const std::string& ending);
    static Ref<Sound> opponentVoice(const std::string& song, const std::string& ending);

private:
    template <class Method, class... Values> void each(Method method, Values... values) const {
        for (const auto& track : tracks)
            if (track) std::invoke(method, *track, values...);
    }
    std::vector<Ref<FlxSound>> tracks;
};

} // namespace backend
