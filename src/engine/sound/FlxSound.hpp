/*
 * Keeps the settings of one sound next to the mixer's voice that plays it. The setters write to
 * both, and the settings outlive the voice, which each load replaces. Fades and endings happen
 * only in update, so its owner has to call that every frame.
 */
#pragma once

#include "engine/objects/FlxBasic.hpp"
#include "engine/sound/Sound.hpp"
#include "engine/time/FlxTween.hpp"
#include "platform/Mixer.hpp"

// A player of one sound. Times are ms of the recording.
class FlxSound : public FlxBasic {
public:
    Ref<FlxSound> loadEmbedded(const Ref<Sound>& sound, bool looped = false, bool autoDestroy = false,
                               const Function& onComplete = {});
    // Fills the music slot: music that is missing runs on in silence and never ends.
    void loadMusic(const Ref<Sound>& sound, bool looped);

    Ref<FlxSound> play(bool forceRestart = false, const Maybe<double>& startTime = {});
    void pause();
    void resume();
    void stop();
    void fadeIn(double duration, double from = 0, Or<double, 1.0> to = {});
    void fadeOut(double duration, double to = 0);

    double get_time() const { return voice->time(); }
    double set_time(double value);
    // Asks the sound and not the voice: it is 0 without a sound, even while loadMusic's silence
    // plays.
    double get_length() const { return *sound ? sound->get_length() : 0; }
    bool get_playing() const { return voice->playing(); }
    double set_volume(double value);
    double set_pitch(double value);
    double set_pan(double value);
    bool set_looped(bool value);

    void update(double elapsed) override;
    void kill() override;
    void destroy() override;

    Watched<Ref<Sound>, FlxSound> sound;
    Watched<double, FlxSound> volume{1}, pitch{1}, pan{0};
    // pause() sets paused only if the sound was playing, so resume() doesn't start one that was
    // stopped.
    Watched<bool, FlxSound> paused{false}, looped{false};
    bool autoDestroy = false, persist = false;
    Function onComplete;
    Watched<Ref<FlxTween>, FlxSound> fadeTween;

private:
    void load(const std::shared_ptr<const platform::Recording>& recording);
    void fade(double duration, double from, double to);

    // Never null, as load() puts a new voice straight in its place; the methods use it unchecked.
    std::unique_ptr<platform::Voice> voice =
        std::make_unique<platform::Voice>(platform::mixer(), platform::Recording::empty());
};
