#pragma once

#include "engine/objects/FlxGroup.hpp"

class FlxBar;
class FlxSprite;
class FlxText;

namespace states {
class FreeplayState;
}

namespace objects {

// Shows and steers the song that is being listened to in freeplay.
class MusicPlayer : public FlxTypedGroup {
public:
    MusicPlayer();
    ~MusicPlayer() override;

    void construct(const Ref<states::FreeplayState>& owner = {});
    void update(double elapsed) override;

    void switchPlayMusic(); // after each change of `playingMusic`
    void pauseOrResume(bool resume = false);
    void positionSong();
    void updateTimeTxt();
    void updatePlaybackTxt();
    void setPlaybackRate(); // hands it to the sounds
    double set_playbackRate(double value);
    bool get_playing() const;
    bool get_paused() const;

    Weak<states::FreeplayState> instance;
    bool playingMusic = false;
    double curTime = 0; // ms, while seeking
    Ref<FlxSprite> songBG;
    Ref<FlxText> songTxt, timeTxt;
    Ref<FlxBar> progressBar;
    Ref<FlxSprite> playbackBG;
    List<Ref<FlxText>> playbackSymbols; // the arrows up and down
    Ref<FlxText> playbackTxt;
    bool wasPlaying = false; // goes on when the seeking ends
    double holdPitchTime = 0;
    Watched<double, MusicPlayer> playbackRate{1};

private:
    std::string songName() const;
    void seek(double time);
    void answerSeeking(double elapsed);
    void answerRate(double elapsed);
    void changeRate(double value);
    void resyncVocals();
};

} // namespace objects
