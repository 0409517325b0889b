#pragma once

#include "engine/values/FlxSignal.hpp"
#include "engine/window/Sprite.hpp"
#include "platform/Gpu.hpp"
#include "platform/Input.hpp"

// lime.ui.Window: the window and what is drawn in it.
class Window : public Object {
public:
    void construct(const Ref<Record>& attributes = {});

    int get_width() const { return window->width(); }
    int get_height() const { return window->height(); }
    bool get_fullscreen() const { return window->fullscreen(); }
    bool set_fullscreen(bool value);
    std::string get_title() const { return window->title(); }
    std::string set_title(const std::string& value) { return window->setTitle(value), value; }
    int get_x() const { return window->place().first; }
    int get_y() const { return window->place().second; }
    int set_x(int value) { return move(value, get_y()), value; }
    int set_y(int value) { return move(get_x(), value), value; }
    void move(int x, int y) { window->move(x, y); }
    void resize(int width, int height) { window->resize(width, height); }
    Ref<Record> get_displayMode() const;
    void alert(const std::string& message, const std::string& title);

    Ref<Stage> stage = make<Stage>();
    Ref<FlxSignal> onClose = make<FlxSignal>();

    std::unique_ptr<platform::Window> window;
    std::unique_ptr<platform::Gpu> gpu;
};

// Shown while libraries load. There are none to wait for.
class FlxPreloader : public Sprite {
public:
    void update(int /*loaded*/, int /*total*/) {}
    void start() {}
};

// lime.app.Application: owns the window and runs the frames.
class Application : public Object {
public:
    static inline Always<Application> current;

    void construct();
    Ref<Window> createWindow(const Ref<Record>& attributes);
    void preload(const List<Value>& libraries, const List<std::string>& names, const Ref<FlxPreloader>& display,
                 const Function& onComplete);
    // Runs until the window is closed. The result is the exit code.
    int exec();

    // One frame of everything, for whoever runs the loop.
    void frame(double elapsed, bool drawn = true);
    void draw();
    // A place of the logical picture in pixels of the window.
    std::pair<double, double> toWindow(double x, double y) const;
    // Something the player did. Listeners hear it at once, not only in the next frame.
    void receive(const platform::InputEvent& event);
    // Runs a part of the game. An error in it goes to whoever listens for uncaught ones, else to the caller.
    void guard(const std::function<void()>& part);

    Map<std::string> meta;
    Always<Window> window;
    Ref<Sprite> root; // openfl.Lib.current

    // Tests and the robot: a window that nobody sees, and a loop of their own.
    static inline bool offscreen = false;
    static inline std::function<int()> loop;

private:
    int runLoop();
    void take(const SDL_Event& event);
    void resized();
    void setFocus(bool focused);

    platform::Input input;
    bool closed = false, focused = true;
    int shownWidth = 0, shownHeight = 0;
    double sinceDrawn = 0;
};

// An error that nobody caught, on its way to the listeners.
class UncaughtErrorEvent : public Event {
public:
    void construct(const Value& thrown = {}) {
        Event::construct("uncaughtError");
        error = thrown;
    }
    Value error;
    std::vector<void*> stack;
};
