/*
 * Opens the game's window and drives it. createWindow makes the window and the root sprite, then
 * exec runs the loop until the window is closed; each frame steps FlxG::game, broadcasts
 * "enterFrame" and draws at a rate of its own. SDL events pass through take as they arrive and go
 * on to receive, resized or setFocus, so input doesn't wait for the next step. Steps and drawing
 * run inside guard, which looks for error listeners at root, so createWindow must come before the
 * first frame, and FlxG::game must exist by then, too.
 */
#include "engine/window/Application.hpp"

#include "engine/screens/FlxGame.hpp"
#include "engine/ui/FileBrowser.hpp"
#include "engine/ui/Focus.hpp"
#include "platform/Machine.hpp"
#include "platform/Mixer.hpp"

#include <chrono>

namespace {
// What a record of attributes says, where it says anything.
template <class T> void take(T& target, const Ref<Record>& attributes, const char* name) {
    // A missing record or a null attribute leaves the target as it was, so the defaults of
    // platform::Window::Attributes stand.
    const Value value = attributes ? attributes->get(name) : Value();
    if (!value.isNull()) target = value.to<T>();
}
} // namespace

void Window::construct(const Ref<Record>& attributes) {
    platform::Window::Attributes wanted{.offscreen = Application::offscreen};
    take(wanted.title, attributes, "title");
    take(wanted.width, attributes, "width");
    take(wanted.height, attributes, "height");
    take(wanted.x, attributes, "x");
    take(wanted.y, attributes, "y");
    take(wanted.resizable, attributes, "resizable");
    take(wanted.fullscreen, attributes, "fullscreen");
    take(wanted.borderless, attributes, "borderless");
    take(wanted.maximized, attributes, "maximized");
    take(wanted.minimized, attributes, "minimized");
    take(wanted.hidden, attributes, "hidden");
    take(wanted.alwaysOnTop, attributes, "alwaysOnTop");
    const Value context = attributes ? attributes->get("context") : Value();
    take(wanted.vsync, context.to<Ref<Record>>(), "vsync");
    window = std::make_unique<platform::Window>(wanted);
    // It is made from the window, so the window comes first; as the later member it is also
    // destroyed first.
    gpu = std::make_unique<platform::Gpu>(*window);
}

bool Window::set_fullscreen(bool value) {
    if (value == window->fullscreen()) return value;
    window->setFullscreen(value);
    stage->dispatchEvent(make<Event>("fullScreen"));
    return value;
}

Ref<Record> Window::get_displayMode() const { return new Record{{"refreshRate", window->refreshRate()}}; }

void Window::alert(const std::string& message, const std::string& title) {
    platform::Machine::current().alert(message, title);
}

void Application::construct() {
    if (current) throw Error("There is an application already");
    current = this;
}

Ref<Window> Application::createWindow(const Ref<Record>& attributes) {
    window = make<Window>(attributes);
    root = make<Sprite>();
    window->stage->addChild(root);
    return window;
}

void Application::preload(const List<Value>&, const List<std::string>&, const Ref<FlxPreloader>& display,
                          const Function& onComplete) {
    if (display) display->start();
    if (onComplete) onComplete();
}

int Application::exec() {
    const int code = loop ? loop() : runLoop();
    FlxSave::flushAll();
    return code;
}

int Application::runLoop() {
    using Clock = std::chrono::steady_clock;
    constexpr double longest = 1; // what one frame may make up for
    const auto hear = [this](const SDL_Event& event) { take(event); };
    if (!platform::mixer().open()) FlxG::log->warn("There is no sound device, so all is silent");
    auto last = Clock::now();
    const auto since = [&] { return std::chrono::duration<double>(Clock::now() - last).count(); };
    while (!closed) {
        const bool resting = !focused && FlxG::autoPause;
        // The floor of 1 keeps a focusLostFramerate of 0 from becoming a division by zero.
        const double length = 1.0 / (focused ? *FlxG::updateFramerate : std::max(FlxG::focusLostFramerate, 1));
        // The body runs at least once, so events are delivered even when the last frame took too
        // long. While resting it runs just once, and no frame follows.
        do window->window->deliverEvents(resting ? longest : length - since(), hear);
        while (!closed && !resting && since() < length);
        if (resting) continue;
        platform::mixer().keepOpen();
        const bool idle = std::exchange(FlxG::game->rested, false); // nothing ran meanwhile
        // After a stall of 5 seconds the game steps by 1 at most, and after a rest by one ordinary
        // frame.
        const double elapsed = idle ? length : std::min(since(), longest);
        last = Clock::now();
        frame(elapsed);
    }
    platform::mixer().close();
    return 0;
}

