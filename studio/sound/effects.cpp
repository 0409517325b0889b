/*
 * Makes a sound effect out of a line of text. effect() splits the recipe into a head and layers; a
 * Kitchen renders each layer in mono, by oscillator, filtered noise, synth or voice, and adds its
 * repeats into one buffer. The treatments of the head then change that buffer in the order
 * written, and the room, the trimming and the loudness come last, so that the level is measured on
 * what will be heard. Mistakes in a recipe are thrown as std::invalid_argument.
 */
#include "effects.hpp"
#include "random.hpp"
#include "voice.hpp"
#include <algorithm>
#include <fmt/format.h>
#include <functional>
#include <stdexcept>

namespace {

struct Pair { // "rate:depth"
    double first, second;
    explicit Pair(std::string_view text, double otherwise = 0, std::string_view separator = ":") {
        const auto parts = split(text, separator);
        first = number(parts.at(0));
        second = number(parts, 1, otherwise);
    }
};

// Moves by equal ratios in equal times, as the ear hears pitch: 200>800 is at 400 halfway. `from`
// mustn't be 0, as it divides; a single number stays constant.
struct Glide { // "from>to"
    double from, to;
    explicit Glide(std::string_view text) {
        const auto ends = split(text, ">");
        from = number(ends.at(0));
        to = number(ends, 1, from);
    }
    double at(double share) const { return from * std::pow(to / from, share); }
};

struct Layer {
    std::string kind, what;
    double start, length, level;
    char shape = 'p'; // plucked, '~' level, '^' swelling
    double attack = .002, width = 1, echo = 1;
    Pair vibrato{"0"}, tremolo{"0"}, repeat{"1"};
    bool scattered = false;

    explicit Layer(const Words& words) {
        if (words.size() < 5) throw std::invalid_argument("a layer needs kind, what, start, length and dB");
        kind = words[0], what = words[1];
        start = number(words[2]), length = number(words[3]), level = gain(number(words[4]));
        // From the sixth word on, the first character is the flag and the rest its value. A later
        // flag overrides an earlier one of the same kind.
        for (size_t i = 5; i < words.size(); i++) flag(words[i][0], std::string_view(words[i]).substr(1));
    }

    void flag(char sign, std::string_view value) {
        switch (sign) {
        case '~':
        case '^':
            shape = sign;
            break;
        case '?':
            scattered = true;
            break;
        case 'a':
            attack = number(value);
            break;
        case 'q':
            width = number(value);
            break;
        case 'e':
            // Kept as a factor, so that add() can raise it to a power: -6 dB is about .5, and the
            // third of the repeats gets about .25.
            echo = gain(number(value));
            break;
        case 'v':
            vibrato = Pair(value);
            break;
        case 't':
            tremolo = Pair(value);
            break;
        case 'x':
            repeat = Pair(value);
            break;
        default:
            throw std::invalid_argument(fmt::format("no flag '{}{}'", sign, value));
        }
    }

