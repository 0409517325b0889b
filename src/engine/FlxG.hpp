#pragma once

#include "engine/input/FlxGamepad.hpp"
#include "engine/input/FlxKeyboard.hpp"
#include "engine/input/FlxMouse.hpp"
#include "engine/pictures/FlxGraphic.hpp"
#include "engine/screens/CameraFrontEnd.hpp"
#include "engine/screens/FlxState.hpp"
#include "engine/sound/SoundFrontEnd.hpp"
#include "engine/values/FlxRandom.hpp"
#include "engine/values/FlxSave.hpp"
#include "engine/values/FlxSignal.hpp"
#include "engine/window/Fit.hpp"
#include "engine/window/LogFrontEnd.hpp"

class FlxGame;
class Stage;

class FlxSignals : public Object {
public:
    Always<FlxSignal> gameResized = make<FlxSignal>(); // with the window's size in pixels
    // These forget their listeners when the screen changes.
    Always<FlxSignal> preUpdate = make<FlxSignal>(), postUpdate = make<FlxSignal>(); // around each frame
    Always<FlxSignal> focusGained = make<FlxSignal>(), focusLost = make<FlxSignal>();
};

// The engine's services, all in one place.
class FlxG {
public:
    static void switchState(const Ref<FlxState>& next);
    static void resetState();
    static void resetGame();
    static Ref<Stage> get_stage();
    static Ref<FlxCamera> get_camera() { return cameras->defaults[0]; }
    // At every change of dialogs, so that the press that opened one isn't seen by it.
    static void forgetPresses();

    static Always<FlxGame> game;
    static inline Watched<Ref<FlxState>, FlxGame> state;
    static inline Watched<int, FlxGame> width{1280}, height{720}; // the logical size
    static inline Fit fit;                                        // where it lies in the window
    static inline Watched<double, FlxGame> elapsed{0};            // the argument of `update`
    static inline Always<CameraFrontEnd> cameras;
    static inline Always<SoundFrontEnd> sound;
    static inline Always<FlxKeyboard> keys;
    static inline Always<FlxMouse> mouse;
    static inline Always<FlxGamepadManager> gamepads;
    static inline Always<FlxSave> save;
    static inline Always<FlxRandom> random;
    static inline Always<BitmapFrontEnd> bitmap;
    static inline Always<LogFrontEnd> log;

    // Frames a second. Whichever is written, the draw rate is then cut to the update rate.
    static int set_updateFramerate(int value);
    static int set_drawFramerate(int value);
    static inline Watched<int, FlxG> updateFramerate{60}, drawFramerate{60};
    static inline double animationTimeScale = 1;
    static inline int focusLostFramerate = 60; // when autoPause is off
    static inline bool autoPause = true;       // rests without focus
    static bool get_fullscreen();
    static bool set_fullscreen(bool value);

    static inline bool fixedTimestep = false; // only stored, as is the next one
    static inline Ref<FlxRect> worldBounds;
    static inline Always<FlxSignals> signals;

    static bool overlap(const Value& a, const Value& b);
    static void openURL(const std::string& url, const std::string& target = "_blank");
};