void Application::frame(double elapsed, bool drawn) {
    platform::Input::hearText(Focus::isTyping());
    guard([&] { FlxG::game->step(elapsed); });
    const auto event = make<Event>("enterFrame");
    event->milliseconds = elapsed * 1000;
    guard([&] { window->stage->broadcast(event); });
    sinceDrawn += elapsed;
    // The margin forgives rounding: at 60 drawings a second the limit is 0.01665, just under the
    // 0.016667 of one frame. With 120 updates, two of them share a drawing.
    if (!drawn || sinceDrawn < 0.999 / *FlxG::drawFramerate) return;
    sinceDrawn = 0;
    guard([&] { draw(); });
    window->gpu->present();
}

void Application::draw() { window->stage->drawTree({}); }

void Application::guard(const std::function<void()>& part) {
    const auto report = [this](const Error& error) {
        const auto listeners = root->get_loaderInfo()->uncaughtErrorEvents;
        // A bare throw passes on the exception being handled with its own type, so report may only
        // be called from the catch blocks below.
        if (!listeners->hasListener("uncaughtError")) throw;
        const auto event = make<UncaughtErrorEvent>(error.thrown);
        event->stack = error.stack;
        listeners->dispatchEvent(event);
    };
    try {
        part();
    } catch (const Error& error) { report(error); } catch (const std::exception& error) {
        report(Error(error.what()));
    }
}

void Application::take(const SDL_Event& event) {
    switch (event.type) {
    case SDL_QUIT:
        // Set before the listeners run, and nothing resets it, so they can't keep the window open.
        closed = true;
        return guard([&] { window->onClose->dispatch(); });
    case SDL_WINDOWEVENT:
        switch (event.window.event) {
        case SDL_WINDOWEVENT_SIZE_CHANGED:
            return resized();
        case SDL_WINDOWEVENT_FOCUS_GAINED:
            return setFocus(true);
        case SDL_WINDOWEVENT_FOCUS_LOST:
            return setFocus(false);
        }
        return;
    }
    if (const auto done = input.translate(event)) receive(*done);
}

// The desktop's usual ways to full screen. No key of the game: ENTER would choose something.
static bool wantsFullscreen(const platform::InputEvent& event) {
    // A held key repeats, and each repeat would switch back again.
    if (event.kind != platform::InputEvent::Kind::KeyDown || event.repeated) return false;
    return event.code == FlxKey::F11 ||
           (event.code == FlxKey::ENTER && FlxG::keys->checkStatus(FlxKey::ALT, FlxInputState::PRESSED));
}

void Application::receive(const platform::InputEvent& event) {
    using Kind = platform::InputEvent::Kind;
    // The press that switches reaches neither the game nor the stage, but its release does.
    if (wantsFullscreen(event)) return void(window->set_fullscreen(!window->get_fullscreen()));
    guard([&] { FlxG::game->take(event); });
    const bool down = event.kind == Kind::KeyDown;
    // Only real presses and releases go to the stage. An open file browser holds back presses but
    // not releases, so a listener that heard a key go down before still hears it go up.
    if ((!down && event.kind != Kind::KeyUp) || event.repeated || (down && FileBrowser::current)) return;
    guard([&] { window->stage->dispatchEvent(make<KeyboardEvent>(down ? "keyDown" : "keyUp", event.code)); });
    platform::mixer().commit();
}

std::pair<double, double> Application::toWindow(double x, double y) const {
    // With a scale of 1.5 and an offset of 160, a logical x of 200 lands on pixel 460.
    return {x * FlxG::fit.scale + FlxG::fit.x, y * FlxG::fit.scale + FlxG::fit.y};
}

void Application::resized() {
    const int width = window->get_width(), height = window->get_height();
    // The same size again is no news. The new one is noted before anyone hears of it, so an error
    // in a listener doesn't make the same size count as new.
    if (width == shownWidth && height == shownHeight) return;
    shownWidth = width;
    shownHeight = height;
    guard([&] {
        FlxG::game->resize(width, height);
        window->stage->broadcast(make<Event>("resize"));
        FlxG::signals->gameResized->dispatch(width, height);
    });
}

void Application::setFocus(bool now) {
    if (now == focused) return;
    focused = now;
    // Sound is held only when autoPause is on; regaining the focus releases it either way.
    platform::mixer().hold(!focused && FlxG::autoPause);
    guard([&] { FlxG::game->setFocus(focused); });
}

CLASS(Window, "lime.ui.Window", Object) {
    MEMBERS(title, x, y, width, height, stage, displayMode, fullscreen, move, resize, alert, onClose);
}
CLASS(FlxPreloader, "flixel.system.FlxPreloader", Sprite) { MEMBERS(update, start); }
CLASS(Application, "lime.app.Application", Object) {
    STATICS(current);
    MEMBERS(meta, window, createWindow, preload, exec);
}
CLASS(UncaughtErrorEvent, "openfl.events.UncaughtErrorEvent", Event) { MEMBERS(error); }
