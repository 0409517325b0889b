/*
 * Gives scripts the calls that play and change sounds. playSound stores a sound under its tag in
 * the modchartSounds of the running PlayState, and the other calls look it up there; a sound
 * played without a tag is not stored. The entry goes when the sound ends, is stopped or has its
 * fade cancelled. In the fade and volume calls an empty tag stands for the music, while the time
 * and pitch calls look it up like another tag.
 */
#include "backend/Paths.hpp"
#include "core/TextTools.hpp"
#include "engine/FlxG.hpp"
#include "engine/sound/FlxSound.hpp"
#include "states/PlayState.hpp"
#include "vexillua/Callbacks.hpp"

namespace vexillua {

using backend::Paths, states::PlayState;

namespace {
Ref<FlxSound> tagged(const std::string& tag) { return PlayState::instance->modchartSounds.get(tag); }

// For callbacks to which tags of one letter lead to no sound.
Ref<FlxSound> longTagged(const std::string& tag) { return tag.size() > 1 ? tagged(tag) : nullptr; }

// Without a tag the music is meant, and an error if there is none.
template <class Call> void withSoundOrMusic(const std::string& tag, const Call& call) {
    // A tag that leads to no sound is skipped quietly. The second half of the condition lets an
    // empty tag through even when there is no music.
    if (const auto sound = tag.empty() ? FlxG::sound->music : tagged(tag); sound || tag.empty()) call(*sound);
}

// A tag loses its periods before it is used: "a.b" is stored as "ab", and onSoundFinished is told
// "ab".
void playSound(const std::string& name, Or<double, 1.0> volume, std::string tag) {
    const auto recording = Paths::sound(name);
    if (tag.empty()) {
        FlxG::sound->play(recording, volume);
        return;
    }
    tag = replaceAll(std::move(tag), ".", "");
    // One tag leads to one sound, so the former one is stopped before set replaces its entry
    // below.
    if (const auto old = tagged(tag)) old->stop();
    const auto atEnd = [tag] {
        // This runs when the sound ends, perhaps after the song is gone, so the instance is read
        // afresh and tested.
        const Ref<PlayState> song = PlayState::instance;
        if (!song) return;
        // Removed before the scripts are told, so that a sound which onSoundFinished starts under
        // the same tag keeps its entry.
        song->modchartSounds.remove(tag);
        song->callOnLuas("onSoundFinished", {tag});
    };
    PlayState::instance->modchartSounds.set(tag, FlxG::sound->play(recording, volume, false, {}, true, atEnd));
}

void soundFadeCancel(const std::string& tag) {
    withSoundOrMusic(tag, [&](FlxSound& sound) {
        // Without a fade the sound keeps its tag; only a cancelled fade drops it. The music has no
        // entry to remove.
        if (!sound.fadeTween) return;
        sound.fadeTween->cancel();
        if (!tag.empty()) PlayState::instance->modchartSounds.remove(tag);
    });
}

// A change at rest: what played goes on afterwards.
template <class Change> void whilePaused(FlxSound& sound, const Change& change) {
    // Read before the pause, which would make it false. A sound that was already at rest stays so
    // after the change.
    const bool playing = sound.get_playing();
    sound.pause();
    change();
    if (playing) sound.play();
}
} // namespace

Callbacks soundFunctions() {
    return {
        {"playMusic", "music, volume = 1, loop = false",
         "Plays music instead of what plays now. The song's own music is then gone: end the song by endSong.",
         [](const std::string& name, Or<double, 1.0> volume, bool loop) {
             FlxG::sound->playMusic(Paths::music(name), volume, loop);
         }},
        {"playSound", "sound, volume = 1, tag = nil",
         "Plays a sound. With a tag others can change it, and onSoundFinished(tag) tells of its end.", playSound},
        {"stopSound", "tag", "Ends a sound. Nothing tells of it.",
         [](const std::string& tag) {
             if (const auto sound = longTagged(tag)) {
                 sound->stop();
                 PlayState::instance->modchartSounds.remove(tag);
             }
         }},
        {"pauseSound", "tag", "Halts a sound.",
         [](const std::string& tag) {
             if (const auto sound = longTagged(tag)) sound->pause();
         }},
        {"resumeSound", "tag", "Lets a halted sound go on.",
         [](const std::string& tag) {
             if (const auto sound = longTagged(tag)) sound->play();
         }},
        {"soundFadeIn", "tag, duration, fromValue = 0, toValue = 1",
         "Makes a sound louder, seconds long; tag \"\" is the music.",
         [](const std::string& tag, double duration, double from, Or<double, 1.0> to) {
             withSoundOrMusic(tag, [&](FlxSound& sound) { sound.fadeIn(duration, from, to); });
         }},
        {"soundFadeOut", "tag, duration, toValue = 0", "Makes a sound quieter; it plays on. Tag \"\" is the music.",
         [](const std::string& tag, double duration, double to) {
             withSoundOrMusic(tag, [&](FlxSound& sound) { sound.fadeOut(duration, to); });
         }},
        {"soundFadeCancel", "tag", "Ends a fade where it is. The tag no longer leads to the sound.", soundFadeCancel},
        {"getSoundVolume", "tag", "Its volume from 0 to 1; tag \"\" is the music.",
         [](const std::string& tag) {
             const auto sound = tag.empty() ? FlxG::sound->music : tagged(tag);
             // A missing sound reads as 0, just like a silent one.
             return sound ? *sound->volume : 0.0;
         }},
        {"setSoundVolume", "tag, value", "Sets its volume from 0 to 1; tag \"\" is the music.",
         [](const std::string& tag, double value) {
             if (const auto sound = tag.empty() ? FlxG::sound->music : tagged(tag)) sound->set_volume(value);
         }},
        {"getSoundTime", "tag", "Where a sound is, in milliseconds.",
         [](const std::string& tag) {
             const auto sound = tagged(tag);
             return sound ? sound->get_time() : 0.0;
         }},
        {"setSoundTime", "tag, value", "Jumps to another place of a sound, in milliseconds.",
         [](const std::string& tag, double value) {
             // The place is set at rest: 1500 is one and a half seconds into the sound.
             if (const auto sound = tagged(tag)) whilePaused(*sound, [&] { sound->set_time(value); });
         }},
        {"getSoundPitch", "tag", "The speed of a sound, 1 is its own.",
         [](const std::string& tag) {
             const auto sound = tagged(tag);
             return sound ? *sound->pitch : 0.0;
         }},
        {"setSoundPitch", "tag, value, doPause = false", "Plays a sound faster and higher, or slower and lower.",
         [](const std::string& tag, double value, bool doPause) {
             const auto sound = tagged(tag);
             if (!sound) return;
             const auto change = [&] { sound->set_pitch(value); };
             // With doPause the pitch changes at rest and a playing sound goes on afterwards;
             // otherwise it changes while the sound plays.
             doPause ? whilePaused(*sound, change) : change();
         }},
    };
}

} // namespace vexillua
