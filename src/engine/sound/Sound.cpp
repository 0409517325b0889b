/*
 * Loads sounds from files and gives access to their samples.
 */
#include "engine/sound/Sound.hpp"

#include "core/Files.hpp"
#include "engine/FlxG.hpp"

Ref<Sound> Sound::fromFile(const std::string& path) {
    const auto recording = platform::Recording::load(files::findInside(path).value_or(""));
    // No frames is the sign of failure here; callers get null and must check for it.
    if (recording->frames == 0) {
        FlxG::log->warn("This sound can't be read: " + path);
        return nullptr;
    }
    const auto sound = make<Sound>();
    sound->recording = recording;
    return sound;
}

Ref<AudioBuffer> Sound::get_buffer() const {
    recording->keep();
    const auto buffer = make<AudioBuffer>();
    // The buffer shares the recording, so no samples are copied.
    buffer->data->recording = recording;
    return buffer;
}

CLASS(Sound, "openfl.media.Sound", Object) {
    MEMBERS(length, buffer);
    STATICS(fromFile);
}
