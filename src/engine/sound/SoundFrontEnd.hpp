#pragma once

#include "engine/objects/FlxGroup.hpp"
#include "engine/sound/FlxSound.hpp"
#include "engine/window/VolumeLevel.hpp"

// Only a name, for scripts that import it.
class FlxSoundGroup : public Object {};

// All that sounds: the music, which lives on from screen to screen, and the sounds of the present one.
class SoundFrontEnd : public Object {
public:
    void construct() { set_volume(volume); }
    // The group says nothing to us.
    Ref<FlxSound> play(const Ref<Sound>& sound, Or<double, 1.0> volume = {}, bool looped = false,
                       const Value& group = {}, Or<bool, true> autoDestroy = {}, const Function& onComplete = {});
    Ref<FlxSound> load(const Ref<Sound>& sound, Or<double, 1.0> volume = {}, bool looped = false,
                       const Value& group = {}, bool autoDestroy = false, const Function& onComplete = {});
    void playMusic(const Ref<Sound>& sound, Or<double, 1.0> volume = {}, Or<bool, true> looped = {});
    void pause();

    double set_volume(double value);
    bool set_muted(bool value);

    void update(double elapsed); // once a frame, whatever is open
    void endScreen();            // ends all but the music and what shall persist
    void destroy() override;

    Ref<FlxSound> music;
    Always<FlxTypedGroup> list = make<FlxTypedGroup>();
    Watched<double, SoundFrontEnd> volume{1};
    Watched<bool, SoundFrontEnd> muted{false};
    List<int> muteKeys, volumeUpKeys, volumeDownKeys;

    const Ref<VolumeLevel> level = make<VolumeLevel>(); // drawn above the game

private:
    void readKeys();
};
