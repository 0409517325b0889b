/*
 * Starts, updates and ends the game's sounds and holds the overall volume. Single sounds go into
 * list, while the music has a player of its own beside it. Each frame update reads the volume
 * keys, moves the music and the list on and then clears emptied slots. Volume and mute are kept
 * apart and meet in set_volume, which alone sets the mixer.
 */
#include "engine/sound/SoundFrontEnd.hpp"

#include "engine/FlxG.hpp"
#include "engine/ui/Focus.hpp"

#include <cmath>

Ref<FlxSound> SoundFrontEnd::load(const Ref<Sound>& sound, Or<double, 1.0> volume, bool looped, const Value&,
                                  bool autoDestroy, const Function& onComplete) {
    const auto player = make<FlxSound>();
    player->loadEmbedded(sound, looped, autoDestroy, onComplete);
    player->set_volume(volume);
    list->add(player);
    return player;
}

Ref<FlxSound> SoundFrontEnd::play(const Ref<Sound>& sound, Or<double, 1.0> volume, bool looped, const Value& group,
                                  Or<bool, true> autoDestroy, const Function& onComplete) {
    return load(sound, volume, looped, group, autoDestroy, onComplete)->play();
}

void SoundFrontEnd::playMusic(const Ref<Sound>& sound, Or<double, 1.0> volume, Or<bool, true> looped) {
    if (!music) music = make<FlxSound>();
    music->loadMusic(sound, looped);
    music->set_volume(volume);
    music->play();
}

void SoundFrontEnd::pause() {
    if (music) music->pause();
    for (const auto& sound : list->members)
        if (const auto player = sound.as<FlxSound>()) player->pause();
}

double SoundFrontEnd::set_volume(double value) {
    volume = std::clamp(value, 0.0, 1.0);
    // Muting leaves volume as it is, so unmuting has a level to go back to; set_muted comes
    // through here for that.
    platform::mixer().setVolume(muted ? 0 : float(volume));
    return volume;
}

bool SoundFrontEnd::set_muted(bool value) {
    muted = value;
    set_volume(volume);
    return muted;
}

void SoundFrontEnd::readKeys() {
    if (Focus::isTyping()) return;
    const auto pressed = [](const List<int>& keys) {
        return FlxG::keys->checkKeyArrayState(keys, FlxInputState::JUST_PRESSED);
    };
    // Up and down in the same frame cancel out: 1 - 1 = 0.
    const int steps = pressed(volumeUpKeys) - pressed(volumeDownKeys);
    const bool flips = pressed(muteKeys);
    if (steps == 0 && !flips) return;
    // Rounded to whole percents so that repeated steps gather no floating-point error: 0.7 and one
    // step up give 80 / 100 = 0.8. set_volume clamps what goes beyond 0 or 1.
    set_volume(std::round(volume * 100 + steps * 10) / 100);
    // A volume step ends the muting; the mute key flips it only when there is no step.
    set_muted(steps == 0 && !muted);
    level->show(volume, muted);
    if (const Ref<Record> data = FlxG::save->data) {
        data->set("volume", volume);
        data->set("mute", muted);
    }
}

void SoundFrontEnd::update(double elapsed) {
    readKeys();
    // The music is not updated through list, so its exists and active are checked here.
    if (music && music->exists && music->active) music->update(elapsed);
    list->update(elapsed);
    // Those that ended left their slots.
    for (size_t i = list->members.size(); i-- > 0;)
        if (!list->members[i]) list->members.erase(i);
}

void SoundFrontEnd::endScreen() {
    // destroy() also takes the sound out of list during this walk; the next update clears the
    // empty slots.
    list->forEach([this](const Ref<FlxSound>& sound) {
        if (sound && !sound->persist && sound != music) sound->destroy();
    });
}

void SoundFrontEnd::destroy() {
    if (music) music->destroy();
    music = nullptr;
    list->destroy();
}

CLASS(FlxSoundGroup, "flixel.sound.FlxSoundGroup", Object) {}
CLASS(SoundFrontEnd, "flixel.system.frontEnds.SoundFrontEnd", Object) {
    MEMBERS(music, list, volume, muted, muteKeys, volumeUpKeys, volumeDownKeys, play, load, playMusic, pause);
    // Wakes only what was playing when it was paused, as each player remembers that itself.
    METHOD(resume, [](SoundFrontEnd& self) {
        if (self.music) self.music->resume();
        for (const auto& sound : self.list->members)
            if (const auto player = sound.as<FlxSound>()) player->resume();
    });
    // Unlike the volume keys, this leaves the muting as it is.
    METHOD(changeVolume, [](SoundFrontEnd& self, double amount) { self.set_volume(self.volume + amount); });
    METHOD(toggleMuted, [](SoundFrontEnd& self) { self.set_muted(!self.muted); });
}
