#pragma once

#include "engine/sound/AudioBuffer.hpp"

// A recording that sounds are made from. It may sound many times at once.
class Sound : public Object {
public:
    // Null, and a line in the log, for what can't be read.
    static Ref<Sound> fromFile(const std::string& path);

    double get_length() const { return recording->length(); }
    Ref<AudioBuffer> get_buffer() const;

    std::shared_ptr<const platform::Recording> recording = platform::Recording::empty();
};
