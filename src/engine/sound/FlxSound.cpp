/*
 * Plays one recording through a voice of the mixer. Every load makes a new voice, so the volume,
 * pitch, pan and looping kept here are written into it again. update moves a fade on and turns the
 * ends reported by the voice into a call of onComplete and, with autoDestroy, into destruction.
 */
#include "engine/sound/FlxSound.hpp"

#include "engine/FlxG.hpp"

Ref<FlxSound> FlxSound::loadEmbedded(const Ref<Sound>& newSound, bool newLooped, bool newAutoDestroy,
                                     const Function& newOnComplete) {
    sound = newSound;
    load(sound ? sound->recording : platform::Recording::empty());
    set_looped(newLooped);
    autoDestroy = newAutoDestroy;
    onComplete = newOnComplete;
    return this;
}

void FlxSound::loadMusic(const Ref<Sound>& music, bool loops) {
    // Otherwise the fade of the last music would go on changing the volume of this one.
    if (fadeTween) fadeTween->cancel();
    revive();
    loadEmbedded(music, loops);
    set_pitch(1);
    if (get_length() == 0) load(platform::Recording::endlessSilence());
}

void FlxSound::load(const std::shared_ptr<const platform::Recording>& recording) {
    voice = std::make_unique<platform::Voice>(platform::mixer(), recording);
    paused = false;
    set_volume(volume);
    set_pitch(pitch);
    set_pan(pan);
    set_looped(looped);
}

Ref<FlxSound> FlxSound::play(bool forceRestart, const Maybe<double>& startTime) {
    // While it plays, a start time without forceRestart is ignored.
    if (get_playing() && !forceRestart) return this;
    if (forceRestart || startTime) voice->playFrom(startTime.value_or(0));
    else voice->play();
    paused = false;
    return this;
}

void FlxSound::pause() {
    if (!get_playing()) return;
    voice->pause();
    paused = true;
}

void FlxSound::resume() {
    if (paused) play();
}

void FlxSound::stop() {
    voice->stop();
    paused = false;
    if (autoDestroy) destroy();
}

void FlxSound::fadeIn(double duration, double from, Or<double, 1.0> to) {
    play();
    set_volume(from);
    fade(duration, from, to);
}

void FlxSound::fadeOut(double duration, double to) { fade(duration, volume, to); }

void FlxSound::fade(double duration, double from, double to) {
    if (fadeTween) fadeTween->cancel();
    // The sound owns the tween, so the tween holds the sound weakly: a strong reference would keep
    // both alive in a circle.
    fadeTween = FlxTween::own(from, to, duration, [sound = Weak<FlxSound>(this)](double value) {
        if (const auto fading = sound.get()) fading->set_volume(value);
    });
}

double FlxSound::set_time(double value) {
    voice->setTime(value);
    return value;
}

double FlxSound::set_volume(double value) {
    volume = std::clamp(value, 0.0, 1.0);
    voice->setVolume(volume);
    return volume;
}

double FlxSound::set_pitch(double value) {
    voice->setPitch(value);
    return pitch = value;
}

double FlxSound::set_pan(double value) {
    voice->setPan(value);
    return pan = value;
}

bool FlxSound::set_looped(bool value) {
    voice->setLooped(value);
    return looped = value;
}

void FlxSound::update(double elapsed) {
    const Ref<FlxSound> self = this; // what is called here may let go of it
    if (fadeTween && !paused) fadeTween->update(elapsed);
    // Several ends within one frame still make one call of onComplete.
    if (voice->takeEnds() == 0) return;
    // Called through a copy, for the callback may load something else and so replace onComplete.
    if (const Function call = onComplete) call();
    // Asked after the callback, which may have started the sound again.
    if (autoDestroy && voice->finished()) destroy();
}

void FlxSound::kill() {
    voice->stop();
    paused = false;
    FlxBasic::kill();
}

void FlxSound::destroy() {
    if (fadeTween) fadeTween->cancel();
    fadeTween = nullptr;
    // Leaves a voice on the empty recording instead of none, so later calls on a destroyed sound
    // still find one. It also clears onComplete, looped and autoDestroy.
    loadEmbedded(nullptr);
    if (FlxG::sound) FlxG::sound->list->remove(this);
    FlxBasic::destroy();
}

CLASS(FlxSound, "flixel.sound.FlxSound", FlxBasic) {
    MEMBERS(sound, time, length, volume, pitch, pan, playing, paused, looped, autoDestroy, persist, onComplete,
            fadeTween, loadEmbedded, play, pause, resume, stop, fadeIn, fadeOut);
}
ALSO_CLASS(FlxSound, "flixel.system.FlxSound")
