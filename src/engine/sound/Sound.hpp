#pragma once

#include "engine/sound/AudioBuffer.hpp"

// What sounds are made from. It may sound many times at once.
class Sound : public Object {
public:
    // Null, and a line in the log, for what can't be read.
    static Ref<Sound> fromFile(const std::string& path);

    double get_length() const { return length; }
    Ref<AudioBuffer> get_buffer();

    // Short sounds stay decoded. Music takes room only while somebody has its recording, and is decoded anew when the
    // next one asks: its beginning is there within milliseconds.
    std::shared_ptr<const platform::Recording> recording();

private:
    std::string file;
    double length = 0;
    std::weak_ptr<const platform::Recording> decoded;
    std::shared_ptr<const platform::Recording> kept;
};