    // A plucked layer falls to about a hundredth at its end, exp(-4.6), and a swelling one peaks
    // halfway. The short ramps of 12 and 5 ms prevent a click at the end; past it they turn
    // negative, which max cuts to silence. Tremolo only takes away: with a depth of .5 the factor
    // moves between .5 and 1, starting at .5.
    double envelope(double time) const {
        const double share = time / length;
        const double body = shape == '^'   ? std::pow(std::sin(tau / 2 * std::min(share, 1.0)), 2)
                            : shape == '~' ? std::min(1.0, (length - time) / .012)
                                           : std::exp(-4.6 * share) * std::min(1.0, (length - time) / .005);
        const double shake = tremolo.second * (.5 + .5 * std::cos(tau * tremolo.first * time));
        return std::max(0.0, body) * (time < attack ? time / attack : 1) * (1 - shake);
    }
};

// Rounds the corner of a wave that jumps, so that it doesn't alias.
double corner(double phase, double step) {
    // `step` is how far the phase moves in one sample, so only the samples on either side of the
    // jump are changed. The result nears 1 before it and is -1 right after it. A saw, which
    // subtracts this, gets 1 - 1 = 0 and -1 + 1 = 0, and so passes through the middle instead of
    // leaping.
    if (phase < step) return phase / step * 2 - phase / step * phase / step - 1;
    if (phase > 1 - step) return std::pow((phase - 1) / step + 1, 2);
    return 0;
}

double wave(std::string_view kind, double phase, double step) {
    if (kind == "sin") return .7 * std::sin(tau * phase);
    if (kind == "tri") return .8 * (4 * std::fabs(phase - .5) - 1);
    if (kind == "saw") return .5 * (2 * phase - 1 - corner(phase, step));
    // A square jumps twice, up at 0 and down at .5, so the second correction is shifted by half a
    // turn and has the opposite sign.
    if (kind == "sq")
        return .4 * ((phase < .5 ? 1 : -1) + corner(phase, step) - corner(std::fmod(phase + .5, 1), step));
    throw std::invalid_argument(fmt::format("no kind '{}'", kind));
}

// "wel,wel,'wel.ha-'he-ho?": syllables between hyphens, "," and "." pause, "'" accents, "?" asks. The voice sinks along
// the sentence, falls at its end, and rises in a question.
std::vector<Spoken> sentence(std::string_view text, double start, double beat, double pitch) {
    constexpr std::string_view breaks = "-,.?";
    std::vector<Spoken> spoken;
    double height = 1.1;
    while (!text.empty()) {
        const bool accent = text[0] == '\'';
        if (accent) text.remove_prefix(1);
        const size_t end = std::min(text.find_first_of(breaks), text.size());
        const char mark = end < text.size() ? text[end] : '.';
        // With a beat of .2, a plain syllable before a comma takes .2 * .9 * 1.3 = .234 s. It
        // sounds for nine tenths of that, and the next one starts .234 + .12 = .354 s after it.
        // Text that ends without a mark is read as if it had a full stop.
        const double length = beat * (accent ? 1.2 : .9) * (mark == '-' ? 1 : 1.3),
                     high = pitch * height * (accent ? 1.25 : 1);
        const double fall = mark == '?' ? 1.5 : mark == '.' ? .7 : .92;
        spoken.push_back({std::string(text.substr(0, end)), start, length * .9, high, high * fall});
        start += length + (mark == '-' ? 0 : mark == ',' ? beat * .6 : beat * 1.6);
        // Each syllable within a sentence is 3 % lower, down to .85; after "." or "?" the voice
        // starts again at 1.1.
        height = mark == '-' || mark == ',' ? std::max(.85, height * .97) : 1.1;
        text.remove_prefix(std::min(text.size(), end + 1));
    }
    return spoken;
}

class Kitchen {
public:
    Kitchen(Synth& synth, std::string_view name)
        : synth(synth)
        , random(5) {
        // The state comes from the name alone, so the random numbers of an effect don't depend on
        // those made before it. All its layers draw from the same sequence: moving a layer can
        // change the ones after it.
        for (char letter : name) random.state = random.state * 31 + letter;
    }

    Mono cook(const std::vector<Layer>& layers) {
        for (const Layer& layer : layers)
            for (int i = 0; i < int(layer.repeat.first); i++) add(layer, i);
        // Gives the buffer away, so a Kitchen cooks once.
        return std::move(out);
    }

private:
    Synth& synth;
    Random random;
    Mono out;

