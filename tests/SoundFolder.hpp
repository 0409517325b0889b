#pragma once

#include "TestFolder.hpp"
#include "platform/Mixer.hpp"

#include <sndfile.hh>

// A folder with sounds whose samples count up, so that what is heard tells where the sound stands.
class SoundFolder : public TestFolder {
public:
    static constexpr int period = 30000;

    static void write(const std::string& name, int frames, int format = SF_FORMAT_WAV | SF_FORMAT_PCM_16) {
        std::vector<short> samples(frames);
        for (int i = 0; i < frames; ++i) samples[i] = short(i % period);
        SndfileHandle(name, SFM_WRITE, format, 1, platform::Mixer::rate).write(samples.data(), frames);
    }
};
