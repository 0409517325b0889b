#include "engine/sound/Sound.hpp"

#include "core/Files.hpp"
#include "engine/FlxG.hpp"

Ref<Sound> Sound::fromFile(const std::string& path) {
    const auto sound = make<Sound>();
    sound->file = files::findInside(path).value_or("");
    if (sound->recording()->frames > 0) return sound;
    FlxG::log->warn("This sound can't be read: " + path);
    return nullptr;
}

std::shared_ptr<const platform::Recording> Sound::recording() {
    constexpr double shortest = 5000; // ms, of music
    if (const auto known = decoded.lock()) return known;
    const auto recording = platform::Recording::load(file);
    length = recording->length();
    if (length < shortest) kept = recording;
    decoded = recording;
    return recording;
}

Ref<AudioBuffer> Sound::get_buffer() {
    const auto buffer = make<AudioBuffer>();
    buffer->data->recording = recording();
    return buffer;
}

CLASS(Sound, "openfl.media.Sound", Object) {
    MEMBERS(length, buffer);
    STATICS(fromFile);
}
