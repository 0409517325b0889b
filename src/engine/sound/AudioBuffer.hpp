#pragma once

#include "core/Class.hpp"
#include "platform/Recording.hpp"

// The samples of a recording as bytes. What isn't decoded yet is waited for.
class Bytes : public Object {
public:
    int64_t get_length() const;
    int getUInt16(int byte) const;

    std::shared_ptr<const platform::Recording> recording = platform::Recording::empty();
};

// A decoded sound: 16-bit samples, little-endian, the channels in turn.
class AudioBuffer : public Object {
public:
    int get_channels() const { return data->recording->channels; }
    int get_sampleRate() const { return data->recording->rate; }

    const Ref<Bytes> data = make<Bytes>();
};
