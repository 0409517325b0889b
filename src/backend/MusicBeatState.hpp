#pragma once

#include "backend/BeatCounter.hpp"
#include "engine/screens/FlxState.hpp"

namespace backend {

class BaseStage;
class Controls;
class VexilCamera;

// Base of every screen: steps, beats and sections of the song, stages that hear of them, the camera, and the wipe
// between screens.
class MusicBeatState : public BeatCounter<FlxUIState> {
public:
    MusicBeatState();
    ~MusicBeatState() override;

    void create() override;
    void update(double elapsed) override;
    void destroy() override;
    // One that is being left opens no more dialogs.
    void openSubState(const Ref<FlxSubState>& dialog) override;
    bool isLeaving() const;

    void stepHit() override;
    void beatHit() override;
    void sectionHit() override;

    // Calls it with every stage that exists and is active.
    void stagesFunc(const Function& call);
    Ref<VexilCamera> initVexilCamera();
    Ref<Controls> get_controls() const;

    // Leaves this screen behind a wipe. Null, or the current screen, begins it anew.
    static void switchState(const Ref<FlxState>& nextState = {});
    static void resetState();
    static void startTransition(const Ref<FlxState>& nextState = {});
    static Ref<MusicBeatState> getState();

    static inline double timePassedOnState = 0;
    bool _vexilCameraInitialized = false;
    List<Ref<BaseStage>> stages;

private:
    template <class Call> void eachStage(const Call& call);
};

// Base of every dialog. It counts for itself, from the moment it is opened.
class MusicBeatSubstate : public BeatCounter<FlxSubState> {
public:
    void update(double elapsed) override;

    void stepHit() override;
    void beatHit() override {}
    void sectionHit() override {}
    Ref<Controls> get_controls() const;

    double lastBeat = 0, lastStep = 0;
};

} // namespace backend