    void add(const Layer& layer, int time) {
        double start = layer.start + time * layer.repeat.second, level = layer.level * std::pow(layer.echo, time),
               bend = 1;
        // Scattered repeats fall anywhere in the whole span, ten every .05 s within half a second,
        // instead of on their beats. Level and pitch vary too, but `bend` has no effect on gm,
        // drum and talk.
        if (layer.scattered) {
            start = layer.start + random.unit() * layer.repeat.second * layer.repeat.first;
            level *= .4 + .6 * random.unit();
            bend = std::exp2(random.around() * .35);
        }
        Mono sound;
        if (layer.kind == "gm" || layer.kind == "drum") sound = instrument(layer);
        else if (layer.kind == "say" || layer.kind == "talk") sound = speech(layer, bend, start);
        else sound = tone(layer, bend);
        // Must come after the sound is made, because speech() moves `start` back.
        const size_t from = samples(start);
        out.resize(std::max(out.size(), from + sound.size()));
        for (size_t i = 0; i < sound.size(); i++) out[from + i] += float(level * sound[i]);
    }

    Mono tone(const Layer& layer, double bend) {
        const Glide glide(layer.what);
        Mono sound(samples(layer.length));
        Filter band;
        double phase = 0;
        for (size_t i = 0; i < sound.size(); i++) {
            const double time = double(i) / rate,
                         vibrato = layer.vibrato.second / 12 * std::sin(tau * layer.vibrato.first * time);
            const double pitch = glide.at(time / layer.length) * bend * std::exp2(vibrato);
            double now;
            if (layer.kind == "noise") {
                // The filter follows a glide in steps of 32 samples; the first step sets it before
                // any noise passes.
                if (i % 32 == 0) band.retune(Filter::bandPass(pitch, layer.width));
                now = band(random.around()) * 1.6 * std::sqrt(layer.width);
            } else {
                // The phase is summed up sample by sample, so a change of pitch bends the wave
                // without a jump. wave() needs it between 0 and 1.
                phase += pitch / rate;
                phase -= std::floor(phase);
                now = wave(layer.kind, phase, pitch / rate);
            }
            sound[i] = float(now * layer.envelope(time));
        }
        return sound;
    }

    Mono instrument(const Layer& layer) {
        const auto words = split(layer.what, ":");
        const int key = int(number(words.back())), program = words.size() > 1 ? int(number(words[0])) : 0;
        const int channel = layer.kind == "gm" ? 0 : Synth::firstDrums;
        // The key is held for the layer's length, and .4 s more are rendered after its release to
        // let it ring out.
        const size_t held = samples(layer.length), size = samples(layer.length + .4);
        Synth::Stems stems;
        stems[channel].resize(size);
        synth.reset();
        synth.program(channel, program);
        synth.on(channel, key, 1.1);
        synth.render(stems, 0, held);
        synth.off(channel, key);
        synth.render(stems, held, size);
        synth.silence();
        Mono sound = std::move(stems[channel].left);
        const double loudest = std::fabs(*std::ranges::max_element(sound, {}, [](float x) { return std::fabs(x); }));
        // Brings the peak to .5, so that a layer's dB mean the same for any instrument; the floor
        // of 1e-6 keeps silence from dividing by zero. A layer without "~" or "^" keeps the
        // instrument's own decay.
        for (size_t i = 0; i < size; i++)
            sound[i] *= float(.5 / std::max(loudest, 1e-6) *
                              (layer.shape != 'p' && i < held ? layer.envelope(double(i) / rate) : 1));
        return sound;
    }

