#pragma once

#include "debug/FPSCounter.hpp"
#include "engine/window/Application.hpp"

// The root of everything on the screen: sets up the game and reports what goes wrong in it.
class Main : public Sprite {
public:
    static void main();
    void construct();
    void init(const Ref<Event>& event = {});
    void setupGame();
    void onCrash(const Ref<UncaughtErrorEvent>& event);
    static void resetSpriteCache(const Ref<Sprite>& sprite);

    Ref<Record> game;
    static inline Ref<debug::FPSCounter> fpsVar;

private:
    void fitToWindow();

    const Function onStage = [this] { init(); };
};

// The same by name, for those who build a program around the game.
class DocumentClass : public Main {
public:
    void construct(const Ref<Sprite>& current = {});
};

// From the start of the process to the first frame.
class ApplicationMain {
public:
    // The whole life of the program. Returns its exit code.
    static int run(int count, char** arguments);

    static void main();
    static void create(const Ref<Record>& config = {});
    static void start(const Ref<Stage>& stage);
};
