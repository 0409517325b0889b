#pragma once

#include "backend/MusicBeatState.hpp"

class FlxSprite;
class Future;
class Sound;

namespace states {

class MultiCallback;

// Starts songs. As a screen, it waits until everything its target needs is loaded; only scripts show it.
class LoadingState : public backend::MusicBeatState {
public:
    // The way into every song: chooses the folder of its stage's assets and switches.
    static void loadAndSwitchState(const Ref<FlxState>& target, bool stopMusic = false);
    static Ref<FlxState> getNextState(const Ref<FlxState>& target, bool stopMusic = false);
    static Ref<Sound> getSongPath();
    static Ref<Sound> getVocalPath();
    static Ref<Future> initSongsManifest();

    static inline double MIN_TIME = 1; // seconds on show after the fade-in

    LoadingState();
    ~LoadingState() override;

    void construct(const Ref<FlxState>& target = {}, bool stopMusic = false, const std::string& directory = "");
    void create() override;
    void update(double elapsed) override;
    void destroy() override;

    void checkLibrary(const std::string& library);
    void checkLoadSong(const std::string& path);
    void onLoad();

    Ref<FlxState> target;
    bool stopMusic = false;
    std::string directory;
    Ref<MultiCallback> callbacks;
    double targetShit = 0; // the share that is loaded
    Ref<FlxSprite> briskay, loadBar;

private:
    void startLoading();
    void setPictureWidth(double width);
};

} // namespace states