    Mono speech(const Layer& layer, double bend, double& start) {
        const auto words = split(layer.what, ":");
        if (words.size() != 3) throw std::invalid_argument(fmt::format("'{}' isn't singer:words:pitch", layer.what));
        const Glide glide(words[2]);
        const double before = std::min(start, .15); // for consonants: at the very start they are squeezed
        Mono sound = layer.kind == "talk"
                         ? say(sentence(words[1], before, layer.length, glide.from), words[0])
                         : say({{words[1], before, layer.length, glide.from * bend, glide.to * bend}}, words[0]);
        // Puts the vowel, not the consonants, on the layer's start: for a start of 1 s the sound
        // begins at .85 and its vowel comes .15 s in. A start of .05 leaves just .05, so the
        // result is never negative.
        start -= before;
        for (size_t i = 0; i < sound.size(); i++)
            sound[i] *=
                float(2.5 * (layer.shape == '^' ? layer.envelope(std::min(double(i) / rate, layer.length)) : 1));
        return sound;
    }
};

void treat(Mono& sound, char how, double value) {
    const double levels = std::exp2(value);
    for (size_t i = 0; i < sound.size(); i++) {
        float& x = sound[i];
        switch (how) {
        case '^':
            x *= float(std::pow(std::sin(tau / 2 * i / sound.size()), 2));
            break;
        case 'd':
            // Quiet parts gain the root of the drive and loud ones are held below 1 over that
            // root: a drive of 4 doubles the former and keeps the latter under .5. The drive must
            // be above 0.
            x = float(std::tanh(x * value) / std::sqrt(value));
            break;
        case 'c':
            // Holds every fifth sample for five and rounds it to steps of 1 / levels, so 3 bits
            // give eighths. It works in place: sound[i - 1] already has the held value, and sample
            // 0 never looks back.
            x = i % 5 ? sound[i - 1] : float(std::round(x * levels) / levels);
            break;
        default:
            throw std::invalid_argument(fmt::format("what is '{}{}'?", how, value));
        }
    }
}

void trim(Stereo& sound) { // ends where nothing is heard any more, softly
    const double quiet = peak(sound) * .001;
    size_t size = sound.size();
    while (size > 200 && std::fabs(sound.left[size - 1]) < quiet) size--;
    sound.resize(size);
    // A linear fade over the last 400 samples, or all of a shorter sound; the very last becomes 0.
    const size_t fade = std::min<size_t>(size, 400);
    for (size_t i = 0; i < fade; i++) {
        sound.left[size - 1 - i] *= float(i) / fade;
        sound.right[size - 1 - i] *= float(i) / fade;
    }
}

void level(Stereo& sound, double lufs) { // by its loudest 100 ms; peaks are rounded off below -1 dB
    Stereo measured = sound;
    // The copy is padded with silence to fill the window of 100 ms; the sound itself keeps its
    // length.
    measured.resize(std::max(sound.size(), samples(.1)));
    amplify(sound, gain(lufs - loudest(measured, .1)));
    const double top = gain(-1), knee = .6;
    // Up to .6 of the top nothing changes. Above it tanh bends the rest so that it nears the top
    // but doesn't pass it: a peak right at the top comes out at .6 + .4 * tanh(1), about .9 of it.
    for (Mono* side : {&sound.left, &sound.right})
        for (float& x : *side)
            if (const double part = std::fabs(x) / top; part > knee)
                x = float(std::copysign(top * (knee + (1 - knee) * std::tanh((part - knee) / (1 - knee))), x));
}

} // namespace

Effect effect(Synth& synth, const std::string& recipe) {
    const auto parts = split(recipe, "|");
    const auto head = split(parts[0]);
    if (head.size() < 2 || parts.size() < 2) throw std::invalid_argument("a recipe needs name, loudness and layers");
    std::vector<Layer> layers;
    for (size_t i = 1; i < parts.size(); i++) layers.emplace_back(split(parts[i]));
    Mono dry = Kitchen(synth, head[0]).cook(layers);
    Pair walls{"0"};
    for (size_t i = 2; i < head.size(); i++) {
        const auto value = std::string_view(head[i]).substr(1);
        // The room is only noted here, since it has to follow all treatments wherever it stands in
        // the head; without dB it is mixed in at -12.
        if (head[i][0] == 'r') walls = Pair(value, -12, ",");
        else treat(dry, head[i][0], value.empty() ? 0 : number(value));
    }
    // Makes space for the reverberation, which would otherwise be cut off where the dry sound
    // ends.
    if (walls.first) dry.resize(dry.size() + samples(walls.first * .8));
    filter(dry, Filter::highPass(30));
    Effect effect{head[0], Stereo(dry)};
    if (walls.first) mix(effect.sound, room(dry, walls.first, .3), gain(walls.second));
    trim(effect.sound);
    level(effect.sound, number(head[1]));
    return effect;
}
