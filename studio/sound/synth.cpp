/*
 * Plays notes through FluidSynth and writes each channel's sound into a stem of its own. The
 * constructor sets the synth up, loads the font and ends with reset(); after that callers pick
 * programs, start and stop notes, and call render(). Rendering is what moves time on, so a note
 * sent between two calls begins with the later one.
 */
#include "synth.hpp"
#include <algorithm>
#include <fmt/format.h>
#include <stdexcept>

Synth::Synth(const std::filesystem::path& file)
    : settings(new_fluid_settings()) {
    fluid_settings_setnum(settings.get(), "synth.sample-rate", rate);
    fluid_settings_setnum(settings.get(), "synth.gain", .5);
    // These have to be set before new_fluid_synth() reads them. One audio group per channel keeps
    // the channels from being mixed together.
    for (const auto& [name, value] : std::initializer_list<std::pair<const char*, int>>{
             {"synth.polyphony", 512},
             {"synth.reverb.active", 0},
             {"synth.chorus.active", 0},
             {"synth.dynamic-sample-loading", 1},
             {"synth.audio-channels", channels},
             {"synth.audio-groups", channels},
         })
        fluid_settings_setint(settings.get(), name, value);
    synth.reset(new_fluid_synth(settings.get()));
    font = fluid_synth_sfload(synth.get(), file.c_str(), 1);
    if (font < 0) throw std::runtime_error(fmt::format("{}: no sound font", file.string()));
    reset();
}

void Synth::reset() {
    fluid_synth_system_reset(synth.get()); // forgets which channels drum
    for (int channel = 0; channel < channels; channel++)
        fluid_synth_set_channel_type(synth.get(), channel,
                                     channel < firstDrums ? CHANNEL_TYPE_MELODIC : CHANNEL_TYPE_DRUM);
}

void Synth::program(int channel, int program) {
    // Bank 128 is where a sound font keeps its drum kits.
    fluid_synth_program_select(synth.get(), channel, font, channel < firstDrums ? 0 : 128, program);
}

void Synth::on(int channel, int key, double force) {
    // Force .8 becomes velocity 80; 0 is raised to 1, as velocity 0 would end a note.
    fluid_synth_noteon(synth.get(), channel, key, std::clamp(int(force * 100), 1, 127));
}

void Synth::off(int channel, int key) { fluid_synth_noteoff(synth.get(), channel, key); }
void Synth::silence() { fluid_synth_all_sounds_off(synth.get(), -1); }

void Synth::render(Stems& stems, size_t from, size_t to) {
    while (from < to) {
        const size_t count = std::min(to - from, unheard.size());
        std::array<float*, channels * 2> buffers;
        for (int channel = 0; channel < channels; channel++) {
            Stereo& stem = stems[channel];
            // A stem that ends before the whole range does gets nothing, not even the part it has
            // room for.
            const bool heard = stem.size() >= to;
            buffers[channel * 2] = heard ? &stem.left[from] : unheard.data();
            buffers[channel * 2 + 1] = heard ? &stem.right[from] : unheard.data();
        }
        // Adds to what the buffers hold, so a fresh stem has to be zeros.
        fluid_synth_process(synth.get(), int(count), 0, nullptr, int(buffers.size()), buffers.data());
        from += count;
    }
}

double Synth::lateness(int program, int key) {
    const size_t length = samples(.5), window = samples(.003);
    Stems stems;
    stems[0].resize(length);
    silence();
    this->program(0, program);
    on(0, key, 1);
    render(stems, 0, length);
    silence();
    std::vector<double> levels;
    for (size_t i = 0; i + window < samples(.3); i += window) {
        double power = 0;
        for (size_t k = i; k < i + window; k++) power += stems[0].left[k] * stems[0].left[k];
        levels.push_back(std::sqrt(power));
    }
    // If the fifth window is the first to reach half the loudest, the answer is 4 * .003 = .012
    // seconds.
    const double half = std::ranges::max(levels) / 2;
    return double(std::ranges::find_if(levels, [&](double level) { return level >= half; }) - levels.begin()) * .003;
}
