// FluidSynth with a sound font: sixteen channels, each into a buffer of its own.
#pragma once
#include "signal.hpp"
#include <array>
#include <filesystem>
#include <fluidsynth.h>
#include <memory>

class Synth {
public:
    static constexpr int channels = 16, firstDrums = 12; // the last four channels play drums

    explicit Synth(const std::filesystem::path& font);
    void program(int channel, int program); // a kit on a drum channel
    void reset();
    void on(int channel, int key, double force);
    void off(int channel, int key);
    void silence();

    using Stems = std::array<Stereo, channels>; // an empty one isn't heard
    void render(Stems&, size_t from, size_t to);

    // Seconds until a note reaches half its level: it has to be played that much early.
    double lateness(int program, int key);

private:
    template <auto free> struct Free {
        void operator()(auto* pointer) const { free(pointer); }
    };
    std::unique_ptr<fluid_settings_t, Free<delete_fluid_settings>> settings;
    std::unique_ptr<fluid_synth_t, Free<delete_fluid_synth>> synth;
    int font;
    std::array<float, 8192> unheard; // channels that nobody hears share it: a stem of a song takes 30 MB
};
